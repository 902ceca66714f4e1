/*
 * Lists a store's sales and starts returns and exchanges from them. An operation is first prepared
 * on the server in the store's open bill. Partial returns and exchanges then go on in an editor
 * window, while a whole return is confirmed beforehand and leads straight to the cashier.
 * `current` keeps the bill last operated on, so that its lines can be unfolded again when the list
 * has been read anew. `ready` has to run first, because it makes `bills`, which `edit` and the
 * search use.
 */
import {
  $,
  definePage,
  getPosBillID,
  getSystemParameter,
  html,
  isStoreUser,
  onSlideIcoClick,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { Header, list, type List, number, save, text } from 'kit';
import { goodsOf, sumsOf, yuan } from '../../../../_goods';
import { linesLoader } from '../../../../_loading';
import { ownId, ownStore } from '../../../../_user';
import { checkout, openCashier, putIntoBill } from '../../../_cashier';

/**
 * The positions are the values that go to the server as `op_type`, so the order of these names
 * must not change.
 */
const [partReturn, otherStyle, wholeReturn, sameStyle] = [0, 1, 2, 3];

/**
 * Both kinds of exchange share one editor, which tells them apart by the `op_type` in its
 * parameters.
 */
const editors = {
  return: { name: 'order_customer_return', content: 'html/order/customer/return', eventName: 'onCustomerReturn' },
  exchange: { name: 'order_customer_exchange', content: 'html/order/customer/exchange', eventName: 'onCustomerExchange' },
};

let bills: List<ServerRecord>;
let isPreparing = false;
/** The bill of the last operation, which stays unfolded when the list is read anew. */
let current: ServerRecord | undefined;

/** Has the server prepare a return or exchange in the store's open bill. Answers the bill's id; undefined after a failure. */
async function prepare(bill: ServerRecord, operation: number): Promise<string | undefined> {
  // Only a store's users have a cashier.
  if (isPreparing || !isStoreUser()) return undefined;
  // Set before the first await, so that a second tap, on whichever bill, gets undefined instead of
  // a second preparation.
  isPreparing = true;
  // Noted before the server is asked, so the bill is unfolded again after a refusal too.
  current = bill;
  try {
    VekApiUI.loader.show();
    const bill_id = await getPosBillID(null, true);
    if (!bill_id) return undefined;
    // 1 for a whole return and 0 for the rest. It is sent along, and also chooses the call below:
    // straight into the bill, or into lines that the editor still changes.
    const all = Number(operation === wholeReturn);
    const v1 = {
      depot_id: ownStore(),
      p0670_id: text(bill, 'p0670_id'),
      op_type: String(operation),
      retail_type: '0',
      bill_id,
      all,
    };
    const failed = '保存数据失败';
    const isDone = await (all
      ? putIntoBill(v1, failed)
      : save({ service: `${checkout}.CheckOutInsertReturnTemp`, params: { v1 }, failed, repeatable: true }));
    return isDone ? bill_id : undefined;
  } finally {
    // Runs after the early return as well, so a failure doesn't block the next operation.
    isPreparing = false;
  }
}

async function edit(bill: ServerRecord, op_type: number, title: string): Promise<void> {
  const bill_id = await prepare(bill, op_type);
  if (!bill_id) return;
  const { name, content, eventName } = op_type === partReturn ? editors.return : editors.exchange;
  const sold = { p0670_id: text(bill, 'p0670_id'), oldbill_id: text(bill, 'bill_id') };
  const params = { title, content, footer_name: '', ...sold, bill_id, op_type };
  const answer = await VekApiUI.ask({ url: 'base', name, inWindow: true, eventName, params });
  if (answer !== undefined) bills.refresh();
}

/** Marks the list for an edition's style sheet. A failure isn't shown, because it changes nothing that the page says. */
function markList(): void {
  void getSystemParameter(
    '5119',
    ownStore(),
    (value) => $('.list').attr('i5119', value),
    () => {},
  );
}

function lineFields(line: ServerRecord): ServerRecord {
  const returned = number(line, 'TH_NUMS');
  const more = html`${returned > 0 && html`<div class="tags"><i class="tag warning">已退${returned}件</i></div>`}`;
  return { goods: goodsOf(line, more), sums: sumsOf(line, 'SUMS', 'NUMS') };
}

function unfoldCurrent(): void {
  // Finds the bill's row only while it is folded. A row that is open already keeps its lines.
  const folded = $(`[p0670_id="${text(current, 'p0670_id')}"]:not(:has(.dw))`);
  if (!current || !folded.length) return;
  folded.find('.slide-ico').addClass('dw');
  page.onShowItems(current, folded.find('.vek-slide-con').show(), true);
}

/** The store's sales, for customers who bring something back. */
export const page = definePage({
  ready() {
    $('.list').attr('channel', VekApi.appConfig().channel ?? '');
    VekApiUI.initLayout();
    Header.setPeriod();
    bills = list({
      service: 'B571',
      pageSize: 10,
      query({ page: pageIndex, size: pageSize, start, end, dates, search }) {
        // Once for each reading from the top, not again for further pages.
        if (pageIndex === 1) markList();
        const period = { begdate: dates.start, enddate: dates.end };
        return { pageIndex, pageSize, depot_id: ownStore(), ...period, bill_id: search.trim(), clerk_id: ownId(), start, end };
      },
      fields: (bill) => ({ code: text(bill, 'BILL_CODE', 'BILL_ID'), sum: yuan(bill, 'SSUMS'), pieces: number(bill, 'NUMS') }),
      loaded: unfoldCurrent,
    });
    VekApiUI.onWindowShow(bills.refresh);
    VekApiUI.addEventCallback('ReloadReturnExchangeOrders', bills.refresh);
  },

  // Takes `typed` if it is given, otherwise what stands in the box. The trimmed text is written
  // back before the list reloads, so " A1 " becomes "A1".
  doSearch(typed?: string) {
    const box = $('.input-con .ipt');
    box.val((typed ?? String(box.val())).trim()).trigger('blur');
    bills.reload();
  },

  onRightBtnClick: () => Header.choosePeriod(),

  toggleLines: (bill: ServerRecord, row: HTMLElement) =>
    onSlideIcoClick(row, (isOpen, _sign, block) => {
      // Folding forgets the last bill, so that the next reading doesn't unfold it again.
      if (isOpen) page.onShowItems(bill, block);
      else current = undefined;
    }),

  onShowItems(bill: ServerRecord, block: JQuery, isQuiet = false) {
    const p0670_id = text(bill, 'p0670_id');
    // Lines that are drawn already aren't loaded a second time.
    if (!p0670_id || block.has('.style').length) return;
    const load = linesLoader({
      at: block,
      service: 'B574',
      params: { p0670_id },
      fields: lineFields,
      missing: '加载订单明细失败，点击重试',
      failed: '订单查询商品明细失败',
    });
    void load({ isQuiet });
  },

  onReturnPart: (bill: ServerRecord) => edit(bill, partReturn, '退货'),
  onExchangeStyle: (bill: ServerRecord) => edit(bill, sameStyle, '同款换货'),
  onExchangeDifStyle: (bill: ServerRecord) => edit(bill, otherStyle, '不同款换货'),

  async onReturnAll(bill: ServerRecord) {
    // The order matters: after a "no" nothing is prepared, and after a failed preparation the
    // cashier stays closed.
    if ((await VekApiUI.confirmPop('确定要整单退货？')) && (await prepare(bill, wholeReturn))) openCashier();
  },
});
