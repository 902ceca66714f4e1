import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, figure, money, number, text } from 'kit';
import { fill } from '../_box';
import { isPresale } from '../_mode';
import { change, depot_id, ofBill, read } from '../_sale';
import { coupons } from './_coupons';
import { coveredSoon } from './_entry';
import { sum } from './_sum';

type Member = { card: string; id: string };

const memberOf = (card: string, id: string): Member => (card && id && id !== '0' ? { card, id } : { card: '', id: '' });

/** The member whom the bill's header names. */
export const named = (): Member => memberOf(read('VIPCARD_ID'), read('VIP_ID'));

/** The member on the bill: card number and id, both empty without a member. */
export let bound = memberOf('', '');

const box = () => $<HTMLInputElement>('#vipCardNo')[0]!;
const typed = () => box().value.trim();

/** The binding of a member for which the server's answer is still missing. */
let binding: Promise<boolean> | undefined;
/** Whether the bill may still have the former member's coupons, because the answer to the member's change was lost. */
let hasFormerCoupons = false;

async function bindTyped(): Promise<boolean> {
  if (hasFormerCoupons) {
    hasFormerCoupons = false;
    await coupons.dropCoupons();
  }
  // A member who is on the bill already isn't bound again, because the bill's coupons would be lost.
  while (typed() !== bound.card) {
    if (!(await member.searchVipCard(typed()))) return false;
  }
  return true;
}

export const member = definePage({
  /** Shows the member whom the bill's header names. A number that was typed and isn't bound yet stays. */
  async showBound() {
    const [former, isShown] = [bound, typed() === bound.card];
    bound = named();
    const hasArrived = !isShown && !binding && bound.id !== former.id;
    if (isShown || hasArrived) fill(box(), bound.card);
    if (hasArrived) {
      hasFormerCoupons = true;
      void member.doInputSearch();
    }
    await member.getBillVipCard(bound.id);
  },

  async getBillVipCard(id: string) {
    const record = id ? await member.getVipInfo(id) : undefined;
    if (id === bound.id) member.setVipInfo(record ?? {});
  },

  /** Undefined after a failure, which is shown. */
  async getVipInfo(id: string): Promise<ServerRecord | undefined> {
    const { success, msg, data } = await VekApi.Pos.getVipInfoByVipId(id);
    return success ? data : void VekApiUI.showToast(msg);
  },

  /** Shows the member's row. Without a record the row is emptied, so that it doesn't show an earlier member. */
  setVipInfo(record: ServerRecord) {
    const balances = () => ({ points: figure(number(record, 'VIP_SCORE')), purse: money(number(record, 'VIP_PURSE')) });
    draw('.vip', 'vip', Object.keys(record).length ? [record] : [], balances);
    if (!isPresale) VekApi.fire('setVipInfo', [record]);
  },

  /**
   * Binds the member with this code, and answers who is on the bill now. False after a refusal, undefined when no answer came;
   * both are shown.
   */
  async isValidateVIP(vip_code: string): Promise<Member | false | undefined> {
    const asked = change('CheckOutUpdateVip', { ...ofBill(), vip_code }, '验证VIP失败');
    const { success, data, unanswered } = await coveredSoon(asked, '验证VIP信息');
    if (unanswered) return undefined;
    return success && memberOf(text(data, 'vipcard_id'), text(data, 'vip_id'));
  },

  /** Binds the member with this card or mobile number; an empty one removes the member from the bill. False after a failure. */
  async searchVipCard(code: string): Promise<boolean> {
    const found = await member.isValidateVIP(code);
    // After a network failure the number stays in the box, so that the clerk needn't type it again.
    if (found === undefined) return false;
    if (found) bound = found;
    // A number that was typed meanwhile stays, and is bound next.
    if (typed() === code) fill(box(), bound.card);
    if (!found) {
      if (code) box().focus();
      return false;
    }
    void member.getBillVipCard(bound.id);
    await coupons.dropCoupons();
    void sum.followBill();
    return true;
  },

  /** Binds the member whose number stands in the box. False when that fails. */
  doInputSearch(): Promise<boolean> {
    binding ??= bindTyped().finally(() => (binding = undefined));
    return binding;
  },

  bindCode(code: string) {
    if (!code) return;
    fill(box(), code);
    return member.doInputSearch();
  },

  onvipDelete() {
    fill(box(), '');
    return member.doInputSearch();
  },

  async toVipList() {
    const chosen = await VekApiUI.ask<ServerRecord>({
      url: 'base',
      name: 'shop_vip',
      inWindow: true,
      eventName: 'ON_SHOP_VIP_CHOOSE',
      params: { title: '选择VIP', content: 'html/shop/vip_list', department_id: depot_id },
    });
    await member.bindCode(text(chosen, 'card_id'));
  },

  async toAddVip() {
    const added = await VekApiUI.ask<ServerRecord | string>({
      url: 'base',
      name: 'shopCartAddVip',
      inWindow: true,
      eventName: 'onShopCartAddVip',
      params: { title: '新建会员', content: 'html/vip/add' },
    });
    await member.bindCode(typeof added === 'string' ? added : text(added, 'card_id'));
  },

  /** Shows a QR code with which the customer opens a member's card on his own phone. */
  async toShowUserCode() {
    VekApiUI.loader.show();
    const link = await VekApi.getUserQrcode();
    if (!link) return;
    if (!link.Url) return VekApiUI.showToast('获取二维码失败');
    const expire_seconds = Vek.getFloatValue(link.expire_seconds);
    VekApiUI.openWindow('base', 'userVipCode', {
      title: '我的二维码',
      content: 'html/user/user_vip_code',
      code_url: link.Url,
      expire_seconds,
    });
  },
});
