/*
 * Compares what has arrived with what was sent, line by line, and then takes the goods in. The
 * server keeps a difference per SKU, and the received quantity and the amount are worked out from
 * it here. A difference can be typed into a line, which sends it whole, or scanned, which adds to
 * what is there. Saves and reloads share the bill's number and store, and the list of receipts is
 * told by an event when something may have changed.
 */
import { $, definePage, onSlideIcoClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, type List, list, money, number, onPull, record, request, text } from 'kit';
import { type Code, codeBox, skuOf } from '../../../../shared/codeBox';
import { bindTexts, whenLeft } from '../../../../shared/fields';
import { endBill } from '../../../../shared/endBill';
import { lineNow } from '../../../../shared/lineNow';
import { bindQuantities, savedText } from '../../../../shared/quantities';
import { finish, read, send, sendPiece, whenSaved } from '../../../../shared/changes';

const { params } = device.page;
/**
 * Spread into the requests below, so head, lines and saves all speak of the same bill and store.
 */
const bill = { p0670_id: text(params, 'p0670_id'), depot_id: text(params, 'depot_id') || VekApi.getLoginUser().DEPARTID };

/**
 * Takes whole numbers with an optional minus: '-3' gives -3, while '', '-' and '2.5' give
 * undefined.
 */
const signed = (typed: string) => (/^-?\d+$/.test(typed) ? Number(typed) : undefined);

/** As in the filter of the transfers that the store has sent. */
const types: Record<string, string> = { 1: '店铺调拨', 2: '通知调货' };

let head: ReturnType<typeof record>;
let lines: List<ServerRecord>;

/** Notes where the goods that have arrived differ from those that were sent, and takes the goods in. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    // Without a bill nothing is bound or loaded, and head and lines stay unset.
    if (!bill.p0670_id) {
      $('.head, .scan-entry').remove();
      return void $('.list').append('<div class="nodata">没有选择单据</div>');
    }
    void onSlideIcoClick($('.head'));
    head = record({
      service: (asked) => read('B406', asked),
      query: bill,
      fields: (found) => ({ type: types[text(found, 'bill_type')] }),
    });
    bindTexts('.record', '.get-remark', async (bill_get_remark) => {
      const isSaved = await send({ service: 'BA4R', params: { ...bill, bill_get_remark }, failed: '保存收货备注失败' });
      if (isSaved) page.refresh();
      return isSaved;
    });
    page.bindScanEntry();
    page.bindLines();
    lines = list({
      row: 'line',
      service: (asked) => read('B413', asked),
      pageSize: 10,
      query: ({ start, end }) => ({ ...bill, qry_all: '1', start, end }),
      fields: page.lineFields,
      empty: '暂无数据，点击重新获取',
      // Makes the message for an empty list tappable, so that it loads again as its text promises.
      loaded: ({ list: place }) => void $(place).children('.nodata').attr('tap', 'refresh'),
    });
    onPull(page.refresh);
  },

  refresh() {
    whenLeft('.record', head.refresh);
    whenLeft('.list', lines.refresh);
  },

  lineFields(line: ServerRecord) {
    // A difference below zero means that fewer pieces came. With 10 shipped, a difference of -2
    // and a price of 5, 8 were received and the amount is 40.
    const [shipped, difference, price] = ['BILLSUB_NUMS', 'DIFF_NUM', 'BILLSUB_SPRICE'].map((name) => number(line, name));
    const received = shipped! + difference!;
    return {
      shipped,
      difference,
      received,
      price: money(price),
      amount: money(Vek.getFloatValue(received * price!)),
      remark: text(line, 'DIFF_REMARK'),
    };
  },

  bindLines() {
    bindQuantities('.list', {
      read: signed,
      canBeNegative: true,
      async current(line) {
        const now = await lineNow(line, {
          lines,
          size: 10,
          ask: (range) => request('B413', { ...bill, qry_all: '1', ...range }),
          keys: ['clothing_id'],
          moved: page.refresh,
        });
        // When the line could not be found again, the empty result is passed on instead of a
        // number.
        return now && number(now, 'DIFF_NUM');
      },
      async save(diff_num, _field, line) {
        // No more can be missing than was sent. With 5 shipped, -5 is accepted and leaves 0
        // received, while -6 would give -1 and is refused before any request.
        if (number(line, 'BILLSUB_NUMS') + diff_num < 0) {
          void VekApiUI.showToast('少收数已超出发货数');
          return false;
        }
        const sent = { ...bill, clothing_id: text(line, 'clothing_id'), diff_num };
        return send({ service: 'B417', params: sent, failed: '更新收货差异数量失败', readAnew: page.refresh });
      },
      saved(field, _change, line) {
        // Works the row out again with the saved difference in place of the loaded one, so the
        // received quantity and the amount change without reloading the list.
        const { received, amount } = page.lineFields({ ...line, DIFF_NUM: savedText(field) });
        const card = $(field).closest('.line');
        card.find('.received').text(received);
        card.find('.amount').text(amount);
      },
    });
    bindTexts('.list', '.diff-remark', (remark, line) =>
      send({
        service: 'B418',
        params: { ...bill, clothing_id: text(line, 'clothing_id'), remark },
        failed: '更新差异备注数据失败',
      }),
    );
  },

  bindScanEntry() {
    bindQuantities('.scan-entry', {
      read: signed,
      // Nothing goes to the server here. The box only holds the quantity for the next scan, and it
      // must be above 0 because the direction is chosen separately.
      async save(quantity) {
        if (quantity <= 0) void VekApiUI.showToast('差异数量必须大于0');
        return quantity > 0;
      },
    });
  },

  scan: () => goods.scan(),

  /** The entered difference: how many pieces more, or fewer, have arrived than were sent. */
  scannedDifference(): number {
    const quantity = Number(savedText($<HTMLInputElement>('.scan-entry .quantity')[0]));
    // The kind with the value 0 turns the sign: an entered 2 becomes -2 there and stays 2
    // otherwise.
    return $('.kinds .checked').attr('val') === '0' ? -quantity : quantity;
  },

  /** Adds to the difference of a SKU. */
  async onScanner(code: Code, add_num: number) {
    const clothing_id = skuOf(code);
    if (!clothing_id) return true;
    const sent = { ...bill, clothing_id, add_num };
    // A failed save ends here: no event is sent and the lines are not reloaded.
    if (!(await sendPiece({ service: 'B432', params: sent, failed: '保存单据明细数据失败' }))) return false;
    VekApiUI.sendEvent('ReloadReceiveOrders', {});
    // The head stays: it may hold a remark that could not be saved.
    whenLeft('.list', lines.refresh);
    return true;
  },

  onOrderSummit: () =>
    whenSaved(async () => {
      if (!bill.p0670_id) return void VekApiUI.showToast('单据流水号不能为空');
      // The check decides which question the user is asked. It does not block the submission.
      const check = await covered(request('B441', bill));
      const confirm = check.success ? '提交收货后不能撤回，确认要提交？' : '收货数与发货数存在差异，确认要提交？';
      const params = { ...bill, submit_type: 1 };
      const texts = { confirm, failed: '提交收货失败' };
      const isReceived = await endBill({ service: 'B7SB', params, ...texts });
      if (isReceived) VekApiUI.sendEvent('ReloadReceiveOrders', {});
    }),

  /** The window's header calls this before the window closes, and waits for the answer. */
  async onKeyBackCall() {
    const isSaved = await finish();
    // Sent even if saving did not finish, since earlier edits may already have changed the bill.
    VekApiUI.sendEvent('ReloadReceiveOrders', {});
    return isSaved;
  },
});

/**
 * note is given the page's signed difference, and onScanner takes such a number beside the code as
 * add_num.
 */
const goods = codeBox((code, add_num) => page.onScanner(code, add_num), { note: page.scannedDifference });
