/*
 * Ties the lines of a bill to the floors and activities of a mall. Everything about activities
 * rests on `fitting`, which picks the approved ones of the bill's store that run today and whose
 * minimum the line reaches. The listing services show its result, and `bind` asks it again before
 * it writes `mallActivityId` to a line.
 */
import { day } from '../../server/days';
import { Refusal, service, type Ask } from '../../server/service';
import { cashierLine, lineOf } from '../bills/lines';
import { billToChange, openBill } from '../bills/open';
import type { MallActivity } from '../tables/mall';
import type { Bill, BillLine } from '../tables/selling';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

service('BD2I', { form: 'invokeOld', ...keysOf('depot_id start end') }, ({ db, store, page }) =>
  page(
    db.floors.filter(({ storeId }) => storeId === store?.id).map(({ id, name }) => ({ LOCATION_ID: id, LOCATION_NAME: name })),
  ),
);

service(
  `${checkout}.CheckOutUpdateLocation`,
  {
    form: 'invokeV3Java',
    ...keysOf('v1{ depot_id bill_type bill_id billsub_id location_id }'),
  },
  (ask) => {
    const bill = billToChange(ask);
    const floorId = ask.text('location_id');
    // The store is compared as well as the id, so a floor that exists in another store is refused.
    if (!ask.db.floors.some(({ id, storeId }) => id === floorId && storeId === bill.storeId)) throw new Refusal('店铺没有该区位');
    lineOf(bill, ask.text('billsub_id')).floorId = floorId;
  },
);

/** Today's activities under which this line can be sold. */
const fitting = ({ db }: Ask, bill: Bill, line: BillLine): MallActivity[] =>
  db.mallActivities.filter(
    ({ storeId, approvedAt, begin, end, minAmount }) =>
      storeId === bill.storeId &&
      approvedAt &&
      begin <= day() &&
      day() <= end &&
      !line.isGift &&
      line.quantity > 0 &&
      line.quantity * line.price >= minAmount,
  );

const activityRow = ({ id, name, begin, end }: MallActivity) => ({
  P0320_ID: id,
  ACTION_NAME: name,
  BEG_DATE: begin,
  END_DATE: end,
});

service('BC3J', { form: 'invokeOld', ...keysOf('bill_id depot_id') }, (ask) => {
  const bill = openBill(ask);
  // One activity can fit several lines. The set drops the repeats by identity, which works because
  // `fitting` returns the objects of `db.mallActivities` themselves and not copies.
  return [...new Set(bill.lines.flatMap((line) => fitting(ask, bill, line)))].map(activityRow);
});

service('B9E3', { form: 'invokeOld', ...keysOf('bill_id depot_id? billsub_id') }, (ask) => {
  const bill = openBill(ask);
  return fitting(ask, bill, lineOf(bill, ask.text('billsub_id'))).map(activityRow);
});

service('BAQ0', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  const bill = openBill(ask);
  // Lists the lines that a mandatory activity fits and that have no activity yet. A line leaves
  // the list as soon as it is bound to one.
  return bill.lines
    .filter((line) => !line.mallActivityId && fitting(ask, bill, line).some(({ isMandatory }) => isMandatory))
    .map((line) => cashierLine(ask, bill, line));
});

/** Binds an activity to the line that the call names, or else to all lines that fit. */
const bind = (key: string) => (ask: Ask) => {
  const bill = billToChange(ask);
  const wanted = ask.text('billsub_id') ? [lineOf(bill, ask.text('billsub_id'))] : bill.lines;
  // Lines that the activity does not fit are passed over, and the call is refused only if none is
  // left. With a minimum of 100, lines of 1 × 50, 2 × 60 and 1 × 200 leave the last two. A single
  // named line that does not fit is therefore refused.
  const lines = wanted.filter((line) => fitting(ask, bill, line).some(({ id }) => id === ask.text(key)));
  if (!lines.length) throw new Refusal('商品不能参加该商场活动');
  // Replaces an activity that was bound to the line before.
  for (const line of lines) line.mallActivityId = ask.text(key);
};

service(
  `${checkout}.CheckOutUpdateMallAction`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id p0320_id }') },
  bind('p0320_id'),
);
service(
  `${checkout}.CheckOutUpdateMallActionSub`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id billsub_id depot_id p0320_id }') },
  bind('p0320_id'),
);
// Binds like the two services above, but this call carries the activity's id in `value`.
service('B9E6', { form: 'invokeOld', ...keysOf('bill_id billsub_id value') }, bind('value'));
