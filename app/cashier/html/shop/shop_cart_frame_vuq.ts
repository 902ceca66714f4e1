import { basePage, Brel, changePage, VekApi } from 'core';
import { passes } from '../../_checks';
import { bill_id, depot_id } from '../../_sale';
import { findSellers, sellersUnknown } from '../../_sellingStores';
import { callWindow } from '../../cart/_lines';
import { type seller, sellerFound } from '../../cart/_seller';
import { followsSale } from '../../cart/_settings';
import type { stock } from '../../cart/_stock';

const base = basePage<typeof stock & typeof seller>();
const unnamed = { department_id: -1, department_name: '请选择销售店铺' };

changePage<typeof base>({
  /** Another store may sell the bill. Its stock then counts, and the activities of its mall. */
  stockStore: (seller) => (Number(seller) ? seller : base.stockStore(seller)),

  /** Where other stores may sell for this one, the clerk says in the header which one does. */
  async checkSaleDepot(bill) {
    const resolve = () => Brel.setRightTopBillSaleDepotInfo(bill, () => {});
    if (followsSale()) {
      const sold = await resolve();
      if (sold) callWindow('setHeadChooseSaleDepot', false, sold);
      return true;
    }
    const [record, sellers] = await Promise.all([Brel.getDepotInfo(depot_id), findSellers(), resolve()]);
    const hasChoice = !!sellers?.length;
    if (hasChoice) VekApi._d_mustchooseSaleDepot = true;
    const own = { ...record, bill_id, department_id: depot_id };
    callWindow('setHeadChooseSaleDepot', VekApi._d_saleDepot ?? (hasChoice && unnamed), own);
    return !!(sellers ?? VekApi._d_saleDepot);
  },

  /** False when the bill needs a selling store and has none. The page's header then asks for it. */
  async hasSeller() {
    if (!(await sellerFound)) base.showSeller();
    if (!(await sellerFound)) return passes(sellersUnknown);
    if (!VekApi._d_mustchooseSaleDepot || VekApi._d_saleDepot) return true;
    callWindow('doHeadchooseSaleDepot');
    return false;
  },
});
