/*
 * Puts a bill aside and takes it up again later by moving its `state` from 'open' to 'parked' and
 * back. Parking needs at least one line, and taking up needs an empty open bill. Both lists of
 * parked bills come from `parkedBills`, so they show the same bills in the same order.
 */
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { billToChange, currentBill, freeBill } from '../bills/open';
import { totals } from '../bills/split';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

service(
  `${checkout}.CheckOutUpdateKeep`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id remark bill_keep_sign }') },
  (ask) => {
    const bill = billToChange(ask);
    if (!bill.lines.length) throw new Refusal('请先添加商品');
    const parked = { state: 'parked', parkedRemark: ask.text('remark'), parkedSign: ask.text('bill_keep_sign') };
    Object.assign(freeBill(bill), parked);
  },
);

/** The parked bill replaces the store's open one, which must be empty. */
service(`${checkout}.CheckOutUpdateLoadKeep`, { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id }') }, ({ db, text }) => {
  // The state is checked again here because another till may have taken the bill since the list
  // was shown. The second call then finds it no longer parked and is refused.
  const bill = byId(db.bills, text('bill_id'));
  if (bill?.state !== 'parked' || bill.storeId !== text('depot_id')) throw new Refusal('该挂单已被取走');
  // Asks for the open bill of the parked bill's own mode, so an open bill of another mode is not
  // in the way.
  const open = currentBill(db, bill.storeId, bill.mode);
  if (open.lines.length) throw new Refusal('购物车为空才能取单');
  // The empty bill has to go before the parked one opens, or the store would have two open bills
  // in the same mode.
  db.bills = db.bills.filter((other) => other !== open);
  bill.state = 'open';
});

/** The store's parked bills, the newest first. Presales are taken up only at the counter. */
const parkedBills = ({ db, store }: Ask) =>
  db.bills
    .filter(({ state, storeId, mode }) => state === 'parked' && storeId === store?.id && mode === 0)
    .sort((a, b) => b.soldAt.localeCompare(a.soldAt));

service('B482', { form: 'invokeOld', ...keysOf('depot_id bill_id searchstr style start end') }, (ask) =>
  ask.page(
    parkedBills(ask).map((bill) => ({
      BILL_ID: bill.id,
      BILL_KEEP_REMARK: bill.parkedRemark,
      BILL_KEEP_SIGN: bill.parkedSign,
      BILL_SETDATE: bill.soldAt.slice(0, 10),
      NUMS: totals(bill).pieces,
    })),
  ),
);

// Gives the same parked bills as `B482`, but without the date and the number of pieces.
service(
  'mira-service-bills/api/bills/checkout/keepingbill/list',
  { form: 'microservice POST JSON', ...keysOf('depotId pageIndex pageSize') },
  (ask) =>
    ask.page(
      parkedBills(ask).map((bill) => ({ billId: bill.id, billKeepRemark: bill.parkedRemark, billKeepSign: bill.parkedSign })),
    ),
);
