import { VekApiUI } from 'core';
import { save } from 'kit';
import { me } from '../_me';

interface Application {
  drp_role_code: string;
  introducer_id: string;
}

/**
 * Asks the user, and applies for a role. Answers true once the user has read the result, be it granted or refused: the page
 * can close then. Answers false when the user has said no, and when there was no answer.
 */
export async function applyFor(params: Application, confirm: Parameters<typeof VekApiUI.confirmPop>[0]): Promise<boolean> {
  let refusal = '';
  const granted = await save({
    service: 'MiraBrelService.drp.user.ApplyForDrpIdentityService',
    params: { ...me(), ...params },
    confirm,
    failed(reason) {
      refusal = reason || '身份申请失败';
      return '';
    },
  });
  if (refusal) await VekApiUI.showToast(refusal);
  if (!granted) return refusal !== '';
  const name = `${device.page.window}_apply_success`;
  await VekApiUI.ask({ url: 'html/kqf/apply_success', name, eventName: `${name}_eventName_${Date.now()}` });
  // The home tab has to show the new role.
  VekApiUI.sendEvent('onClerkInfoChanged', {});
  return true;
}
