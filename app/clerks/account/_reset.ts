import { $, Brel, VekApiUI } from 'core';
import { save } from 'kit';

export const typedPassword = (): string => String($('#inputpassword').val()).trim();

/** Gives a user the password in the page's box, and closes the window. False when that wasn't done. */
export async function resetPassword(user_id: string): Promise<boolean> {
  const user_password = typedPassword();
  if (!user_password) {
    void VekApiUI.showToast('重置密码不能为空', 1000);
    VekApiUI.focusInput($('#inputpassword').val(''));
    return false;
  }
  const saved = await save({
    service: (fields) => Brel.user.updatePassword(fields),
    params: { user_id, user_password },
    done: '重置成功',
    failed: '重置失败',
    close: true,
  });
  return Boolean(saved);
}
