import { basePage, Brel, changePage, VekApi } from 'core';
import { bill_id, depot_id } from '../../_sale';
import { findSellers } from '../../_sellingStores';
import { callWindow } from '../../cart/_lines';
import type { seller } from '../../cart/_seller';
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
});
