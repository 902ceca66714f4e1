import { Brel, type RequestResult, userInfo, VekApiUI } from 'core';
import { save } from 'kit';

type Fields = Record<string, any>;

/** How a member was reached: `wh_type` "1" by SMS, "2" by WeChat, "3" by phone; with the text, or the seconds of the call. */
export interface Care {
  wh_type: '1' | '2' | '3';
  wh_content?: string;
  call_time?: number;
}

const ways = { 1: '短信', 2: '微信', 3: '电话' };

/** The page's parameters. They name the care task for which the page was opened, and say whether contacts still count for it. */
export const pageParams = (): Fields => globalThis.device?.page.params ?? {};

/** True for a no, however a page or the server spells it. An absent value isn't a no. */
export const isOff = (value: unknown): boolean => [false, 0, '0', ''].includes(value as string);

/**
 * Tells the pages that show the member or the task to load anew. A record that names a care task also marks the member as done in
 * that task.
 */
export function tellOfCare(vip_id: string, task_id: string): void {
  VekApiUI.sendEvent(`onVipWh_${vip_id}`);
  if (task_id) VekApiUI.sendEvent(`onTaskVipStateChange_${task_id}`);
}

/**
 * Saves how members stand in a care task now. The contact or the change of clerk before this has been made, so if no answer
 * comes, the clerk is only told what to check.
 */
export function markInTask(params: Fields, state = '维护状态'): Promise<RequestResult | undefined> {
  return save({
    service: (fields) => Brel.task.updateState(fields),
    params,
    failed: (reason) => `${state}没有更新 ${reason}`.trim(),
    repeatable: true,
    unsure: () => VekApiUI.showToast(`没有收到答复，请核对${state}`),
  });
}

/** The service by which `save` writes a contact with one member into her care records. */
export async function writeCare(record: Fields): Promise<RequestResult> {
  let failure: Partial<RequestResult> = {};
  const success = await Brel.vip.addConcern(record, null, (_, result) => (failure = result));
  return { msg: '', data: '', ...failure, success };
}

/** Records the contact for each of the members. After a failure the clerk can try again. */
export async function saveCare(record: Care & Fields, onSaved?: (vip_id: string) => unknown): Promise<boolean> {
  for (const vip_id of String(record.vip_id).split(',').filter(Boolean)) {
    const saved = await save({
      service: writeCare,
      params: { ...record, vip_id },
      repeatable: true,
      retry: ({ unanswered }) => ({
        title: unanswered ? '没有收到答复' : `添加${ways[record.wh_type]}关怀维护记录失败`,
        showHead: true,
        msg: `${unanswered ? '记录可能已经保存。' : ''}如果重试失败，请尝试手动添加记录，是否重试？`,
        sureText: '重试',
        cancelText: '取消',
      }),
    });
    if (!saved) return false;
    await onSaved?.(vip_id);
  }
  return true;
}

/**
 * Writes a contact into the care records of a member, or of several whose ids are joined with ",", and answers whether that went
 * well. For a care task this also marks the members as done, and `onMarked` is told the result.
 */
export async function recordCare(
  member: Fields,
  care: Care,
  onMarked?: (vip_id: string, success: boolean) => unknown,
): Promise<boolean> {
  const { vip_id, ref_id: task_id = '', department_id, updatestate } = member;
  if (!vip_id) return false;
  const depot_id = department_id || VekApiUI._d_depot_filter?.depot_ids || userInfo?.DEPARTID;
  const isInTask = task_id && !isOff(updatestate) && !isOff(pageParams().task_canwh);
  return saveCare({ depot_id, vip_id, wh_status: '1', ref_id: task_id, ...care }, async (saved) => {
    if (!isInTask) return;
    const marked = await markInTask({ task_id, clerk_id: userInfo?.USERID, state: '2', vip_id: saved });
    onMarked?.(saved, Boolean(marked));
  });
}
