/*
 * Searches for stores that can ship a line, saves the chosen one on the bill and answers it to the
 * opener. The filters are a page method of their own, so that a variant of the page can extend
 * them.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { save, text } from 'kit';
import { depot_id, ofBill } from '../../_sale';
import { answerStore, listStores, searchKeyOf } from '../../checkout/_storeList';

const { billsub_id, clothing_id, organ_send_nums: nums } = device.page.params;
let search: () => void;

/** Asks for the store that ships a line, and saves it on the bill. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The arrow looks filters up at each search, so a replacement made through changePage takes
    // effect.
    search = listStores('QueryPageAssignDepotService', () => page.filters());
  },

  filters: (): object => ({ depot_id, clothing_id, nums, department_name: searchKeyOf('#name') }),
  doSearch: () => search(),

  async onChooseDepot(store: ServerRecord) {
    const v1 = { ...ofBill(), billsub_id, organ_send_depot: text(store, 'department_id') };
    const service = 'miraBillsCheckoutService.CheckOutUpdateOrganSendDepot';
    // The store is answered only after the save has succeeded; otherwise the page stays for
    // another choice.
    if (await save({ service, params: { v1 }, repeatable: true })) answerStore(store);
  },
});
