/*
 * Lets the clerk type an amount, shows what it comes to with the bonus of its tier, and starts the
 * top-up. The scheme, the reasons and the earlier payments load side by side when the page opens.
 * The tiers and the title stay in module variables, and the amounts are worked out anew from the
 * field at each use. The button stays hidden until the tiers are there.
 */
import { $, bindNumber, definePage, html, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, figure, money, number, oneAtATime, recordOf, request, rowsOf, text } from 'kit';
import { finishTopUps, onKeyBackCall, schemeQuery, topUp } from '../../../_topUp';

/**
 * Recognised by identity and not by its code, so the object put in the list must be this one and
 * not a copy.
 */
const ownReason = { dict_code: '0', dict_name: '自定义' };
const amountField = () => $<HTMLInputElement>('[name="charge_sum"]');

let title = '';
let tiers: ServerRecord[] = [];

/** Works out what the amount in the field comes to. It reads the field anew, however the amount got there. */
function reckon() {
  const paid = VekApi.getFloatValue(amountField().val());
  // A tier excludes its lower bound and includes its upper one. With tiers 0~100 and 100~500, an
  // amount of 100 gets the first and 100.01 the second.
  const tier = tiers.find((one) => number(one, 'amount_in_beg') < paid && paid <= number(one, 'amount_in_end'));
  // With a ratio of 10, paying 200 credits 200 * 110 / 100 = 220.
  const credited = VekApi.getFloatValue((paid * (100 + number(tier, 'amount_in_ratio'))) / 100);
  return { paid, credited, detail_id: text(tier, 'detail_id') || '-1' };
}

function tierTag(tier: ServerRecord) {
  const [least, most] = ['amount_in_beg', 'amount_in_end'].map((name) => figure(number(tier, name)));
  return html`<i class="tag">${least}~${most}元 送${number(tier, 'amount_in_ratio')}%</i>`;
}

/** A top-up of any amount, with the bonus of its tier. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    bindNumber(amountField()[0]!, { min: 0, decimal: 2, decimal_type: '1' });
    VekApiUI.bindInput(amountField(), { oninput: page.showAmounts });
    void page.SearchList();
    void page.getChargeRemarkList();
    void finishTopUps();
  },

  async SearchList(): Promise<void> {
    VekApiUI.loader.show();
    const { success, data, msg } = await request('MiraBrelService.vip_purse.QueryVipChargeFreeService', schemeQuery());
    const scheme = recordOf(data);
    if (success && text(scheme, 'scheme_id')) return page.showScheme(scheme!);
    if (success) await VekApiUI.alertPop({ msg: '当前店铺尚未设置比例赠送方案', sureText: '返回' });
    else {
      const question = { msg: `获取当前店铺比例赠送方案失败：${msg || '操作失败请重试'}`, sureText: '重试', cancelText: '返回' };
      if (await VekApiUI.confirmPop(question)) return page.SearchList();
    }
    // Reached when the store has no scheme or the clerk doesn't want to try again. A scheme that
    // was found, and a new try, have returned before.
    device.windows.close();
  },

  showScheme(scheme: ServerRecord) {
    title = text(scheme, 'title');
    tiers = rowsOf(VekApi.getVal(scheme, 'subs', '1'));
    draw('.scheme', 'scheme', scheme, () => ({ hasTiers: tiers.length, tiers: html`${tiers.map(tierTag)}` }));
    draw('.remarks', 'remarks', scheme);
    // The button appears only now, because without the tiers the member would miss her bonus.
    $('.foot-bar').removeClass('dn');
    // The amount may have been typed before the tiers came, and was then shown without a bonus.
    page.showAmounts();
  },

  async getChargeRemarkList(): Promise<void> {
    const { USERKEY: bill_user_key } = VekApi.getLoginUser();
    const v1 = { property_table: 'P1060', dict_group_id: '1015', bill_user_key, property_field: 'REMARK' };
    const { success, data, msg } = await request('miraBillsService.archives.QueryDictService', { v1 });
    if (success) draw('.reasons', 'reason', [...rowsOf(data).filter((reason) => text(reason, 'dict_name')), ownReason]);
    else
      $('.reasons')
        .empty()
        .append(failureBlock('load-more', { msg: msg || '获取充值理由失败' }, page.getChargeRemarkList));
  },

  chooseReason(reason: ServerRecord, option: HTMLElement) {
    onVekOpClick(option);
    $('.own-reason').toggleClass('dn', reason !== ownReason);
    if (reason === ownReason) $('[name="remark"]').trigger('focus');
  },

  showAmounts() {
    const { paid, credited } = reckon();
    $('.paid').text(money(paid));
    $('.credited').text(money(credited));
  },

  clearAmount() {
    amountField().val('').trigger('focus');
    page.showAmounts();
  },

  onCharge: oneAtATime(async (): Promise<void> => {
    const { paid, credited, detail_id } = reckon();
    if (paid <= 0) {
      void VekApiUI.showToast('充值金额必须大于0', 500);
      return page.clearAmount();
    }
    // Puts the number that was read back into the field, so that the clerk confirms the very
    // amount that will be charged.
    amountField().val(paid);
    page.showAmounts();
    const option = $('.reasons .checked');
    if (!option.length) return void VekApiUI.showToast('请选择充值理由');
    const reason = option.data('record') === ownReason ? String($('[name="remark"]').val()).trim() : option.text();
    if (!reason) return void VekApiUI.showToast('请输入自定义充值理由');
    if (!(await VekApiUI.confirmPop({ html: html`是否确定充值<b style="color: #c42b2b">${figure(credited)}元</b>到会员钱包` })))
      return;
    const sheet = { title: '支付信息', msg: `会员钱包充值${figure(paid)}` };
    // The amount stays in the field unless the wallet has the money, so after a failure the clerk
    // need not type it again.
    if (await topUp({ scheme: title, detail_id, paid, credited, reason }, sheet)) page.clearAmount();
  }),

  onKeyBackCall,
});
