import { VekApiUI } from 'core';
import { save } from 'kit';
import { me } from '../_me';

interface Application {
  drp_role_code: string;
  introducer_id: string;
}

/**
 * Applies for a role after a question. True once the person has read that it is granted, or why it isn't: then the page has
 * done its work. False when she has said no, or nobody has answered.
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
  // The home tab shows the user's roles.
  VekApiUI.sendEvent('onClerkInfoChanged', {});
  return true;
}
