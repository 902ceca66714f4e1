import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, number, record, request, rowsOf, save, text, timeOf } from 'kit';
import { positionCard } from '../../_positions';
import { State, stateTag } from '../../_proposals';

const { preWin, ...params } = device.page.params;
const depot_id = text(params, 'depot_id');
const service = 'keloBrelService.service';

/** How often head office has agreed to a position of this store. */
let agreements = 0;
/** The number of the next agreed proposal in the list. */
let turn = 0;

/** The positions that a store has proposed, for head office to decide. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    record({
      service: page.findStore,
      at: '.store',
      row: 'store',
      fields: (store) => ({ card: positionCard(store) }),
    });
    list({
      service: `${service}.QueryDepotAddressSubmitedService`,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ departmentId: depot_id, pageindex, pagesize }),
      fields: page.fieldsOf,
    });
  },

  /** The server answers the store as a list of one. */
  async findStore() {
    const any = { departmentName: '', departmentCity: '' };
    const query = { ...any, departmentId: depot_id, pageindex: 1, pagesize: 10 };
    const result = await request(`${service}.QueryPosAddressRecordsService`, query);
    return { ...result, data: rowsOf(result)[0] };
  },

  /** The latest agreement has the highest number. Each earlier one has a number less. */
  fieldsOf(proposal: ServerRecord, index: number): ServerRecord {
    if (!index) agreements = turn = number(proposal, 'updateNum');
    const state = text(proposal, 'state');
    return {
      isOpen: state === State.waiting,
      isDecided: state !== State.waiting,
      turn: state === State.agreed && `第${turn--}次`,
      state_tag: stateTag(proposal),
      create_date: timeOf(text(proposal, 'create_date')),
      sureDate: timeOf(text(proposal, 'sureDate')),
    };
  },

  onUpdate: (proposal: ServerRecord) => page.decide(proposal, State.agreed, `本次为第${agreements + 1}次同意, 确定要同意吗？`),

  onBack: (proposal: ServerRecord) => page.decide(proposal, State.refused, '确定要拒绝吗?'),

  async decide(proposal: ServerRecord, state: string, msg: string) {
    const saved = await save({
      service: `${service}.ApproveDepotAddressService`,
      params: { id: text(proposal, 'id'), state },
      confirm: { msg, cancelText: '取消', sureText: '确定' },
      failed: '更新记录失败',
      close: true,
    });
    if (saved) void VekApiUI.callFunction(String(preWin), 'content', 'refresh');
  },
});
