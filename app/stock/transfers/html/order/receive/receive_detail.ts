import { $, definePage, onSlideIcoClick, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { type List, list, money, number, oneAtATime, request, save, text } from 'kit';
import { type Code, codeBox, skuOf } from '../../../../shared/codeBox';
import { type Head, headForm } from '../../../../shared/head';
import { bindQuantities, savedText } from '../../../../shared/quantities';
import { inTurn, send, sendPiece } from '../../../../shared/turns';

const { params } = device.page;
const bill = { p0670_id: text(params, 'p0670_id'), depot_id: text(params, 'depot_id') || VekApi.getLoginUser().DEPARTID };

const signed = (typed: string) => (/^-?\d+$/.test(typed) ? Number(typed) : undefined);
const lineOf = (field: Element): ServerRecord => $(field).closest('.line').data('record');

let head: Head;
let lines: List<ServerRecord>;

/** Notes what has arrived otherwise than it was sent, and takes the goods in. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    if (!bill.p0670_id) return void $('.list').append('<div class="nodata">没有选择单据</div>');
    void onSlideIcoClick($('.head'));
    head = headForm({
      exists: () => true,
      read: () => ['B406', bill],
      save: ({ bill_get_remark }) => ['BA4R', { ...bill, bill_get_remark }],
      failed: '保存收货备注失败',
    });
    page.bindScanEntry();
    page.bindLines();
    void head.load();
    lines = list({
      row: 'line',
      service: 'B413',
      pageSize: 10,
      query: ({ start, end }) => ({ ...bill, qry_all: '1', start, end }),
      fields: page.lineFields,
    });
    VekApiUI.onHeaderRefresh(page.refresh);
  },

  refresh() {
    void head.load();
    lines.reload();
  },

  lineFields(line: ServerRecord) {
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
    const place = $('.list');
    bindQuantities(place, {
      read: signed,
      canBeNegative: true,
      async save(diff_num, field) {
        const line = lineOf(field);
        if (number(line, 'BILLSUB_NUMS') + diff_num < 0) {
          void VekApiUI.showToast('少收数已超出发货数');
          return false;
        }
        const sent = { ...bill, clothing_id: text(line, 'clothing_id'), diff_num };
        return send('B417', sent, '更新收货差异数量失败', page.refresh);
      },
      saved(field) {
        const { received, amount } = page.lineFields({ ...lineOf(field), DIFF_NUM: savedText(field) });
        const card = $(field).closest('.line');
        card.find('.received').text(received);
        card.find('.amount').text(amount);
      },
    });
    place
      .on('keyup', '.diff-remark', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
      .on('focusout', '.diff-remark', ({ currentTarget }) => void page.saveRemark(currentTarget));
  },

  /** What can't be saved stays in its field, and goes out when that is left again. */
  async saveRemark(field: HTMLInputElement) {
    const remark = field.value.trim();
    if (remark === field.defaultValue) return;
    const sent = { ...bill, clothing_id: text(lineOf(field), 'clothing_id'), remark };
    if (await send('B418', sent, '更新差异备注数据失败')) field.defaultValue = remark;
  },

  bindScanEntry() {
    bindQuantities('.scan-entry', {
      read: signed,
      async save(quantity) {
        if (quantity <= 0) void VekApiUI.showToast('差异数量必须大于0');
        return quantity > 0;
      },
    });
  },

  scan: () => goods.scan(),

  /** Adds to the difference of a SKU: so many pieces more, or fewer, than were sent. */
  async onScanner(code: Code) {
    const clothing_id = skuOf(code);
    if (!clothing_id) return true;
    const quantity = Number(savedText($<HTMLInputElement>('.scan-entry .quantity')[0]));
    const add_num = $('.kinds .checked').attr('val') === '0' ? -quantity : quantity;
    if (!(await sendPiece('B432', { ...bill, clothing_id, add_num }, '保存单据明细数据失败'))) return false;
    VekApiUI.sendEvent('ReloadReceiveOrders', {});
    page.refresh();
    return true;
  },

  onOrderSummit: oneAtATime(() =>
    inTurn(async () => {
      VekApiUI.loader.show();
      const check = await request('B441', bill);
      VekApiUI.loader.hide(0);
      const confirm = check.success ? '提交收货后不能撤回，确认要提交？' : '收货数与发货数存在差异，确认要提交？';
      const sent = { ...bill, submit_type: 1 };
      const options = { confirm, failed: '提交收货失败', close: true, unanswered: page.refresh };
      if (await save({ service: 'B7SB', params: sent, ...options })) VekApiUI.sendEvent('ReloadReceiveOrders', {});
    }),
  ),

  /** The window's header calls this before it closes. What is being typed still goes out. */
  onKeyBackCall() {
    (document.activeElement as HTMLElement | null)?.blur();
    VekApiUI.sendEvent('ReloadReceiveOrders', {});
  },
});

const goods = codeBox((code) => page.onScanner(code));
