import { Brel, changePage } from 'core';
import type { page } from './shop_account_cards';

changePage<typeof page>({
  checkSaleDepot: (header) => void Brel.setRightTopBillSaleDepotInfo(header),
});
