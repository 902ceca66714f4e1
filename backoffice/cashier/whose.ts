// Says whose the records are that the keys of the till name. A distributor sells in stores for which he doesn't work, so the
// till asks only who may sell there.
import { byId } from '../server/lookup';
import { type Caller, keysWith, sellsFor, serves } from '../server/rights';

/** A member's address is for the clerks who serve the member, a walk-in customer's for those who sell in the bill's store. */
function isAddressFor(caller: Caller, id: string): boolean {
  const { db } = caller;
  const address = byId(db.receivingAddresses, id);
  const member = byId(db.members, address?.memberId ?? '');
  const bill = byId(db.bills, address?.billId ?? '');
  return member ? serves(caller, member) : !bill || sellsFor(caller, bill.storeId);
}

/** Anybody may name a value card: its password or a code by SMS proves that it belongs to the customer. */
const ofBearer = 'anybody: whoever shows a card may pay with it';

export const keysOf = keysWith({
  depot_id: 'sellingStore',
  depotId: 'sellingStore',
  depot_code: 'sellingStore',
  department_id: 'sellingStore',
  s_department_id: 'anybody: only stores that sell for the bill’s own are taken',
  delivery_depot_id: 'anybody: customers fetch their goods where they like',
  department_user_id: 'anybody: it is a part of the code that is searched for',
  vip_id: 'customer',
  vip_code: 'customer',
  bill_vip_id: 'customer',
  card_id: 'customer',
  address_id: isAddressFor,
  iccard_id: ofBearer,
  bill_iccard_id: ofBearer,
  location_id: 'anybody: a floor is no more than a name on the line',
  p0320_id: 'anybody: only activities of the bill’s store are taken',
  p0755_id: 'anybody: it names a kind of operation',
  scheme_id: 'anybody: all stores have the same schemes',
  bill_shift_id: 'anybody: all stores have the same shifts',
  device_id: 'anybody: it is the phone',
});
