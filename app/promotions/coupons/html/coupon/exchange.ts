import { $, definePage, Lang, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, draw, failureBlock, figure, form, number, oneAtATime, recordOf, request, rowsOf, save, text } from 'kit';
import { showMemberPoints } from '../../../_memberPoints';
import { isConfirmed, messages } from '../../_code';
import { checkCoupons } from '../../_memberCoupons';
import { findMember, member, noMember, prepareSearch, showPoints } from '../../_pointsOwner';
import { dayIn, validityOf } from '../../_validity';

const { params, window: ownWindow } = device.page;
const { vipListData } = params;
/** Whether the page was opened for one member. It then has no search for others. */
const isForOne = Boolean(vipListData);

type Block = 'finder' | 'exchange' | 'done';

let schemes: ServerRecord[] = [];
let scheme: ServerRecord | undefined;
/** Whether an exchange was made since the member's record was read, so that she has fewer points now. */
let hasSpent = false;

const coupons = () => Lang.get('YOU_HUI_QUAN')!;
const isShown = (block: Block) => !$(`.${block}`).hasClass('dn');
const setTitle = (title: string) => void VekApiUI.callFunction(ownWindow, '', 'changeTitle', title);

function show(block: Block): void {
  $('.finder, .exchange, .done').addClass('dn').filter(`.${block}`).removeClass('dn');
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
    prepareSearch({
      found() {
        hasSpent = false;
        return page.onNext();
      },
      failed: tell,
    });
    if (isForOne) {
      $('.leave').removeClass('dn');
      void findMember(String(vipListData));
    } else show('finder');
  },

  // ----------------------------------------------------------------------------------------------------------- Scheme

  async onNext(): Promise<void> {
    schemes = [];
    if (hasSpent) return findMember();
    if (!member) {
      await VekApiUI.showToast(noMember, 1500);
      return VekApiUI.focusInput($('#vipCardNo'));
    }
    const v1 = { vip_id: text(member, 'VIP_ID'), depot_id: VekApi.getLoginUser().DEPARTID };
    const asking = request('miraBillsVipService.conversion.QueryIntegralVoucherPlan', { v1 });
    const { success, data, msg } = await covered(asking);
    // The clerk has deleted the member's number meanwhile, or searched for another member.
    if (text(member, 'VIP_ID') !== v1.vip_id) return;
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

  /** Accepts only digits. */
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
    // The clerk may choose another member or other coupons while this member looks for her SMS code.
    const [owner, chosen] = [member, scheme];
    if (!owner) return void VekApiUI.showToast('请输入会员卡号或手机号！');
    if (!chosen) return void VekApiUI.showToast('请选择兑换方案！');
    const multiple = Vek.getFloatValue(form.value('exchange-num'));
    if (multiple <= 0) {
      await VekApiUI.showToast('请输入兑换张数！', 1000);
      form.fill('exchange-num', '1');
      page.reCalculateScore();
      return VekApiUI.focusInput(form.field('exchange-num'));
    }
    if ((await device.dialogs.confirm({ text: '您确定要兑换吗?', buttons: ['取消', '确定'] })) !== 2) return;
    if (await isConfirmed(owner)) await page.exchange(owner, chosen, multiple);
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
      unsure: checkCoupons(vip_id, '兑换可能已经完成'),
    });
    if (!exchanged) return showPoints();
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
    return findMember();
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
