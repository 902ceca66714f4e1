/*
 * Lists a bill's lines with their sender and address, opens the windows that change these, and
 * leads on to payment once nothing is missing. The two assignment windows report back by events,
 * and each event reads the list anew. Going on needs an open checkout, a list that has been read,
 * and a sender and address for each shipped line. Two flags steer this: one blocks going on during
 * a reload, the other makes rows show their gaps.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, oneAtATime, request, text } from 'kit';
import { passes } from '../../_checks';
import { mode } from '../../_mode';
import { bill_id, callByCode, depot_id } from '../../_sale';
import { addressText, getCanSaleStock, ownStore, supplyOf } from '../../checkout/_assignment';
import { checking } from '../../checkout/_checks';

const { payinfo, vip_id } = device.page.params;
let lines: List<ServerRecord>;
/** Whether the lines were read. */
let isRead = false;
/** Whether missing entries are marked: only after the clerk has tried to go on. */
let marksGaps = false;

const subIdOf = (line: ServerRecord) => text(line, 'SUB_ID', 'BILLSUB_ID');
/**
 * Type '2' may have no department, so SENT_NAME stands in for it. With another type, a missing
 * department name leaves the sender empty, which counts as a gap.
 */
const senderOf = (line: ServerRecord) =>
  text(line, 'DEPARTMENT_NAME') || (text(line, 'SENT_TYPE') === '2' ? text(line, 'SENT_NAME') : '');
/** Whether a line is shipped, instead of being handed over in this store. */
const isShipped = (line: ServerRecord) => ['-1', '1', '2'].includes(text(line, 'SENT_TYPE'));
/**
 * A line of type '0' has no gap even without an address, while one of type '1' with a sender but
 * no address has one.
 */
const hasGap = (line: ServerRecord) => isShipped(line) && !(senderOf(line) && addressText(line));

async function open(name: string, title: string, params: object): Promise<void> {
  VekApiUI.loader.show();
  // The check is awaited first, so no assignment window opens for a bill whose checkout is no
  // longer open.
  if (await checking.isOpen())
    VekApiUI.openWindow('base', name, { title, content: `${mode.folder}/${name}`, bill_id, ...params });
}

/** The lines of a bill, each with the place that ships it and the address that it goes to. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onCreateOrder', () => device.windows.close());
    for (const change of ['onRefreshAssignSkus', 'onRefreshAssignAddress']) VekApiUI.addEventCallback(change, page.refresh);
    lines = list({
      at: '.lines',
      async service(params) {
        const result = await request('BC18', params);
        return { ...result, msg: result.msg || '获取收银货品列表失败' };
      },
      query: { bill_id, depot_id: ownStore(), vip_id: '', start: 0, end: 999 },
      fields: (line) => ({
        ...supplyOf(line),
        sender: senderOf(line),
        address: addressText(line) && `${text(line, 'c_name')} ${addressText(line)}`,
        noAddress: isShipped(line) ? '请指定' : '顾客带走',
        isMarked: marksGaps && hasGap(line),
      }),
      loaded({ rows }) {
        isRead = true;
        void getCanSaleStock(rows);
      },
    });
  },

  refresh() {
    // Reset before the reload, so that onNext refuses to go on until loaded has set it again.
    isRead = false;
    lines.reload();
  },

  assignSender: (sku: ServerRecord) => open('assign_sent', '指派发货地址', { sub_id: subIdOf(sku), sku }),
  assignAddress: (line: ServerRecord) => open('assign_address', '指定收货地址', { sub_id: subIdOf(line), vip_id }),

  onNext: oneAtATime(async () => {
    VekApiUI.loader.show();
    if (!(await checking.isOpen()) || !passes(isRead ? '' : '获取收银货品列表失败')) return;
    // Gaps are judged on the records the list holds now, which is why an unread list has been
    // turned away before.
    const unready = lines.records().filter(hasGap);
    if (unready.length) {
      // Never reset, so rows still incomplete after a later reload stay marked.
      marksGaps = true;
      // The empty change alters no data; it redraws the row, so that its fields are worked out
      // with marksGaps on.
      for (const line of unready) lines.update(line, {});
      void getCanSaleStock(unready);
      return passes('部分商品尚未指定发货地或收货地');
    }
    await callByCode('BC1H', { bill_id });
    const content = `${mode.folder}/shop_account`;
    const params = { payinfo, vip_id, bill_id, department_id: depot_id, closeWin: device.page.window };
    VekApiUI.openWindow('base', 'account', { title: '结算', content, ...params });
  }),
});
