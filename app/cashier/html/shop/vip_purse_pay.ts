/*
 * Works out how much of a bill a member's wallet may carry, proposes an amount and books what the
 * clerk confirms. The limits come from the page parameters and the split of the payment, read once
 * on loading. `ready` fills the form, then fetches the store's setting, which decides between a
 * code by SMS, a card code or none. Nothing can be booked until that setting is known and the code
 * it calls for is filled in.
 */
import { $, bindNumber, definePage, getSystemParameter, type ServerRecord, Vek, VekApiUI } from 'core';
import { createCodeBox, money, number, PopUp, save, text } from 'kit';
import { mode } from '../../_mode';
import { add } from '../../_payTypes';
import { book, giveUp } from '../../settlement/_popUps';
import { payinfo, rounded } from '../../settlement/_split';

const { bill_id, depot_id } = device.page.params;
const member: ServerRecord = Vek.getJson(device.page.params.vip_info);

const balance = number(member, 'VIP_PURSE');
const onBill = Number(payinfo.VIPPURSESUMS) || 0;
/** The amount of the main pay type, which the wallet can take over. */
const spare = payinfo._pays_?.[payinfo._d_pay_type];
/**
 * What the wallet already pays is added back, since this entry replaces it: with 30 on the wallet
 * and 70 on the main pay type, up to 100 can be entered.
 */
const max = Vek.isNumber(spare) ? Math.max(0, add(onBill, Number(spare))) : 0;

/**
 * Proposes the whole balance if the bill can take it, otherwise the sum already booked, otherwise
 * the maximum. With a maximum of 100, a balance of 50 gives 50; a balance of 200 gives 30 if 30 is
 * booked, else 100. Where rounding would lift the figure above balance or maximum, it is derived
 * again from the unrounded one.
 */
function proposal(): number {
  const most = Math.min(balance, max);
  const wanted = Math.max(0, Math.min(max >= balance ? balance : onBill || max, most));
  return rounded(wanted) <= most ? rounded(wanted) : Vek.getFloatValue(wanted, payinfo._5013_, '1');
}

/** The fields in which a member proves herself, by the store's setting. */
const codeFields: Record<string, string> = { '1': '#code', '2': '#cardCode' };
/** Undefined until the store's setting is known. */
let verification: string | undefined;

const typed = (field: string) => String($(field).val()).trim();
/**
 * Undefined when the setting calls for no code, but "" when the code is still to be entered.
 * `canConfirm` relies on that difference.
 */
const identifyCode = (): string | undefined => {
  const field = codeFields[verification ?? ''];
  return field && typed(field);
};
const canConfirm = () => verification !== undefined && identifyCode() !== '';

function askForAmount(message = '请先输入使用金额'): false {
  void VekApiUI.showToast(message);
  $('#sums').val('').trigger('focus');
  return false;
}

/** How much of the bill a member pays from her wallet. */
export const page = definePage({
  ready() {
    PopUp.open(giveUp);
    $('.card-no').text(text(member, 'CARD_ID'));
    $('.balance').text(money(balance));
    const [field] = $<HTMLInputElement>('#sums')
      .val(proposal())
      .attr({ default: proposal(), max, placeholder: `最多${max}` });
    bindNumber(field, { min: 0, max, default: proposal(), decimal: payinfo._5013_, decimal_type: payinfo._5012_ });
    createCodeBox($('.by-sms'), { send: page.sendSmsCode, pause: 59, label: (left) => (left ? `${left + 1}s` : '获取') });
    $('form')
      .on('input', page.showConfirm)
      .on('submit', (event) => {
        event.preventDefault();
        void page.doUsePurse();
      });
    return page.readVerification();
  },

  close: giveUp,

  async readVerification() {
    VekApiUI.loader.show();
    verification = await getSystemParameter('5157', depot_id, null, () => {});
    $('.failed').toggleClass('dn', verification !== undefined);
    $('.by-sms').toggleClass('dn', verification !== '1');
    $('.by-card').toggleClass('dn', verification !== '2');
    page.showConfirm();
  },

  showConfirm: () => void $('[type="submit"]').prop('disabled', !canConfirm()),

  async sendSmsCode(): Promise<boolean> {
    if (!typed('#sums')) return askForAmount();
    const mobile_number = text(member, 'VIP_MOBILE');
    if (!mobile_number) {
      void VekApiUI.showToast('当前会员尚未绑定手机号码');
      return false;
    }
    $('#code').val('');
    page.showConfirm();
    const sent = await save({
      service: 'miraBillsVipService.vip.archives.GetVIPMobileCheckSMSCodeService',
      params: { v1: { mobile_number } },
      done: '短信验证码已经发送',
      failed: '发送短信验证码失败',
      repeatable: true,
    });
    return Boolean(sent);
  },

  async scanCardCode() {
    const scan = await device.scanner.scan();
    if (scan.ok) $('#cardCode').val(scan.code.trim());
    else if (!scan.cancelled) void VekApiUI.showToast(scan.error);
    // A value set by code fires no `input` event, so the button has to be updated here.
    page.showConfirm();
  },

  async doUsePurse() {
    if (!canConfirm()) return;
    const amount = typed('#sums').replace(/\.$/, '');
    if (!Vek.isNumber(amount)) return askForAmount();
    // Rounded before the range check, so that the amount checked is the amount sent. Zero is
    // accepted.
    const sums = rounded(Number(amount));
    if (sums < 0 || sums > max) return askForAmount(`使用金额必须在0到${max}之间`);
    const v1 = { bill_id, pay_type: 'VIPPURSE', sums, terminal_type: 1, department_id: depot_id, identifyCode: identifyCode() };
    await book({
      service: `miraBillsCheckoutService.${mode.services.savePayType}`,
      params: { v1 },
      failed: '更新收款方式失败',
      close: ({ data }) => data || [],
    });
  },
});
