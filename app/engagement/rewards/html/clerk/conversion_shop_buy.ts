/*
 * Takes an order for one prize: the quantity, its total and the delivery address, then a
 * confirmation and the submission. `prize` comes from the record, `address` from the last order or
 * the address page, and doSubmit goes no further while either lacks what it needs. showTotal runs
 * after each change of price or quantity, and doSubmit sends the sum that it wrote to the page.
 */
import { $, bindNumber, definePage, readNumber, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, number, oneAtATime, record, recordOf, request, save, text } from 'kit';
import { ofPrize, openOrders } from '../../_prizes';

const { style_id, id } = device.page.params;
const userId = VekApi.getLoginUser().USERID;
/**
 * The order matters: updateAddress takes the first two as name and phone, and joins the rest into
 * one line from province to street.
 */
const parts = ['cnee', 'cnee_tel', 'cnee_province', 'cnee_city', 'cnee_area', 'cnee_addr'];
/** The quantity is a whole number, at least 1. */
const rule = { min: 1, decimal: 0, decimal_type: 1 };

let prize: ServerRecord | undefined;
/** The delivery address. At first it is the address of the last order. */
let address: ServerRecord = {};
/**
 * Set once the user has entered an address; from then on a late answer with the last order's
 * address is dropped.
 */
let isTyped = false;

const box = () => $<HTMLInputElement>('.stepper .ipt');
/**
 * Gives the number, and a fault text if the rule refuses the entry: "2.5" counts as 2, while "0",
 * "-3" and an empty box are faults.
 */
const quantity = () => readNumber(box().val()!, rule);
/**
 * Name and phone decide whether there is an address to show. The street is checked apart in
 * doSubmit, with a message of its own.
 */
const isComplete = () => Boolean(text(address, 'cnee') && text(address, 'cnee_tel'));

/** The order form for a prize, which staff pay for with gold. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    bindNumber(box()[0]!, rule);
    box().on('input', page.showTotal);
    record({
      ...ofPrize(),
      // Keeps the quantity that the user has typed, when the price is read again after a refusal.
      keepsEntries: true,
      fields: (found) => ({ gold: number(found, 'exchange_sum') }),
      loaded(found) {
        prize = found;
        page.showTotal();
      },
    });
    void page.getLastAddress();
  },

  async getLastAddress() {
    $('.address').empty().addClass('loading');
    const result = await request('MiraBrelService.redeem.QueryAddressService', { exch_user_id: userId });
    // The user may have entered another address meanwhile.
    if (isTyped) return;
    // A user without an earlier order gets an empty address, which updateAddress turns into the
    // prompt to add one.
    if (result.success) address = recordOf(result.data) ?? {};
    page.updateAddress();
    if (!result.success)
      failureBlock('load-more', { msg: result.msg || '获取收货地址失败' }, page.getLastAddress).appendTo('.address');
  },

  updateAddress() {
    const [name, tel, ...place] = parts.map((part) => text(address, part));
    draw(
      '.address',
      'address',
      isComplete() ? { head: `${name} ${tel}`, line: place.join('') } : { head: '添加收货地址', line: '' },
    );
  },

  async onChooseAddress() {
    // The address page starts from the current address. If it is closed without an answer, that
    // address stays.
    const params = { title: '添加收货地址', content: 'html/clerk/add_clerk_address', ...address };
    const question = { url: 'base', name: 'add_clerk_address', inWindow: true, eventName: 'onAddClerkAddress', params };
    const entered = await VekApiUI.ask<ServerRecord>(question);
    if (!entered) return;
    isTyped = true;
    address = entered;
    page.updateAddress();
  },

  showTotal() {
    const { value, fault } = quantity();
    // There is no total until the price is known and the quantity is valid. A price of 40 and a
    // quantity of 2 give 80.
    $('.sum').text(!prize || fault ? '-' : Vek.getFloatValue(number(prize, 'exchange_sum') * Number(value)));
  },

  step(by: number) {
    // The result stays at 1 or above: from 1, a step of -1 gives max(1, 0) = 1. A missing value
    // counts as 0, so a step up from it gives 1 too.
    box().val(Math.max(1, Number(quantity().value || 0) + by));
    // Setting the value from code fires no input event, so the total has to be renewed here.
    page.showTotal();
  },
  // onPlus lowers the quantity by one, and onAdd raises it by one.
  onPlus: () => page.step(-1),
  onAdd: () => page.step(1),

  doSubmit: oneAtATime(async () => {
    if (!prize) return void VekApiUI.showToast('商品信息还没有加载，请稍候');
    const { value: exch_nums, fault } = quantity();
    if (fault) return void VekApiUI.showToast(`数量${fault}`);
    if (!isComplete()) return void VekApiUI.showToast('请选择收货地址');
    if (!text(address, 'cnee_addr')) return void VekApiUI.showToast('请填写收货人详细地址');
    const question = { title: '', text: '确定要提交订单吗?', buttons: ['取消', '确定'] };
    // The answer is the button's place counted from 1, so 2 is "确定" and anything else stops the
    // order.
    if ((await device.dialogs.confirm(question)) !== 2) return;
    // Carries the price and the total that the user saw. If the price has changed meanwhile, the
    // service refuses the order.
    const params = {
      reward_style_id: style_id,
      exch_nums,
      exch_sums: $('.sum').text(),
      clerk_id: userId,
      ...Object.fromEntries(parts.map((part) => [part, text(address, part)])),
      cnee_remark: '',
      id,
      reward_style_sprice: text(prize, 'reward_style_sprice'),
      exchange_sum: String(number(prize, 'exchange_sum')),
    };
    const saved = await save({
      service: 'MiraBrelService.redeem.SubmitGoodsOrderService',
      params,
      done: '提交订单成功',
      failed: '提交订单失败',
      // A second order would cost the same gold again.
      unsure: {
        question: { msg: '没有收到答复，订单可能已经提交。请先查看兑换记录。', sureText: '查看记录', cancelText: '留在本页' },
        open: openOrders,
      },
    });
    // Without a saved order the button stays enabled, so the form can be sent again.
    if (!saved) return;
    // The page with the orders closes this window.
    $('.foot-bar .btn').prop('disabled', true);
    openOrders();
  }),
});
