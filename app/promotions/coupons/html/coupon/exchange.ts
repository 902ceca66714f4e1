import { $, definePage, Lang, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import {
  covered,
  draw,
  failureBlock,
  figure,
  form,
  number,
  oneAtATime,
  readFirst,
  recordOf,
  request,
  rowsOf,
  save,
  text,
} from 'kit';
import { showMember, showMemberPoints } from '../../../_memberPoints';
import { askForCode, isConfirmed, messages } from '../../_code';
import { offerToLook } from '../../_doubt';
import { dayIn, validityOf } from '../../_validity';

const { params, window: ownWindow } = device.page;
const { vipListData } = params;
/** Whether the page was opened for one member. It then has no search for others. */
const isForOne = Boolean(vipListData);
const noMember = '请选择会员或输入有效的会员卡号';
const memberByCard = 'miraBillsVipService.vip.archives.QueryVipInformation';

type Block = 'finder' | 'exchange' | 'done';

let member: ServerRecord | undefined;
let schemes: ServerRecord[] = [];
let scheme: ServerRecord | undefined;
/** Whether an exchange was made since the member's record was read, so that she has fewer points now. */
let hasSpent = false;
/** The latest search text. `searches` counts the searches, so that answers to earlier ones are dropped. */
let asked = '';
let searches = 0;
let isSearching = false;

const box = () => $<HTMLInputElement>('#vipCardNo');
const coupons = () => Lang.get('YOU_HUI_QUAN')!;
const isShown = (block: Block) => !$(`.${block}`).hasClass('dn');
const setTitle = (title: string) => void VekApiUI.callFunction(ownWindow, '', 'changeTitle', title);

function show(block: Block): void {
  $('.finder, .exchange, .done').addClass('dn').filter(`.${block}`).removeClass('dn');
}

/** Shows the member in the search panel and in the exchange form. */
function setMember(found?: ServerRecord): void {
  member = found;
  $('.next').toggleClass('dn', !found);
  $('.finder > .nodata').toggleClass('dn', Boolean(found));
  $('.found').empty();
  if (!found) return;
  showMember('.found', found);
  showMemberPoints('.exchange > .member', found);
}

/**
 * Shows a message: as a toast above the search, or in place of the form where there is no search. `retry` is given after
 * failures.
 */
function tell(msg: string, retry?: () => unknown): void {
  if (!isForOne) {
    show('finder');
    return void VekApiUI.showToast(msg);
  }
  $('.exchange')
    .empty()
    .append(retry ? failureBlock('nodata failed', { msg }, retry) : $('<div class="nodata">').text(msg));
  show('exchange');
}

const validityText = (chosen: ServerRecord): string =>
  ({
    days: `按有效天数：${text(chosen, 'COUPON_VALIDITY')}`,
    deadline: `按截止日期：${dayIn(chosen, 'COUPON_DEADLINE')}`,
    range: `按日期段：${dayIn(chosen, 'COUPON_VALID_BEGDATE')} - ${dayIn(chosen, 'COUPON_VALID_ENDDATE')}`,
    other: text(chosen, 'COUPON_VALIDATE_TYPE'),
  })[validityOf(chosen) ?? 'other'];

/** Exchanges a member's points for coupons. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (isForOne) {
      $('.leave').removeClass('dn');
      void page.searchVipCard();
    } else show('finder');
  },

  // ----------------------------------------------------------------------------------------------------------- Member

  /** The enter key also takes the cursor out of the box, which has started the search already. */
  doSearch: () => void (isSearching || page.searchVipCard()),

  onSearchLeft() {
    if (String(box().val()).trim() !== asked) void page.searchVipCard();
  },

  /** Drops the member when the clerk types another number, so that the exchange can't go on with the wrong one. */
  onTyped(typed: string) {
    if (!member || typed.trim() === asked) return;
    asked = '';
    setMember();
  },

  async searchVipCard(typed?: string): Promise<void> {
    const search = isForOne ? String(vipListData) : String(typed ?? box().val()).trim();
    asked = search;
    if (!search) return;
    const own = ++searches;
    box().val(search).trigger('input');
    setMember();
    isSearching = true;
    const { success, data, msg } = await covered(request(memberByCard, page.queryFor(search)));
    if (own !== searches) return;
    isSearching = false;
    const found = success ? recordOf(data) : undefined;
    if (!text(found, 'CARD_ID')) return tell(success ? noMember : msg || '查询会员失败', page.searchVipCard);
    setMember(found);
    hasSpent = false;
    await page.onNext();
  },

  queryFor: (search: string) => ({ v1: { search, department_id: VekApi.getLoginUser().DEPARTID } }),

  askAgain: () => request(memberByCard, page.queryFor(text(member, 'CARD_ID'))),

  /** Shows the member's present points, which a colleague may have spent. The chosen coupons stay. */
  async showPoints() {
    const own = searches;
    const { success, data } = await page.askAgain();
    const found = success ? recordOf(data) : undefined;
    if (own !== searches || !text(found, 'CARD_ID')) return;
    setMember(found);
  },

  /**
   * Reads the member anew before an exchange. If she has fewer points than before, a colleague may have made the same
   * exchange.
   */
  async readOwner(): Promise<ServerRecord | undefined> {
    const known = number(member, 'VIP_SCORE');
    const read = await readFirst(page.askAgain, '查询会员失败');
    if (!read) return undefined;
    const now = recordOf(read.data);
    if (!text(now, 'CARD_ID')) return void VekApiUI.showToast(noMember);
    setMember(now);
    const points = number(now, 'VIP_SCORE');
    // The member may have bought something meanwhile, which gives her more points.
    if (points >= known) return now;
    const msg = `会员的${Lang.get('JI_FEN')}已从 ${figure(known)} 变为 ${figure(points)}，可能已经兑换过。仍要兑换吗？`;
    return (await VekApiUI.confirmPop({ msg, sureText: '仍要兑换' })) ? now : undefined;
  },

  async toChooseVip() {
    const params = { title: '选择VIP', content: 'html/shop/vip_list' };
    const question = { url: 'base', name: 'choose_vip_list', inWindow: true, eventName: 'ON_SHOP_VIP_CHOOSE', params };
    const card = text(await VekApiUI.ask(question), 'card_id');
    if (card) await page.searchVipCard(card);
  },

  // ----------------------------------------------------------------------------------------------------------- Scheme

  async onNext(): Promise<void> {
    schemes = [];
    if (hasSpent) return page.searchVipCard();
    if (!member) {
      await VekApiUI.showToast(noMember, 1500);
      return VekApiUI.focusInput(box());
    }
    const own = searches;
    const v1 = { vip_id: text(member, 'VIP_ID'), depot_id: VekApi.getLoginUser().DEPARTID };
    const asking = request('miraBillsVipService.conversion.QueryIntegralVoucherPlan', { v1 });
    const { success, data, msg } = await covered(asking);
    if (own !== searches) return;
    // The clerk has deleted the member's number meanwhile.
    if (!member) return;
    schemes = success ? rowsOf(data) : [];
    if (schemes.length) return page.showSchemes();
    if (success) tell(`当前会员无可兑换${coupons()}`);
    else tell(msg || `查询可兑换${coupons()}失败`, page.onNext);
  },

  showSchemes() {
    scheme = undefined;
    draw('.exchange', 'exchange');
    showMemberPoints('.exchange > .member', member!);
    VekApiUI.bindInput(form.field('exchange-num'), { oninput: page.checkIntNum });
    form.fill('exchange-num', '1');
    show('exchange');
  },

  async onSelectScheme() {
    const chosen = await form.choose('p0900_id', '兑换方案', schemes, ['P0900_ID', 'SCHEME_NAME']);
    if (!text(chosen, 'P0900_ID')) return;
    scheme = chosen!;
    draw('.scheme', 'scheme', scheme, (one) => ({
      name: text(one, 'COUPONTYPE_NAME', 'coupon_name'),
      points: figure(number(one, 'SCHEME_SCORE')),
      sums: number(one, 'SCHEME_SUMS'),
      validity: validityText(one),
    }));
    page.reCalculateScore();
  },

  /** Accepts only digits, and no leading zeros. */
  checkIntNum() {
    const field = form.field('exchange-num');
    const typed = String(field.val());
    const count = typed.trim().replace(/^0+/, '0').replace(/\D/g, '').replace(/^0+$/, '');
    // The value is set only when it differs, because that moves the cursor to the end.
    if (count !== typed) field.val(count);
    page.reCalculateScore();
  },

  reCalculateScore() {
    const count = Vek.getFloatValue(form.value('exchange-num'));
    $('.needed').text(scheme ? figure(Vek.getFloatValue(number(scheme, 'SCHEME_SCORE') * count)) : '');
  },

  // --------------------------------------------------------------------------------------------------------- Exchange

  doExChange: oneAtATime(async () => {
    // The chosen coupons are kept here, because the clerk may choose others while the member looks for her SMS code.
    const chosen = scheme;
    if (!member) return void VekApiUI.showToast('请输入会员卡号或手机号！');
    if (!chosen) return void VekApiUI.showToast('请选择兑换方案！');
    const multiple = Vek.getFloatValue(form.value('exchange-num'));
    if (multiple <= 0) {
      await VekApiUI.showToast('请输入兑换张数！', 1000);
      form.fill('exchange-num', '1');
      page.reCalculateScore();
      return VekApiUI.focusInput(form.field('exchange-num'));
    }
    if ((await device.dialogs.confirm({ text: '您确定要兑换吗?', buttons: ['取消', '确定'] })) !== 2) return;
    // The request for the code runs while the member is read anew.
    const rule = askForCode(member);
    const owner = await page.readOwner();
    if (!owner || !(await isConfirmed(owner, rule))) return;
    // A colleague may have served the member while she was waiting for her SMS code.
    const [needsCode] = await rule;
    const payer = needsCode < 1 ? owner : await page.readOwner();
    if (payer) await page.exchange(payer, chosen, multiple);
  }),

  async exchange(owner: ServerRecord, chosen: ServerRecord, multiple: number) {
    const [vip_id, department_id] = [text(owner, 'VIP_ID'), VekApi.getLoginUser().DEPARTID];
    const vip_score = number(owner, 'VIP_SCORE');
    const exchanged = await save({
      // `vip_score` isn't part of `params`: after an exchange it differs, and a repeated exchange would no longer be
      // recognised.
      service: (exchange) => request('miraBillsVipService.conversion.AddIntegralVoucher', { v1: { ...exchange, vip_score } }),
      params: { vip_id, department_id, multiple, p0900_id: text(chosen, 'P0900_ID') },
      failed: '兑换失败',
      unsure: () => offerToLook(vip_id, '兑换可能已经完成'),
    });
    if (!exchanged) return page.showPoints();
    hasSpent = true;
    setTitle('操作成功');
    $('.done small').text(`${text(chosen, 'SCHEME_NAME')} ${multiple}张`);
    show('done');
    const exchanhe_id = text(recordOf(exchanged.data), 'exchange_id');
    void request('BC4Y', { depot_id: department_id, vip_id, exchanhe_id, op_type: messages.notice, multiple });
  },

  /** Begins another exchange for the same member. */
  toExChange() {
    scheme = undefined;
    setTitle(`${Lang.get('JI_FEN')}兑换`);
    $('.done').addClass('dn');
    if (!isForOne) show('finder');
    return page.searchVipCard();
  },

  // ---------------------------------------------------------------------------------------------------------- Leaving

  /** Tells the list of members, which then loads anew. */
  tellOpener: () => VekApiUI.sendEvent('upImg', {}, params.preWin, params.preFrame),

  toCallback() {
    page.tellOpener();
    device.windows.close();
  },

  onKeyBackCall(): boolean {
    if (isForOne) page.tellOpener();
    if (isForOne || isShown('finder')) return true;
    if (isShown('done')) setTitle(`${Lang.get('JI_FEN')}兑换`);
    show('finder');
    return false;
  },
});
