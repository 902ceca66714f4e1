/*
 * Lists the shifts to choose from, and writes a bill's shift, return reason and reason detail.
 * Each setter gets the bill from `ownBill` and replaces the former value.
 */
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import { ownBill } from '../bills/open';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

/** Only shifts with hours: during a meeting or on leave nobody sells. */
service('B454', { form: 'invokeOld', ...keysOf('depot_id') }, ({ db }) =>
  db.shifts.filter(({ begin }) => begin).map(({ id, name }) => ({ SHIFT_ID: id, SHIFT_NAME: name })),
);

service(
  `${checkout}.CheckOutUpdateShift`,
  {
    form: 'invokeV3Java',
    ...keysOf('v1{ bill_shift_id bill_id depot_id }'),
  },
  (ask) => {
    // The lookup comes first, so an unknown shift id leaves the bill's shift as it was.
    if (!byId(ask.db.shifts, ask.text('bill_shift_id'))) throw new Refusal('班次不存在');
    ownBill(ask).shiftId = ask.text('bill_shift_id');
  },
);

service(
  `${checkout}.CheckOutUpdateBackReason`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id bill_back_reason }') },
  (ask) => {
    // Reason and detail are separate fields: a new reason leaves the earlier detail in place.
    ownBill(ask).reason = ask.text('bill_back_reason');
  },
);

service(
  `${checkout}.CheckOutUpdateBackReasonSub`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id bill_back_reasonsub }') },
  (ask) => {
    ownBill(ask).reasonDetail = ask.text('bill_back_reasonsub');
  },
);
