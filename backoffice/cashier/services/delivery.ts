/*
 * Registers the checkout services that settle how a bill's goods reach the customer: the stock
 * check, the delivery address, the lists of stores to pick from and the choice of the store that
 * sends a line. Questions of stock go to `lacking`, `returning` and `senders`, so that the check
 * and the assignment of a sender count the same way. What the cashier picks is kept on the bill as
 * `delivery` and on the line as `shippingStoreId`. The stock check reads both back, so its answer
 * changes once they are saved.
 */
import { stockOf } from '../../goods/shelves';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask, type Takes } from '../../server/service';
import { storeRow } from '../../stores/rows';
import type { Store } from '../../stores/tables/places';
import { cashierLine, lineOf } from '../bills/lines';
import { billToChange, openBill, ownBill } from '../bills/open';
import { findShortage, lacking, returning, senders } from '../bills/shipping';
import type { Address } from '../tables/addresses';
import type { Bill, BillLine } from '../tables/selling';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';
const channels = 'miraBillsOmniChannelService';

/**
 * Each missing part becomes an empty string, so the answer has all six fields even when no address
 * is known.
 */
const consigneeRow = (address: Partial<Address> = {}) => ({
  bill_cnee: address.contact ?? '',
  bill_cnee_tel: address.tel ?? '',
  bill_cnee_province: address.province ?? '',
  bill_cnee_city: address.city ?? '',
  bill_cnee_area: address.district ?? '',
  bill_cnee_addr: address.street ?? '',
});

/**
 * Splits a line between the bill's store and the store that sends the rest. For a quantity of 5
 * with 2 missing, `depot_send_nums` is 3 and `organ_send_nums` is 2.
 */
function shippingRow(ask: Ask, bill: Bill, line: BillLine) {
  // With goods missing, the sender is the store assigned to the line. If none is found, its id and
  // name go out empty.
  const missing = lacking(ask.db, bill, line);
  // The store hands over itself what it has in stock.
  const sender = byId(ask.db.stores, missing ? (line.shippingStoreId ?? '') : bill.storeId);
  // The fields of `cashierLine` come first, so those below win if a name occurs twice. The lower
  // bound of 0 matters for returned lines, whose quantity is negative: -2 with nothing missing
  // gives 0 pieces to hand over, not -2.
  return {
    ...cashierLine(ask, bill, line),
    depot_send_nums: Math.max(0, line.quantity - missing),
    organ_send_nums: missing,
    return_nums: returning(ask.db, bill, line),
    organ_send_depot: sender?.id ?? '',
    organ_send_depotname: sender?.name ?? '',
  };
}

/** `ISOAGAN_SEND` 1: the store lacks goods that other stores can send; 2: goods come back that other stores had sent. */
for (const [name, takes] of Object.entries<Takes>({
  [`${checkout}.CheckOutStock`]: { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id bill_vip_id }') },
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_Check_CheckOutStock': { form: 'invoke', ...keysOf('department_id bill_id') },
})) {
  service(name, takes, (ask) => {
    const { db } = ask;
    const bill = openBill(ask);
    // This comes before the answer is built, so `ISOAGAN_SEND` is only sent for a bill in which
    // `findShortage` finds nothing.
    const shortage = findShortage(db, bill);
    if (shortage) throw new Refusal(`库存不足：${shortage}`);
    const { delivery } = bill;
    const member = byId(db.members, ask.text('bill_vip_id'));
    // Lacking goods win over returning ones: a bill with a line of each kind answers 1, and 2
    // appears only when no line lacks anything. A saved delivery replaces the member's name and
    // mobile as a whole. Since `??` passes over only null and undefined, a contact saved as an
    // empty string stays empty.
    return {
      ISOAGAN_SEND: bill.lines.some((line) => lacking(db, bill, line))
        ? 1
        : bill.lines.some((line) => returning(db, bill, line))
          ? 2
          : 0,
      ...consigneeRow(delivery ?? { contact: member?.name, tel: member?.mobile }),
      delivery_mode: delivery?.mode ?? '0',
      freight_pay_mode: delivery?.freightPayer ?? '-1',
      delivery_contact: delivery?.pickupContact ?? member?.name ?? '',
      delivery_tel: delivery?.pickupTel ?? member?.mobile ?? '',
      delivery_depot_id: delivery?.pickupStoreId ?? '',
      delivery_depot_name: byId(db.stores, delivery?.pickupStoreId ?? '')?.name ?? '',
      SUBLIST: bill.lines.map((line) => shippingRow(ask, bill, line)),
    };
  });
}

service(
  `${channels}.omnichannel.presale.QueryDepotMsgService`,
  { form: 'invokeV3Java', keys: 'v1{ depot_id }', whose: { depot_id: 'anybody: customers fetch their goods where they like' } },
  ({ store }) => {
    if (!store) throw new Refusal('店铺不存在');
    // `consigneeRow` reads `tel` and `street`, which a store keeps as `mobile` and `address`. The
    // other parts of the address are taken from the store under their own names.
    return consigneeRow({ ...store, tel: store.mobile, street: store.address });
  },
);

const addressKeys = 'department_contact department_tel department_province department_town department_district department_add';
const pickupKeys = 'delivery_contact delivery_tel delivery_depot_id';

service(
  `${channels}.omnichannel.presale.UpdateChannelDepotGetService`,
  {
    form: 'invokeV3Java',
    ...keysOf(`v1{ bill_id depot_id ${addressKeys} ${pickupKeys} remark delivery_mode freight_pay_mode? }`),
  },
  (ask) => {
    // The delivery is replaced as a whole, not merged, so a field that comes empty also clears its
    // former value. `||` gives an empty mode or freight payer the same defaults, '0' and '-1',
    // that the stock check answers for a bill without a delivery.
    const { text } = ask;
    // The checkout sends the delivery each time, even when the customer has paid already. So this must not be refused.
    ownBill(ask).delivery = {
      contact: text('department_contact'),
      tel: text('department_tel'),
      province: text('department_province'),
      city: text('department_town'),
      district: text('department_district'),
      street: text('department_add'),
      mode: text('delivery_mode') || '0',
      freightPayer: text('freight_pay_mode') || '-1',
      pickupContact: text('delivery_contact'),
      pickupTel: text('delivery_tel'),
      pickupStoreId: text('delivery_depot_id'),
      remark: text('remark'),
    };
  },
);

const paged = (filters: string) => `pageIndex pageSize v1{ pageNumber pageSize showPageNo filterFields{ ${filters} } }`;
/**
 * Ignores case. An empty part is contained in every text, so a filter left blank excludes nothing.
 */
const holds = (text: string, part: string) => text.toUpperCase().includes(part.toUpperCase());

/**
 * Filters by name before paging, so `total` counts all matching stores and not just those on the
 * page. `more` runs only for the stores on the page, and its fields win over those of `storeRow`.
 */
function storePage(ask: Ask, stores: Store[], more: (store: Store) => object = () => ({})) {
  const { data, total } = ask.page(stores.filter(({ name }) => holds(name, ask.text('department_name'))));
  return { v1: data.map((store) => ({ ...storeRow(ask.db, store), ...more(store) })), total };
}

service(
  `${channels}.Presale.QueryPageDeliveryDepotService`,
  {
    form: 'invokeV3Java',
    ...keysOf(`${paged('department_id department_name department_user_id')} v2?{ searchKey }`),
  },
  (ask) => {
    const others = ask.db.stores.filter(({ id, kind }) => kind === 'store' && id !== ask.store?.id);
    // `v2` is optional. Without it the key is empty and matches every store.
    const key = ask.json('v2')?.searchKey ?? '';
    // The line break lets the key match in the code or in the name, but not across the two: code
    // "A1" with name "2B" is not found by "12".
    return storePage(
      ask,
      others.filter(({ code, name }) => holds(code, ask.text('department_user_id')) && holds(`${code}\n${name}`, key)),
    );
  },
);

service(
  `${channels}.Presale.QueryPageAssignDepotService`,
  { form: 'invokeV3Java', ...keysOf(paged('depot_id clothing_id nums department_name allow_self?')) },
  (ask) => {
    const skuId = ask.text('clothing_id');
    // The asking store is left out of the possible senders unless `allow_self` is '1'.
    const stores = senders(ask.db, skuId, ask.number('nums')).filter(
      ({ id }) => id !== ask.store?.id || ask.text('allow_self') === '1',
    );
    return storePage(ask, stores, ({ id }) => ({ ava_nums: stockOf(ask.db, id, skuId).free }));
  },
);

service(
  `${checkout}.CheckOutUpdateOrganSendDepot`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id billsub_id organ_send_depot }') },
  (ask) => {
    const bill = billToChange(ask);
    const line = lineOf(bill, ask.text('billsub_id'));
    // The senders are worked out anew, so a store picked from an older list is refused if it can
    // no longer send the goods. Only the lacking pieces count: for a line of 5 with 2 lacking,
    // `senders` is asked for 2.
    const sender = senders(ask.db, line.skuId, lacking(ask.db, bill, line)).find(({ id }) => id === ask.text('organ_send_depot'));
    if (!sender) throw new Refusal('该店铺的库存不足');
    line.shippingStoreId = sender.id;
  },
);
