/*
 * Keeps the shipping choices on the bill lines themselves: `sentBy` with `shippingStoreId` for the
 * sender, and `addressId` for a record in `db.receivingAddresses`. The listing BC18 reads these
 * fields back and works out a default sender where none was chosen. BC1E and BC1G write them, and
 * find their bill through `changed`, which falls back on the line's id when the call gives no bill
 * id.
 */
import { stockOf } from '../../goods/shelves';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { storeRow } from '../../stores/rows';
import { cashierLine, lineOf } from '../bills/lines';
import { billToChange, openBill } from '../bills/open';
import { lacking, senders } from '../bills/shipping';
import type { ReceivingAddress } from '../tables/addresses';
import { keysOf } from '../whose';

// For each line of a bill the clerk can choose the store that ships the goods, and the address that they go to.

const sentNames: Record<string, string> = { '-1': '', 0: '本店发货', 1: '本地店铺', 2: '全渠道' };

const addressRow = (address: ReceivingAddress) => ({
  address_id: address.id,
  c_name: address.contact,
  c_tel: address.tel,
  c_province: address.province,
  c_city: address.city,
  c_region: address.district,
  c_address: address.street,
});

/** The open bill with the line that a call names. */
const billOfLine = ({ db, text }: Ask) =>
  db.bills.find(({ state, lines }) => state === 'open' && lines.some(({ id }) => id === text('sub_id')));

/** The bill that a call changes. Some calls name only one of its lines. */
const changed = (ask: Ask) => billToChange({ ...ask, text: () => ask.text('bill_id') || (billOfLine(ask)?.id ?? '') });

service('BC18', { form: 'invokeOld', ...keysOf('bill_id depot_id vip_id start end') }, (ask) => {
  const { db } = ask;
  const bill = openBill(ask);
  return ask.page(
    bill.lines.map((line) => {
      // Without a choice, a line that the bill's store can't supply shows "-1", which has an empty
      // name, and any other line "0".
      const sent_type = line.sentBy ?? (lacking(db, bill, line) ? '-1' : '0');
      const address = byId(db.receivingAddresses, line.addressId ?? '');
      // Just "0" stands for the bill's own store. The other codes use the store noted on the line,
      // and the name stays empty when there is none.
      const sender = byId(db.stores, sent_type === '0' ? bill.storeId : (line.shippingStoreId ?? ''));
      return {
        ...cashierLine(ask, bill, line),
        ...(address && addressRow(address)),
        sub_id: line.id,
        sent_type,
        sent_name: sentNames[sent_type],
        department_name: sender?.name ?? '',
      };
    }),
  );
});

service('BC1A', { form: 'invokeOld', ...keysOf('depot_id clothing_id start end') }, ({ db, store, text, page }) =>
  page(
    senders(db, text('clothing_id'), 1)
      .filter(({ id, companyId }) => id !== store?.id && companyId === store?.companyId)
      .map((sender) => ({ ...storeRow(db, sender), stock_quota_num: stockOf(db, sender.id, text('clothing_id')).free })),
  ),
);

service(
  'BC1E',
  { form: 'invokeOld', keys: 'sent_type depot_id sub_id', whose: { depot_id: 'anybody: another store may send the goods' } },
  (ask) => {
    const bill = changed(ask);
    const line = lineOf(bill, ask.text('sub_id'));
    const sentBy = ask.text('sent_type');
    // This check comes before the line is touched, so a refusal keeps the earlier choice.
    if (sentBy === '0' && lacking(ask.db, bill, line)) throw new Refusal('本店库存不足');
    // The store is kept for "1" alone. A line that was to come from another store and is switched
    // to "0" loses that store again.
    Object.assign(line, { sentBy, shippingStoreId: sentBy === '1' ? ask.text('depot_id') : undefined });
  },
);

// An address with a member is found by that member alone, even if it was entered for this bill.
// The bill's id counts only for addresses without a member.
service('BC1C', { form: 'invokeOld', ...keysOf('bill_id vip_id?') }, ({ db, text }) =>
  db.receivingAddresses
    .filter(({ memberId, billId }) => (memberId ? memberId === text('vip_id') : billId === text('bill_id')))
    .map(addressRow),
);

const addressKeys = 'c_name c_tel c_province c_city c_region c_address';

service(
  'BC1G',
  {
    form: 'invokeOld',
    ...keysOf(`address_id ${addressKeys} bill_id`, `address_id ${addressKeys} sub_id`),
  },
  (ask) => {
    const bill = changed(ask);
    // Checked before the loop, so that no line is given the id of an address that doesn't exist.
    if (!byId(ask.db.receivingAddresses, ask.text('address_id'))) throw new Refusal('收货地址已不存在');
    // With a line id only that line gets the address, without one the whole bill does.
    for (const line of ask.text('sub_id') ? [lineOf(bill, ask.text('sub_id'))] : bill.lines)
      line.addressId = ask.text('address_id');
  },
);

service('BC1F', { form: 'invokeOld', ...keysOf(`${addressKeys} address_id? sub_id? vip_id?`) }, (ask) => {
  const { db, text } = ask;
  const address = {
    contact: text('c_name'),
    tel: text('c_tel'),
    province: text('c_province'),
    city: text('c_city'),
    district: text('c_region'),
    street: text('c_address'),
  };
  // A known address is changed in place and keeps its id, member and bill, so lines that refer to
  // it show the new data at their next listing. Otherwise a new record is made. It isn't put on
  // any line here; that takes a call of BC1G.
  const former = byId(db.receivingAddresses, text('address_id'));
  if (former) Object.assign(former, address);
  else db.receivingAddresses.push({ id: db.newId(), memberId: text('vip_id'), billId: billOfLine(ask)?.id ?? '', ...address });
});

service('BC1H', { form: 'invokeOld', ...keysOf('bill_id') }, (ask) => void openBill(ask));
