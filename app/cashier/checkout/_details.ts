import { $, Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { chooseRow, lastingSetting } from '../_asking';
import { attributes, hasChannel, hasReason, hasShift } from '../_attributes';
import { bill_id, depot_id, header, ofBill, read } from '../_sale';
import { inTurn, save } from '../_saving';
import { covered } from './_entry';

const needsShift = lastingSetting('5141', depot_id);
const needsChannel = lastingSetting('5092', depot_id);

const typedRemark = () => String($('#remark').val()).trim();
/** The remark as the bill has it. Undefined until the bill was read. */
let savedRemark: string | undefined;

/** The stores that may be named as the seller, the bill's own first. */
let sellers: ServerRecord[] = [];
const sellerId = () => (Number(read('S_DEPARTMENT_ID')) ? read('S_DEPARTMENT_ID') : depot_id);

/** What else a sale's bill carries. A presale is asked for it in the cart. */
export const details = definePage({
  async showDetails() {
    // What was typed and isn't saved yet stays.
    if (savedRemark === undefined || typedRemark() === savedRemark) $('#remark').val(read('BILL_REMARK'));
    savedRemark = read('BILL_REMARK').trim();
    attributes.showValues();
    $('.attributes').removeClass('dn');
    void attributes.checkRateReturn();
    void details.checkSaleDepot();
    const [shift, channel] = await Promise.all([needsShift(), needsChannel()]);
    attributes.showAttributes(shift === '1', channel === '1');
  },

  /** False after a failure, which is shown. */
  async updateBillRemark(): Promise<boolean> {
    const bill_remark = typedRemark();
    const { success } = await covered(save('CheckOutUpdateMainRemark', { ...ofBill(), bill_remark }));
    if (success) header.BILL_REMARK = savedRemark = bill_remark;
    return success;
  },

  /** Whether the bill has all that the store demands. If not, the clerk is told. */
  async isComplete(): Promise<boolean> {
    if (savedRemark !== undefined && typedRemark() !== savedRemark && !(await details.updateBillRemark())) return false;
    const [shift, channel] = await Promise.all([needsShift(), needsChannel()]);
    if (shift === undefined || channel === undefined) return false;
    attributes.showAttributes(shift === '1', channel === '1');
    return hasShift(shift === '1') && hasChannel(channel === '1') && hasReason();
  },

  /** A row for the selling store where others may sell for this one. Otherwise the header names it. */
  async checkSaleDepot() {
    const [own, found] = await Promise.all([Brel.getDepotInfo(depot_id), Brel.getSaleDepots(depot_id)]);
    const others = (found || []).filter((store) => text(store, 'department_id') !== depot_id);
    $('.sale-depot').toggleClass('dn', !others.length);
    if (!others.length) return void (await Brel.setRightTopBillSaleDepotInfo(header));
    sellers = [{ department_id: depot_id, department_name: text(own, 'DEPARTMENT_NAME') || '本店' }, ...others];
    void VekApiUI.callFunction(device.page.window, '', 'setRightBtnHtml', '');
    details.showSaleDepot();
  },

  showSaleDepot() {
    $('.sale-depot .form-value').text(sellerId() === depot_id ? sellers[0].department_name : read('S_DEPARTMENT_NAME'));
  },

  async chooseSaleDepot() {
    const store = await chooseRow('请选择销售店铺', sellers, ['department_id', 'department_name'], sellerId());
    if (!store?.id) return;
    VekApiUI.loader.show();
    if (!(await inTurn(() => Brel.updateBillSaleDepot(bill_id, store.id, depot_id)))) return;
    Object.assign(header, { S_DEPARTMENT_ID: store.id, S_DEPARTMENT_NAME: store.name });
    details.showSaleDepot();
  },
});
