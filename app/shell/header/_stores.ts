import type { JsonRecord } from '../../../device/contract';
import { $, Brel, definePage, Vek, VekApiUI } from 'core';
import { field, right } from './_buttons';

/** Shows a store in place of the title, and lets the user choose another one. */
function showChooser(chooser: '.ch-depot-con' | '.ch-sale-depot-con', name?: string): void {
  $(chooser)
    .toggleClass('dn', name === undefined)
    .find('.depot-name')
    .text(name ?? '');
  $('.title-con').toggleClass('dn', $('.ch-depot-con, .ch-sale-depot-con').is(':not(.dn)'));
}

let saleDepot: JsonRecord | undefined;
/** The store to which the bill belongs, with the bill's id. */
let billDepot: JsonRecord | undefined;

/** The stores that the header names for the cashier. */
const stores = definePage({
  setHeadChooseDepot(depot: JsonRecord) {
    if (Vek.getFloatValue(field(depot, 'department_id')) > 0) showChooser('.ch-depot-con', field(depot, 'department_name') ?? '');
  },

  async doHeadChooseDepot() {
    const depot = await Brel.chooseAllDepot();
    if (!depot) return;
    showChooser('.ch-depot-con', field(depot, 'department_name') ?? '');
    // The event is addressed to this window's page, because other windows have their own store.
    VekApiUI.sendEvent('onHeadChooseAllDepot', depot, device.page.window, 'content');
  },

  /** Shows the store that is the seller of a bill. If there is none, the bill's own store is shown at the right. */
  setHeadChooseSaleDepot(sale: JsonRecord | false | undefined, depot: JsonRecord) {
    saleDepot = sale || undefined;
    billDepot = depot;
    showChooser('.ch-depot-con');
    showChooser('.ch-sale-depot-con', (sale && field(sale, 'department_name')) || undefined);
    const name = !sale && field(depot, 'department_name');
    if (sale || name) right().empty();
    if (name)
      $('<div class="rig-text text-3" tap="onRightBtn">').append($('<span class="text-ov2">').text(name)).appendTo(right());
  },

  async doHeadchooseSaleDepot() {
    const id = field(billDepot, 'department_id');
    VekApiUI.loader.show();
    const found = await Brel.getSaleDepots(id);
    if (!Array.isArray(found) || !found.length) return void VekApiUI.showToast('查询销售店铺列表失败');
    const hasOwn = found.some((depot) => String(field(depot, 'department_id')) === String(id));
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择销售店铺',
      modalOpacity: 0.5,
      textData: hasOwn ? found : [billDepot, ...found],
      valueName: 'department_id',
      valueTextName: 'department_name',
      textDefault: field(saleDepot, 'department_id'),
    });
    const chosen = field(choice?.value, 'department_id');
    if (!chosen) return;
    VekApiUI.loader.show();
    if (!(await Brel.updateBillSaleDepot(field(billDepot, 'bill_id'), chosen, id))) return;
    stores.setHeadChooseSaleDepot(choice!.value, billDepot!);
    VekApiUI.sendEvent('onSaleDepotChange', billDepot);
  },
});
