// Requests in the phone's bill viewer.
import { byId } from '../../../server/lookup';
import { service } from '../../../server/service';
import { showLines } from '../../shared/viewing';
import { billAsked, headRow, skuRows, totalsOf } from '../bills';
import { replenishmentState, returnState } from './editors';

// `as const` keeps each kind a literal type, so that it can be compared and passed on as a kind of
// bill.
for (const [code, kind] of Object.entries({ B6UR: 'replenishment', B6KN: 'return', B6KF: 'return' } as const))
  service(code, { form: 'invokeOld', keys: 'p0670_id depot_id' }, (ask) => {
    const bill = billAsked(ask, kind);
    const state = kind === 'return' ? returnState(ask, bill) : replenishmentState(bill);
    // `STATE_NAME` comes last, so it wins over a field of that name in the spread rows.
    return { ...headRow(ask.db, bill), ...totalsOf(ask.db, bill), STATE_NAME: state };
  });

// A falsy result makes `linesToShow` try the next kind of bill.
showLines((ask) => {
  const bill = byId(ask.db.stockRequests, ask.text('p0670_id'));
  return bill && skuRows(ask, bill);
});
