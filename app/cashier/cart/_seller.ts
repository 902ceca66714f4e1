import { Brel, definePage, type ServerRecord, VekApi } from 'core';
import { passes } from '../_checks';
import { isPresale } from '../_mode';
import { header } from '../_sale';
import { sellersUnknown } from '../_sellingStores';
import { callWindow } from './_lines';

/** Resolves once the cart has looked up the bill's selling store. False if nobody knows whether the bill needs one. */
let found = Promise.resolve(true);

/** The store that sells the bill, which may be another than the cart's. */
export const seller = definePage({
  /** Looks up the bill's selling store. A distributor's page header names the store that he works for instead. */
  showSeller() {
    if (isPresale || VekApi.appConfig().channel === 'kqf' || VekApi.data('fc_user') === true) return;
    const own = header;
    found = found.then(() => {
      if (own !== header) return true;
      Object.assign(VekApi, { _d_saleDepot: undefined, _d_mustchooseSaleDepot: false });
      return seller.checkSaleDepot(own);
    });
  },

  async checkSaleDepot(bill: ServerRecord): Promise<boolean> {
    await Brel.setRightTopBillSaleDepotInfo(bill);
    return true;
  },

  /** False when the bill needs a selling store and has none. The page's header then asks for it. */
  async hasSeller(): Promise<boolean> {
    if (!(await found)) seller.showSeller();
    if (!(await found)) return passes(sellersUnknown);
    if (!VekApi._d_mustchooseSaleDepot || VekApi._d_saleDepot) return true;
    callWindow('doHeadchooseSaleDepot');
    return false;
  },
});
