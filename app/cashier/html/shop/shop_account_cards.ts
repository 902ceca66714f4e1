import { $, definePage, getSystemParameter, type ServerRecord, Vek, VekApiUI } from 'core';
import { money } from 'kit';
import { saveDistributor } from '../../_distributor';
import { isPresale, mode } from '../../_mode';
import { bill_id, billTitle, change, depot_id, header, hideDeadEnds, isReturn, ofBill, read, readHeader } from '../../_sale';
import '../../checkout/_chain';
import { showSections } from '../../checkout/_later';
import { member } from '../../checkout/_member';

const { params, window: own } = device.page;

/** Between the cart and the payment: who buys, and what the store wants to know of the sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onCreateOrder', () => device.windows.close(own));
    hideDeadEnds();
    page.showSum(Vek.getFloatValue(params.ssums));
    void page.readSwitches();
    void page.refresh();
  },

  showSum(sum: number) {
    $('.foot-text .text-3').text(sum < 0 ? '应退' : '应收');
    $('.foot-text .figure').text(money(Math.abs(sum)));
    $('[tap="onNext"]').text(sum < 0 ? '去退款' : '去收款');
  },

  /** What the store offers at its checkout. */
  async readSwitches() {
    const [hasFlags, canHandOver] = await Promise.all([
      getSystemParameter('5074', depot_id),
      getSystemParameter('5143', depot_id),
    ]);
    $('.flags').toggleClass('dn', hasFlags !== '1');
    if (canHandOver === '0') $('[tap="toPos"]').addClass('dn');
  },

  async refresh() {
    VekApiUI.loader.show();
    const failure = await readHeader();
    $('.bill').toggleClass('dn', Boolean(failure));
    $('.nodata').toggleClass('dn', !failure).children('span').text(failure);
    $('[tap="onNext"]').prop('disabled', Boolean(failure));
    if (!failure) page.showBill();
  },

  showBill() {
    $('.bill-head').toggleClass('dn', isPresale).text(billTitle());
    // Goods come back from who bought them.
    $('#vipCardNo').prop('readOnly', isReturn());
    if (isReturn() && !isPresale) $('[tap="toVipList"]').addClass('dn');
    $('#bill_vipnorate .vek-switch').toggleClass('checked', read('BILL_VIPNORATE') !== '1');
    $('#bill_vipnocentum .vek-switch').toggleClass('checked', read('BILL_VIPNOCENTUM') !== '1');
    void member.showBound();
    void showSections();
    if (!isPresale) page.checkSaleDepot(header);
  },

  /** For the edition that names the store which sells the bill. */
  checkSaleDepot(_header: ServerRecord) {},

  /** Member's discount and points for this bill. The server's flags say what is left out. */
  async toggleFlag(_record: unknown, row: HTMLElement) {
    const control = $(row).find('.vek-switch');
    const value = control.hasClass('checked') ? '1' : '0';
    VekApiUI.loader.show();
    const { success } = await (row.id === 'bill_vipnorate' ? page.updateVipNoRate(value) : page.updateVipNoCentum(value));
    if (success) control.toggleClass('checked', value === '0');
  },

  updateVipNoRate: (bill_vipnorate: string) => change('CheckOutUpdateNoRate', { ...ofBill(), bill_vipnorate }),
  updateVipNoCentum: (bill_vipnocentum: string) => change('CheckOutUpdateNoScore', { ...ofBill(), bill_vipnocentum }),

  /** Parks the bill for the store's counter. */
  async toPos() {
    const isParked = await VekApiUI.ask({
      url: `${mode.folder}/keep_order`,
      name: 'keep_order',
      eventName: 'onKeepOrder',
      params: { bill_id, department_id: depot_id },
    });
    if (isParked === undefined) return;
    device.windows.closeFrame('keep_order');
    await saveDistributor('返回');
    device.windows.close();
  },
});
