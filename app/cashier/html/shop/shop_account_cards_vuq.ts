import { Brel, changePage } from 'core';
import type { page } from './shop_account_cards';

changePage<typeof page>((base) => ({
  /** Names the store that sells the bill. */
  showBill(header) {
    base.showBill(header);
    void Brel.setRightTopBillSaleDepotInfo(header);
  },
}));
