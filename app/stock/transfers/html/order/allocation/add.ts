import { $, definePage, getSystemParameter, onSlideIcoClick, VekApiUI } from 'core';
import { failureBlock, oneAtATime, onPull, readFirst, request, text } from 'kit';
import { finish, whenSaved } from '../../../../shared/changes';
import { type Code, codeBox } from '../../../../shared/codeBox';
import { endBill } from '../../../../shared/endBill';
import { bill, blank, createBill, head, showSender } from '../../../_transferHead';
import { lines } from '../../../_transferLines';

const checks = 'miraBillsBusinessService.Bill';

/** A transfer to another store: its head is made first, then it is filled style by style. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    void onSlideIcoClick($('.head'));
    onPull(() => (document.body.hasAttribute('is_add') ? page.refresh() : page.start()));
    await page.start();
  },

  /** Loads the store's settings first: without them a quantity or the terms could be wrong. */
  async start() {
    const decimal = await getSystemParameter('1001');
    const terms = decimal === undefined ? undefined : await getSystemParameter('1082', text(device.page.params, 'depot_id'));
    if (terms === undefined) {
      const place = $('.start').removeClass('loading').empty();
      const retry = () => page.start();
      return void failureBlock('nodata failed', { msg: '获取系统参数失败' }, retry).appendTo(place);
    }
    $('.start').remove();
    bill.decimals = decimal === '1' ? 2 : 0;
    blank.BACK_CALCTYPE = terms === '0' ? '1' : '2';
    page.refresh();
  },

  refresh() {
    document.body.setAttribute('is_add', bill.p0670_id ? '0' : '1');
    if (!bill.p0670_id) return showSender();
    void head.load();
    lines.getOrderSubs();
  },

  onAddBill: oneAtATime(async () => {
    if (await createBill()) page.refresh();
  }),

  scan: () => goods.scan(),
  onAlocationSearchBtnClick: (): void => void goods.take(),

  /** Adds goods to the bill. Only the code of a style is taken. */
  async addGoods({ code, id, type, msg }: Code) {
    if (type === 0) return void VekApiUI.showToast(`【${code}】请输入商品编号`);
    if (type !== 1) return void (msg && VekApiUI.showToast(msg));
    const { p0670_id, decimals: decimal } = bill;
    const name = `allocation_style_input${p0670_id}`;
    const asked = { eventName: `${name}_input`, style_id: id, p0670_id, decimal };
    await VekApiUI.ask({ url: 'html/order/allocation/allocation_style_input', name, params: asked });
    page.refresh();
  },

  onDeleteBill: () =>
    whenSaved(async () => {
      const texts = { confirm: '确定要删除该调拨发货单?', done: '删除成功', failed: '删除失败' };
      await endBill({ service: 'B82W', params: { p0670_id: bill.p0670_id }, ...texts });
    }),

  /** Submits the bill. The server compares it with the stock, twice, before the goods go out. */
  onSummitBill: () =>
    whenSaved(async () => {
      if (!(await VekApiUI.confirmPop('提交后不能撤回，确认要提交吗？'))) return;
      const { p0670_id } = bill;
      const v1 = { p0670_id, check_type: 0 };
      for (const check of ['CheckChannelStock', 'CheckStock'])
        if (!(await readFirst(() => request(`${checks}.${check}`, { v1 }), '检查库存失败'))) return;
      const texts = { done: '提交成功', failed: '提交失败' };
      const params = { p0670_id, remark: '' };
      await endBill({ service: 'B832', params, ...texts });
    }),

  /** The window's header calls this before the window closes, and waits for the answer. */
  onKeyBackCall: finish,
});

const goods = codeBox((code) => page.addGoods(code), { opens: true });
