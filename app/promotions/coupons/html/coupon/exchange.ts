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
/** Opened for one member, the page never looks for another. */
const isForOne = Boolean(vipListData);
const noMember = '请选择会员或输入有效的会员卡号';
const memberByCard = 'miraBillsVipService.vip.archives.QueryVipInformation';

type Block = 'finder' | 'exchange' | 'done';

let member: ServerRecord | undefined;
let schemes: ServerRecord[] = [];
let scheme: ServerRecord | undefined;
/** She has fewer points now than her record says. */
let hasSpent = false;
/** What was last looked for. An answer to an earlier search comes too late. */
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

/** Both the search panel and the exchange say whose turn it is. */
function setMember(found?: ServerRecord): void {
  member = found;
  $('.next').toggleClass('dn', !found);
  $('.finder > .nodata').toggleClass('dn', Boolean(found));
  $('.found').empty();
  if (!found) return;
  showMember('.found', found);
  showMemberPoints('.exchange > .member', found);
}

/** Whoever came for one member has no search box to try again with. Without a `retry` nothing has failed. */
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

/** Turns a member's points into coupons. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (isForOne) {
      $('.leave').removeClass('dn');
      void page.searchVipCard();
    } else show('finder');
  },

  // ----------------------------------------------------------------------------------------------------------- Member

  /** The enter key has taken the cursor out of the box, which has begun the search already. */
  doSearch: () => void (isSearching || page.searchVipCard()),

  onSearchLeft() {
    if (String(box().val()).trim() !== asked) void page.searchVipCard();
  },

  /** Who types another number doesn't go on with the former member. */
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

  /** Somebody else may have spent her points. What was chosen stays. */
  async showPoints() {
    const own = searches;
    const { success, data } = await page.askAgain();
    const found = success ? recordOf(data) : undefined;
    if (own !== searches || !text(found, 'CARD_ID')) return;
    setMember(found);
  },

  /** The member as she is now, or undefined. Two colleagues may serve her at once, and she would pay twice. */
  async readOwner(): Promise<ServerRecord | undefined> {
    const known = number(member, 'VIP_SCORE');
    const read = await readFirst(page.askAgain, '查询会员失败');
    if (!read) return undefined;
    const now = recordOf(read.data);
    if (!text(now, 'CARD_ID')) return void VekApiUI.showToast(noMember);
    setMember(now);
    const points = number(now, 'VIP_SCORE');
    // Who has bought something meanwhile has more.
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
    // Her number has been taken out of the box.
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

  /** Keeps the field to whole numbers while somebody types. */
  checkIntNum() {
    const field = form.field('exchange-num');
    const typed = String(field.val());
    const count = typed.trim().replace(/^0+/, '0').replace(/\D/g, '').replace(/^0+$/, '');
    // Written back only when it differs, for that moves the cursor to the end.
    if (count !== typed) field.val(count);
    page.reCalculateScore();
  },

  reCalculateScore() {
    const count = Vek.getFloatValue(form.value('exchange-num'));
    $('.needed').text(scheme ? figure(Vek.getFloatValue(number(scheme, 'SCHEME_SCORE') * count)) : '');
  },

  // --------------------------------------------------------------------------------------------------------- Exchange

  doExChange: oneAtATime(async () => {
    // The one that the person confirms, whatever the page shows by the time the code is in.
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
    // Both answers are on their way at once.
    const rule = askForCode(member);
    const owner = await page.readOwner();
    if (!owner || !(await isConfirmed(owner, rule))) return;
    // While she waited for her code, a colleague may have served her.
    const [needsCode] = await rule;
    const payer = needsCode < 1 ? owner : await page.readOwner();
    if (payer) await page.exchange(payer, chosen, multiple);
  }),

  async exchange(owner: ServerRecord, chosen: ServerRecord, multiple: number) {
    const [vip_id, department_id] = [text(owner, 'VIP_ID'), VekApi.getLoginUser().DEPARTID];
    const vip_score = number(owner, 'VIP_SCORE');
    const exchanged = await save({
      // Her points are others once it has arrived. Without them the same exchange is still known for the same.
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

  /** Once more for the same member, with the points that are left. */
  toExChange() {
    scheme = undefined;
    setTitle(`${Lang.get('JI_FEN')}兑换`);
    $('.done').addClass('dn');
    if (!isForOne) show('finder');
    return page.searchVipCard();
  },

  // ---------------------------------------------------------------------------------------------------------- Leaving

  /** The member's list loads anew. */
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
