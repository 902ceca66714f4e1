import { VekApiUI } from 'core';
import { save } from 'kit';
import { me } from '../_me';

interface Application {
  drp_role_code: string;
  introducer_id: string;
}

/** Applies for a role after a question, and waits until the person has seen that it is granted. False when it isn't. */
export async function applyFor(params: Application, confirm: Parameters<typeof VekApiUI.confirmPop>[0]): Promise<boolean> {
  const service = 'MiraBrelService.drp.user.ApplyForDrpIdentityService';
  if (!(await save({ service, params: { ...me(), ...params }, confirm, failed: '身份申请失败' }))) return false;
  const name = `${device.page.window}_apply_success`;
  await VekApiUI.ask({ url: 'html/kqf/apply_success', name, eventName: `${name}_eventName_${Date.now()}` });
  // The home tab shows the user's roles.
  VekApiUI.sendEvent('onClerkInfoChanged', {});
  return true;
}
