/*
 * Handles the free goods on a bill: what the store's offer allows, and adding, listing and
 * removing gifts. A gift is an ordinary bill line with `isGift` set, so the helpers for lines and
 * totals work on it unchanged.
 */
import { Refusal, service, type Ask } from '../../server/service';
import { addLine, cashierLine, lineOf, removeLine } from '../bills/lines';
import { billToChange, openBill } from '../bills/open';
import { totals } from '../bills/split';
import type { Bill } from '../tables/selling';
import { keysOf } from '../whose';

const giftsOn = (bill: Bill) => bill.lines.filter(({ isGift }) => isGift);

function allowance({ db }: Ask, bill: Bill) {
  // Takes the first offer in the table's order that the bill reaches, and only if the bill has a
  // member. Without one, both limits are 0, so no piece can be given.
  const offer = db.giftOffers.find(({ storeId, from }) => storeId === bill.storeId && bill.memberId && totals(bill).due >= from);
  return { V_GIFTNUMS: offer?.pieces ?? 0, V_GIFTSUMS: offer?.amount ?? 0 };
}

/** What the bill may get for free. If the call names a SKU, this gift goes on the bill. */
service('B9L1', { form: 'invokeOld', ...keysOf('depot_id bill_id', 'depot_id bill_id sku sku_num') }, (ask) => {
  // The allowance is worked out before the gift goes on, so the new line has no part in it.
  const allowed = allowance(ask, openBill(ask));
  if (!ask.text('sku')) return allowed;
  const bill = billToChange(ask);
  const line = addLine(ask.db, bill, { skuId: ask.text('sku'), quantity: ask.number('sku_num'), isGift: true });
  // The gift is added first, counted together with the earlier ones and taken off again if either
  // limit is passed. With 2 pieces allowed and 2 there already, one more makes 3 and is removed.
  // `totals` gets a copy that holds only the gifts, so the bill's own lines stay as they are.
  const { pieces, tagged } = totals({ ...bill, lines: giftsOn(bill) });
  if (pieces <= allowed.V_GIFTNUMS && tagged <= allowed.V_GIFTSUMS) return allowed;
  removeLine(bill, line.id);
  throw new Refusal(pieces > allowed.V_GIFTNUMS ? '超出了可赠送的件数' : '超出了可赠送的金额');
});

service('B9KY', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  const bill = openBill(ask);
  return giftsOn(bill).map((line) => {
    const row = cashierLine(ask, bill, line);
    return { ...row, xsums: row.xsum };
  });
});

service('B6BX', { form: 'invokeOld', ...keysOf('depot_id bill_id billsub_id') }, (ask) => {
  const bill = billToChange(ask);
  // Keeps this service from removing goods that the customer pays for.
  if (!lineOf(bill, ask.text('billsub_id')).isGift) throw new Refusal('该商品不是赠品');
  removeLine(bill, ask.text('billsub_id'));
});
