import { html, type RequestResult, VekApiUI } from 'core';
import { covered, number, save, text } from 'kit';
import { doChooseClerk } from '../../members/shared/actions';

interface Sharing {
  /** Asks for the members who are to be given away. The answer's `total` counts them. */
  members(): Promise<RequestResult>;
  /** Called when others have given all of the members away meanwhile. */
  nobodyLeft(): void;
  /** The parameters besides the clerks. */
  query: { task_id: string; depot_ids: string; depot_id?: string };
}

/** Lets the user choose clerks, and spreads the members evenly over them. True when that was done. */
export async function spreadMembers({ members, nobodyLeft, query }: Sharing): Promise<boolean> {
  const chosen = await doChooseClerk({ vip_ids: '', multi: '1' });
  if (!chosen) return false;
  const names: unknown = chosen.clerk_names;
  if (Array.isArray(names)) {
    const counted = await covered(members());
    if (!counted.success) {
      void VekApiUI.showToast(counted.msg || '查询数据失败');
      return false;
    }
    const total = number(counted.data, 'total', 0);
    if (!total) {
      void VekApiUI.showToast('没有可分配的会员');
      nobodyLeft();
      return false;
    }
    const question = html`确定要将${total}个会员平均分配给<b>${names.slice(0, 5).join('、')}</b>等${names.length}人么`;
    if (!(await VekApiUI.confirmPop({ html: question }))) return false;
  }
  const isDone = await save({
    service: 'MiraBrelService.Task.AssignVipToClerkService',
    params: { ...query, clerk_ids: text(chosen, 'clerk_id') },
    failed: '平均分配失败',
  });
  if (isDone && query.task_id) VekApiUI.sendEvent(`onTaskVipStateChange_${query.task_id}`);
  return Boolean(isDone);
}
