/*
 * Lets the clerk pick a place from the store's list, either for goods added from now on or for one
 * line already on the bill. The first choice is only kept in `billFloor`; the second must be saved
 * by the server before the line shows it. Both go through `onSelectDepotLc`, which keeps each list
 * it has read under its store's id.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { rowsOf } from 'kit';
import { chooseRow } from '../_questions';
import { depot_id, isReturn, ofBill, read, readByCode } from '../_sale';
import { save } from '../_saving';
import { type Line, lines } from './_lines';
import { floorTerm, hasCounterGroups, settings } from './_settings';

type Floor = { id: string; name: string };

const floorsOfStores = new Map<string, ServerRecord[]>();
/** Where the goods were bought that are added from now on. Only the page remembers this. */
let billFloor: Floor | undefined;

export const floorId = (): string => billFloor?.id ?? '';

/** Where in the mall the goods were bought. */
export const floors = definePage({
  showFloor() {
    const row = $('.shop-floor').toggleClass('dn', settings.needsFloor !== '1');
    row.find('.form-label').text(floorTerm());
    row.find('.form-value').text(billFloor?.name ?? '');
  },

  forgetFloor() {
    billFloor = undefined;
  },

  /** Where the store sells at counter groups, no goods can be added before one is chosen. */
  isFloorChosen(): boolean {
    if (billFloor || settings.needsFloor !== '1' || !hasCounterGroups()) return true;
    void VekApiUI.showToast('请先选择购买柜组');
    // Not awaited, so the caller gets its false while the list is still opening.
    void floors.selectBilLc();
    return false;
  },

  async onSelectDepotLc(chosenId: string): Promise<Floor | undefined> {
    const store = depot_id;
    // An empty list counts as missing, so the next tap asks the server again.
    if (!floorsOfStores.get(store)?.length) {
      const found = await readByCode('BD2I', { depot_id, start: 0, end: 9999 }, '获取店铺区位列表失败');
      // After a switch of stores during the request, the clerk would otherwise choose among the
      // former store's floors.
      if (!found || store !== depot_id) return undefined;
      floorsOfStores.set(store, rowsOf(found));
    }
    const title = hasCounterGroups() ? '请选择柜组' : '请选择购买楼层';
    return chooseRow(title, floorsOfStores.get(store)!, ['LOCATION_ID', 'LOCATION_NAME'], chosenId);
  },

  async selectBilLc() {
    // No choice, or a failed read, gives undefined and leaves the former floor in place.
    billFloor = (await floors.onSelectDepotLc(floorId())) ?? billFloor;
    floors.showFloor();
  },

  async selectSubBilLc(line: Line) {
    const floor = !isReturn() && (await floors.onSelectDepotLc(line.floorId));
    if (!floor) return;
    VekApiUI.loader.show();
    const fields = { ...ofBill(), bill_type: read('BILL_TYPE'), billsub_id: line.id, location_id: floor.id };
    if (!(await save('CheckOutUpdateLocation', fields, '更新SKU信息失败')).success) return;
    lines.redraw(Object.assign(line, { floorId: floor.id, floorName: floor.name }));
  },
});
