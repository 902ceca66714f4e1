import { Brel, html, VekApiUI } from 'core';
import { text } from 'kit';
import { doChooseClerk } from '../../members/shared/actions';

interface Sharing {
  /** How many members there are to give away; undefined when that can't be told. */
  count(): Promise<number | undefined>;
  /** What the server is told besides the clerks. */
  query: { task_id: string; depot_ids: string; depot_id?: string };
}

/** Asks for clerks and spreads the members evenly over them. True when that was done. */
export async function spreadMembers({ count, query }: Sharing): Promise<boolean> {
  const chosen = await doChooseClerk({ vip_ids: '', multi: '1' });
  if (!chosen) return false;
  const names: unknown = chosen.clerk_names;
  if (Array.isArray(names)) {
    const total = await count();
    if (total === undefined) return false;
    const question = html`确定要将${total}个会员平均分配给<b>${names.slice(0, 5).join('、')}</b>等${names.length}人么`;
    if (!(await VekApiUI.confirmPop({ html: question }))) return false;
  }
  return Brel.task.averageVip({ ...query, clerk_ids: text(chosen, 'clerk_id') });
}
