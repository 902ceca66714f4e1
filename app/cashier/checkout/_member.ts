import { $, createRows, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { change, depot_id, isReturn, read } from '../_sale';
import { afterMemberChange } from './_later';

/** Who is on the bill: card number and id, empty without a member. */
export let bound = { card: '', id: '' };

const box = () => $<HTMLInputElement>('#vipCardNo')[0]!;
const typed = () => box().value.trim();

function fill(code: string): void {
  box().value = code;
  box().dispatchEvent(new Event('input'));
}

/** The binding that the server is still busy with. */
let binding: Promise<boolean> | undefined;

export const member = definePage({
  /** Shows who is on the bill. What was typed and isn't bound yet stays. */
  async showBound() {
    const isShown = typed() === bound.card;
    const [card, id] = [read('VIPCARD_ID'), read('VIP_ID')];
    bound = card ? { card, id } : { card: '', id: '' };
    if (isShown) fill(bound.card);
    await member.showVip();
  },

  async showVip() {
    const { id } = bound;
    const found = id ? await VekApi.Pos.getVipInfoByVipId(id) : undefined;
    if (id !== bound.id) return;
    if (found && !found.success) void VekApiUI.showToast(found.msg);
    member.setVipInfo(found?.data ?? {});
  },

  /** Without a record the row says nothing: an earlier member in it would be wrong. */
  setVipInfo(record: ServerRecord) {
    const balance = (field: string) => Vek.getFloatValue(Vek.getVal(record, field, '1'));
    const rows = bound.id && Object.keys(record).length > 0
      ? createRows(VekApiUI.getTemplateByID('vip'), [record], () => ({ points: balance('VIP_SCORE'), purse: balance('VIP_PURSE') }))
      : [];
    $('.vip').empty().append(rows);
  },

  /** Binds the member whose card or mobile number this is; without a code the bill has no member. False after a failure. */
  async searchVipCard(code: string): Promise<boolean> {
    const { success, data, unanswered } = await change('CheckOutUpdateVip', { vip_code: code }, '验证VIP失败');
    if (unanswered) return false;
    const [id, card] = ['vip_id', 'vipcard_id'].map((field) => String(Vek.getVal(data, field, '1') ?? ''));
    if (success) bound = card && id !== '0' ? { card, id: id! } : { card: '', id: '' };
    // What was typed meanwhile stays, and is bound next.
    if (typed() === code) fill(bound.card);
    if (!success) return false;
    void member.showVip();
    await afterMemberChange();
    return true;
  },

  /** Binds what stands in the box. False when the member could not be bound. */
  bindTyped(): Promise<boolean> {
    binding ??= member.bindAll().finally(() => (binding = undefined));
    return binding;
  },

  async bindAll(): Promise<boolean> {
    // A member who is on the bill already is left alone, as the bill's coupons would be lost.
    while (!isReturn() && typed() !== bound.card) {
      if (!(await member.searchVipCard(typed()))) return false;
    }
    return true;
  },

  bindCode(code: unknown) {
    if (!code || typeof code !== 'string') return;
    fill(code);
    return member.bindTyped();
  },

  onvipDelete() {
    fill('');
    return member.bindTyped();
  },

  async scanVip() {
    const scan = await device.scanner.scan();
    if (scan.ok) await member.bindCode(scan.code);
    else if (!scan.cancelled) void VekApiUI.showToast(scan.error);
  },

  async toVipList() {
    const chosen = await VekApiUI.ask<ServerRecord>({
      url: 'base', name: 'shop_vip', inWindow: true, eventName: 'ON_SHOP_VIP_CHOOSE',
      params: { title: '选择VIP', content: 'html/shop/vip_list', department_id: depot_id },
    });
    await member.bindCode(Vek.getVal(chosen, 'card_id', '1'));
  },

  async toAddVip() {
    const added = await VekApiUI.ask<ServerRecord | string>({
      url: 'base', name: 'shopCartAddVip', inWindow: true, eventName: 'onShopCartAddVip',
      params: { title: '新建会员', content: 'html/vip/add' },
    });
    await member.bindCode(typeof added === 'string' ? added : Vek.getVal(added, 'card_id', '1'));
  },

  /** The customer opens a card on his own phone. */
  async toShowUserCode() {
    VekApiUI.loader.show();
    const link = await VekApi.getUserQrcode();
    if (!link) return;
    if (!link.Url) return VekApiUI.showToast('获取二维码失败');
    const expire_seconds = Vek.getFloatValue(link.expire_seconds);
    VekApiUI.openWindow('base', 'userVipCode', { title: '我的二维码', content: 'html/user/user_vip_code', code_url: link.Url, expire_seconds });
  },
});
