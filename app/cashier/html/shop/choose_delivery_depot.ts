import { $, definePage, VekApiUI } from 'core';
import { isPresale } from '../../_mode';
import { depot_id } from '../../_sale';
import { answerStore, listStores, searchKeyOf } from '../../checkout/_storeList';

let search: () => void;

/** Asks for the store where the customer picks her goods up. */
definePage({
  ready() {
    VekApiUI.initLayout();
    // The other boxes stay once they are shown: without them the rows below would move away from the finger.
    $('.general')
      .toggleClass('dn', isPresale)
      .on('focusin', (event) => void $(event.currentTarget).addClass('used'));
    search = listStores('QueryPageDeliveryDepotService', () => ({
      department_id: depot_id,
      department_name: searchKeyOf('#name'),
      department_user_id: searchKeyOf('#code'),
      ...(!isPresale && { v2: { searchKey: searchKeyOf('#searchKey') } }),
    }));
  },

  doSearch: () => search(),
  onChooseDepot: answerStore,
});
