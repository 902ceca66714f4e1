import { Brel, definePage, type ServerRecord, VekApi } from 'core';
import { isPresale } from '../_mode';
import { header } from '../_sale';
import { callWindow } from './_lines';

/** What was found out about the bill that the cart shows. */
let found: Promise<unknown> = Promise.resolve();

/** The store that sells the bill, which may be another than the cart's. */
export const seller = definePage({
  /** Each bill has its own. A distributor's header names the store that he works for instead. */
  showSeller() {
    if (isPresale || VekApi.appConfig().channel === 'kqf' || VekApi.data('fc_user') === true) return;
    const own = header;
    found = found.then(() => {
      if (own !== header) return;
      Object.assign(VekApi, { _d_saleDepot: undefined, _d_mustchooseSaleDepot: false });
      return seller.checkSaleDepot(own);
    });
  },

  async checkSaleDepot(bill: ServerRecord): Promise<void> {
    await Brel.setRightTopBillSaleDepotInfo(bill);
  },

  /** False when the bill has to name one and doesn't: the header then asks for it. */
  async hasSeller(): Promise<boolean> {
    await found;
    if (!VekApi._d_mustchooseSaleDepot || VekApi._d_saleDepot) return true;
    callWindow('doHeadchooseSaleDepot');
    return false;
  },
});
