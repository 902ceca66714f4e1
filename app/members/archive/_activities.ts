import { type ServerRecord, VekApiUI } from 'core';
import { form, request, rowsOf, save } from 'kit';
import { vip_id } from './_member';

/** How much a member likes an activity, by the server's codes. */
export const fondness = ['非常喜欢', '喜欢', '一般'].map((name, at) => ({ code: String(at + 1), name }));
export const fondnessOf = (code: string): string => fondness.find((one) => one.code === code)?.name ?? '';

export const joinTypes = ['免费', '有条件'].map((name, at) => ({ code: String(at), name }));

/** Offers the activities that a member can like ("0") or join ("1"). A pop-up loads them only once. */
export function activityChooser(s_type: '0' | '1'): () => Promise<void> {
  let offered: ServerRecord[] = [];
  return async () => {
    if (!offered.length) {
      VekApiUI.loader.show();
      const service = 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_ActivityList';
      const { success, data, msg } = await request(service, { vip_id, s_type });
      if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
      offered = rowsOf(data);
      if (!offered.length) return void VekApiUI.showToast('暂无活动数据');
    }
    await form.choose('activity_id', '活动', offered, ['ACTIVITY_ID', 'ACTIVITY_NAME']);
  };
}

/**
 * Saves from a pop-up. The pop-up then closes and tells the list below it, and all other pages that show activities hear of it
 * too.
 */
export async function saveActivity(options: Parameters<typeof save>[0]): Promise<void> {
  if (await save({ ...options, close: true })) VekApiUI.sendEvent('VipActivityChange');
}
