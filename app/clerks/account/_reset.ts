import { $, Brel, VekApiUI } from 'core';
import { save } from 'kit';
import { rememberPassword } from '../_person';

export const typedPassword = (): string => String($('#inputpassword').val()).trim();

/** Gives a user the password from the page's input, and closes the window. Answers false after a failure. */
export async function resetPassword(user_id: string): Promise<boolean> {
  const user_password = typedPassword();
  if (!user_password) {
    void VekApiUI.showToast('重置密码不能为空', 1000);
    VekApiUI.focusInput($('#inputpassword').val(''));
    return false;
  }
  const saved = await save({
    async service(fields) {
      const result = await Brel.user.updatePassword(fields);
      // A manager may reset her own password. The phone has to keep it before the window closes.
      if (result.success && !result.unanswered) await rememberPassword(user_id, user_password);
      return result;
    },
    params: { user_id, user_password },
    repeatable: true,
    done: '重置成功',
    failed: '重置失败',
    close: true,
  });
  return Boolean(saved);
}
