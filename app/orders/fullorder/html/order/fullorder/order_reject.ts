/*
 * Lists the lines of a pick order, lets the clerk give a reason for each, and sends them all back
 * in one request. The reasons are kept beside the records in `reasons`, and `fields` and
 * `handBack` both read them through `reasonOf`.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, request, rowsOf, save, text } from 'kit';
import { goodsRow } from '../../../../_goods';
import { linesOfPickOrder } from '../../../_pickOrders';
import { ofPickOrder } from '../../../_services';

/**
 * Store and pick order in `order` serve three requests: for the lines, for the possible reasons
 * and for handing back.
 */
const { service, query: order } = linesOfPickOrder(text(device.page.params, 'picksub_id'));
let lines: List<ServerRecord>;

/** The reasons by line, and not by sub-order: several lines may belong to one. */
const reasons = new WeakMap<ServerRecord, string>();
const reasonOf = (line: ServerRecord) => reasons.get(line) ?? '';

async function handBack(): Promise<void> {
  const entries = lines.records().map((line) => ({
    BILL_ID: text(line, 'BILLSUB_ID'),
    CLOTHING_ID: text(line, 'CLOTHING_ID'),
    DEPOT_ID: text(line, 'DEPARTMENT_ID'),
    REJECT_REASON: reasonOf(line),
  }));
  // One line without a sub-order stops the whole request. A line without a reason doesn't: it is
  // sent with an empty one.
  if (!entries.length || entries.some(({ BILL_ID }) => !BILL_ID)) return;
  const params = { ...order, data_json: JSON.stringify(entries) };
  await save({ service: `${ofPickOrder}/EC_Upd_BackTodoByPickDtl`, params, failed: '驳回失败', close: (result) => result });
}

/** Hands a pick order back that the store can't fulfil. Rejecting and returning to customer service differ only in the title. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    lines = list({
      service,
      query: order,
      empty: '',
      fields: (line) => ({ row: goodsRow(line), reason: reasonOf(line) }),
      loaded: ({ rows }) => void $('.foot-bar').toggleClass('dn', !rows.length),
    });
  },

  async chooseReason(line: ServerRecord) {
    VekApiUI.loader.show();
    const { success, msg, data } = await request(`${ofPickOrder}/EC_Output_PickCancelRemark`, order);
    if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
    const chosen = await VekApiUI.showMiddleMenu({
      textTitle: '请选择原因',
      textData: rowsOf(data),
      valueName: 'CANCEL_NAME',
      valueTextName: 'CANCEL_NAME',
      textDefault: reasonOf(line),
    });
    // Closing the menu keeps the reason that was chosen before.
    if (!chosen?.value) return;
    reasons.set(line, text(chosen.value, 'CANCEL_NAME'));
    // Draws the line again through `fields`, so the reason has to be stored first.
    lines.update(line);
  },

  cancel: () => device.windows.close(),
  confirm: handBack,
});
