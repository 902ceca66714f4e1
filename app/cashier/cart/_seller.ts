import { Brel, definePage, type ServerRecord, VekApi } from 'core';
import { isPresale } from '../_mode';
import { header } from '../_sale';

/** Resolves once the cart has looked up the bill's selling store. False if nobody knows whether the bill needs one. */
export let sellerFound = Promise.resolve(true);

/** The store that sells the bill, which may be another than the cart's. */
export const seller = definePage({
  /** Looks up the bill's selling store. A distributor's page header names the store that he works for instead. */
  showSeller() {
    if (isPresale || VekApi.appConfig().channel === 'kqf' || VekApi.data('fc_user') === true) return;
    const own = header;
    sellerFound = sellerFound.then(() => {
      if (own !== header) return true;
      Object.assign(VekApi, { _d_saleDepot: undefined, _d_mustchooseSaleDepot: false });
      return seller.checkSaleDepot(own);
    });
  },

  async checkSaleDepot(bill: ServerRecord): Promise<boolean> {
    await Brel.setRightTopBillSaleDepotInfo(bill);
    return true;
  },

  /** For the edition in which a bill may need a selling store. Elsewhere the store's name only stands in the page's header. */
  hasSeller: async (): Promise<boolean> => true,
});
