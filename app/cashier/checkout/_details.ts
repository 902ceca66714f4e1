import { $, Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { attributes, hasChannel, hasReason, hasShift } from '../_attributes';
import { chooseRow } from '../_questions';
import { bill_id, depot_id, header, ofBill, read, readHeader } from '../_sale';
import { inTurn, save } from '../_saving';
import { findSellers, sellersUnknown } from '../_sellingStores';
import { coveredSoon } from './_entry';
import { needsChannel, needsShift } from './_settings';

const typedRemark = () => String($('#remark').val()).trim();
/** The remark as the bill has it. Undefined until the bill was read. */
let savedRemark: string | undefined;

/** The stores that may be named as the seller, the bill's own first. Undefined while the server hasn't said which. */
let sellers: ServerRecord[] | undefined;
let ownName = '本店';
const sellerId = () => (Number(read('S_DEPARTMENT_ID')) ? read('S_DEPARTMENT_ID') : depot_id);

/** What else a sale's bill holds, such as its remark and its selling store. In a presale the cart asks for that. */
export const details = definePage({
  async showDetails() {
    // A remark that was typed and isn't saved yet stays.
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
    const { success } = await coveredSoon(save('CheckOutUpdateMainRemark', { ...ofBill(), bill_remark }));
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

  /** Shows a row for the selling store if other stores may sell for this one. Otherwise the page's header names the store. */
  async checkSaleDepot() {
    const [own, found] = await Promise.all([Brel.getDepotInfo(depot_id), findSellers()]);
    const others = found?.filter((store) => text(store, 'department_id') !== depot_id);
    ownName = text(own, 'DEPARTMENT_NAME') || ownName;
    sellers = others && [{ department_id: depot_id, department_name: ownName }, ...others];
    // Without an answer the row is shown, and a tap on it asks again.
    $('.sale-depot').toggleClass('dn', others?.length === 0);
    if (others?.length === 0) return void (await Brel.setRightTopBillSaleDepotInfo(header));
    void VekApiUI.callFunction(device.page.window, '', 'setRightBtnHtml', '');
    details.showSaleDepot();
  },

  showSaleDepot() {
    $('.sale-depot .form-value').text(sellerId() === depot_id ? ownName : read('S_DEPARTMENT_NAME'));
  },

  async chooseSaleDepot() {
    if (!sellers) await coveredSoon(details.checkSaleDepot());
    if (!sellers) return void VekApiUI.showToast(sellersUnknown);
    const store = await chooseRow('请选择销售店铺', sellers, ['department_id', 'department_name'], sellerId());
    if (!store?.id) return;
    VekApiUI.loader.show();
    await inTurn(async () => {
      const isSaved = await Brel.updateBillSaleDepot(bill_id, store.id, depot_id);
      if (isSaved) Object.assign(header, { S_DEPARTMENT_ID: store.id, S_DEPARTMENT_NAME: store.name });
      // The store may have been saved, and only the answer lost.
      else await readHeader();
    });
    details.showSaleDepot();
  },
});
