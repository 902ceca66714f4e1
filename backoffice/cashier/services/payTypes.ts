/*
 * Answers which pay types a store offers and which stores can be named as the seller, and records
 * the seller chosen for a bill. `payTypeRow` is exported because the settlement services send the
 * same fields with an amount added.
 */
import { byId } from '../../server/lookup';
import type { PayType } from '../../settings/tables/settings';
import { storeRow } from '../../stores/rows';
import { Refusal, service } from '../../server/service';
import { ownBill } from '../bills/open';
import { keysOf } from '../whose';

/**
 * Each use yields two fields: MOBILE gives `MOBILE_SHOW` and `DEFAULT_MOBILE`. The words must
 * match those in `shownFor` and `defaultFor`, or the flags stay '0'.
 */
const uses = ['MAKEUP', 'MOBILE', 'PC', 'PRESALE', 'VIP_PURSE'];

export const payTypeRow = (type: PayType) => ({
  PAY_TYPE: type.code,
  PAY_TYPE_NAME: type.name,
  SHOW_ORDER: type.order,
  ...Object.fromEntries(
    uses.flatMap((use) => [
      [`${use}_SHOW`, type.shownFor.includes(use) ? '1' : '0'],
      [`DEFAULT_${use}`, type.defaultFor.includes(use) ? '1' : '0'],
    ]),
  ),
});

service(
  'miraBillsCheckoutService.QueryDepotPayType',
  { form: 'invokeV3Java', ...keysOf('v1{ pageIndex pageSize depot_code }') },
  ({ db, text }) => {
    const store = db.stores.find(({ code }) => code === text('depot_code'));
    return db.payTypes.filter(({ storeId }) => storeId === store?.id).map(payTypeRow);
  },
);

service(
  'mira-service-bills/api/bills/checkout/paytype/depotgroup/query/depotsell/',
  { form: 'microservice POST', keys: 'depotId', whose: { depotId: 'sellingStore', path: 'sellingStore' } },
  ({ db, store }) => (store?.sellingStoreIds ?? []).map((id) => storeRow(db, byId(db.stores, id)!)),
);

service(
  'miraBillsCheckoutService.CheckOutUpdateSDepartmentId',
  {
    form: 'invokeV3Java',
    ...keysOf('v1{ bill_id s_department_id depot_id }'),
  },
  (ask) => {
    const { db, text } = ask;
    const bill = ownBill(ask);
    const sellerId = text('s_department_id');
    const isOwn = sellerId === bill.storeId;
    // The bill's own store may always be chosen, even though it need not be in its list of selling
    // stores.
    if (!isOwn && !byId(db.stores, bill.storeId)!.sellingStoreIds.includes(sellerId)) throw new Refusal('不能选择该销售店铺');
    // The own store is saved as an empty `sellingStoreId`, so this flag is what tells a deliberate
    // choice of it from no choice at all.
    bill.isSellerChosen = true;
    bill.sellingStoreId = isOwn ? '' : sellerId;
  },
);
