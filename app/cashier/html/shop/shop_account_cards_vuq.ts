import { Brel, changePage } from 'core';
import { header } from '../../_sale';
import type { details } from '../../checkout/_details';

changePage<typeof details>({
  /** The selling store was chosen in the cart. */
  checkSaleDepot: async () => void (await Brel.setRightTopBillSaleDepotInfo(header)),
});
