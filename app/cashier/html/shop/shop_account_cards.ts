import { $, definePage, getSystemParameter, Vek, VekApi, VekApiUI } from 'core';
import { onDoubt, oneAtATime } from 'kit';
import { saveDistributor } from '../../_distributor';
import { isPresale } from '../../_mode';
import { askToPark } from '../../_parkingPopUp';
import { billTitle, depot_id, hideDeadEnds, isReturn, ofBill, read, readHeader } from '../../_sale';
import { save } from '../../_saving';
import { chain } from '../../checkout/_chain';
import { coupons } from '../../checkout/_coupons';
import { details } from '../../checkout/_details';
import { member } from '../../checkout/_member';
import { cardCheck } from '../../checkout/_settings';
import { sum } from '../../checkout/_sum';
import { valueCards } from '../../checkout/_valueCards';
import { couponTerm } from '../../checkout/_worth';

const { params, window: own } = device.page;

/** Between the cart and the payment: who buys, and what the store wants to know of the sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The clerk can't go on before the bill is read.
    $('.foot-bar .btn').prop('disabled', true);
    VekApiUI.addEventCallback('onCreateOrder', () => device.windows.close(own));
    VekApiUI.bindInput('#remark');
    $('#couponNo').attr('placeholder', `${couponTerm()}号`);
    hideDeadEnds();
    sum.showSum(Vek.getFloatValue(params.ssums));
    void cardCheck();
    void page.readSwitches();
    onDoubt(page.refresh);
    VekApi.on('billChanged', page.refresh);
    void page.refresh();
  },

  /** What the store offers at its checkout. */
  async readSwitches() {
    const [hasFlags, canHandOver, takesCards] = await Promise.all(
      ['5074', '5143', '5145'].map((code) => getSystemParameter(code, depot_id)),
    );
    $('.value-cards').toggleClass('dn', takesCards === '0');
    $('.flags').toggleClass('dn', hasFlags !== '1');
    if (canHandOver === '0') $('[tap="toPos"]').addClass('dn');
  },

  async refresh() {
    VekApiUI.loader.show();
    const failure = await readHeader();
    $('.bill').toggleClass('dn', Boolean(failure));
    $('.nodata').toggleClass('dn', !failure).children('span').text(failure);
    $('.foot-bar .btn').prop('disabled', Boolean(failure));
    if (failure) return;
    page.showBill();
    void sum.followBill();
  },

  showBill() {
    $('.bill-head').toggleClass('dn', isPresale).text(billTitle());
    // A return belongs to the customer who bought the goods, so the clerk can't enter another one.
    $('#vipCardNo, #couponNo, #czkNo').prop('readOnly', isReturn());
    if (isReturn() && !isPresale) $('[tap="toVipList"]').addClass('dn');
    $('#bill_vipnorate .vek-switch').toggleClass('checked', read('BILL_VIPNORATE') !== '1');
    $('#bill_vipnocentum .vek-switch').toggleClass('checked', read('BILL_VIPNOCENTUM') !== '1');
    void member.showBound();
    void coupons.getBillCoupons();
    if (read('ICCARD_ID')) void valueCards.getBillCZKList(read('ICCARD_ID'));
    else valueCards.addCzkHtml([]);
    if (!isPresale) void details.showDetails();
  },

  /**
   * Switches the member's discount or points on or off for this bill. The server's flags mean the opposite: "1" leaves them out.
   */
  async toggleFlag(_record: unknown, row: HTMLElement) {
    const control = $(row).find('.vek-switch');
    const value = control.hasClass('checked') ? '1' : '0';
    VekApiUI.loader.show();
    const { success } = await (row.id === 'bill_vipnorate' ? page.updateVipNoRate(value) : page.updateVipNoCentum(value));
    if (!success) return;
    control.toggleClass('checked', value === '0');
    void sum.followBill();
  },

  updateVipNoRate: (bill_vipnorate: string) => save('CheckOutUpdateNoRate', { ...ofBill(), bill_vipnorate }),
  updateVipNoCentum: (bill_vipnocentum: string) => save('CheckOutUpdateNoScore', { ...ofBill(), bill_vipnocentum }),

  /** Parks the bill for the store's counter. */
  toPos: oneAtATime(async () => {
    if (!(await chain.isAllEntered()) || !(await chain.checkBillDxScore()) || !(await askToPark())) return;
    await saveDistributor('返回');
    device.windows.close();
  }),
});
