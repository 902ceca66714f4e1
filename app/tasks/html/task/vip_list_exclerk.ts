import { Brel, changePage, definePage, type ServerRecord } from 'core';
import { text } from 'kit';
import { doVipOpClick } from '../../../members/shared/actions';
import { markInTask } from '../../../members/shared/care';
import { selection } from '../../../members/shared/selection';
import { queryOfPage } from '../../_scope';
import { taskLine } from '../../members/_facts';
import { memberList, showTaskMembers } from '../../members/_memberList';

const { params } = device.page;
const task_id = text(params, 'task_id');
const depot_ids = text(params, 'depot_id');
const tabs = { 全部: '-1', 待修改: '1', 已修改: '2' };

let kind = '';

const hasChanged = (member: ServerRecord) => text(member, 'wh_state') === '2';

/** Marks the change of clerk as done in the task: for these members, or for all of them. */
async function markChanged(fields: ServerRecord): Promise<void> {
  await markInTask({ task_id, state: '2', ...fields }, '修改状态');
  memberList.refresh();
}

/** The members of a clerk who has left. Each of them gets a new clerk. */
export const page = definePage({
  ready() {
    showTaskMembers({
      service: (query) => Brel.task.getTaskVipList(query),
      pageSize: 15,
      tabs,
      query({ pageIndex, pageSize, tab }) {
        kind = tab;
        const own = { clerk_ids: text(params, 'clerk_id'), dealer_ids: text(params, 'dealer_id') };
        return { ...queryOfPage(), ...own, depot_ids, pageIndex, pageSize, query_type: tab };
      },
      fields: (member) => ({
        more: taskLine(member, hasChanged(member) ? '已修改' : text(member, 'state_text')),
        hasOptions: !hasChanged(member) || text(member, 'isShow') === '1',
      }),
      isShareable: () => kind === tabs.待修改,
    });
  },
});

changePage<typeof memberList>({
  /** In this task only a change of clerk counts, and nothing else that is done for a member. */
  taskOfDetail: () => ({ task_canwh: '0' }),

  /** The server finds members by their cards, so a member without a card can't be given to another clerk. */
  getChosen: () => selection.getTicked().filter((member) => text(member, 'card_id')),

  onVipOpClick: (_name, { vip_id }) => void doVipOpClick('exclerk', { vip_id }, () => markChanged({ vip_id })),

  storesOfTask: () => ({ depot_ids }),

  onSpread: () => markChanged({ task_type: '1' }),
});

definePage({
  toggleOptions: (member: ServerRecord) => memberList.onVipOpClick('exclerk', { vip_id: text(member, 'vip_id') }),
});
