import { Brel, basePage, changePage } from 'core';
import type { page } from './shop_account_cards';

const base = basePage<typeof page>();

changePage<typeof base>({
  /** Names the store that sells the bill. */
  showBill(header) {
    base.showBill(header);
    void Brel.setRightTopBillSaleDepotInfo(header);
  },
});
