/*
 * Serves the cart of a bill: it finds the store's current bill, adds, changes and removes lines,
 * and sets the remark and the sale type. Changes to lines get the bill from `billToChange`, the
 * remark and sale type from `ownBill`. Adding or changing a line returns it as `cashierLine` shows
 * it, in the same form as the full listing B475. Changes of price must pass `checkPricing` first.
 */
import { billToChange, currentBill, openBill, ownBill } from '../bills/open';
import { addLine, cashierLine, changeLine, lineOf, removeLine } from '../bills/lines';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Bill } from '../tables/selling';
import { findGoods } from '../../goods/shelves';
import { Refusal, service, type Ask } from '../../server/service';
import { parameter } from '../../settings/services/parameters';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

service('B474', { form: 'invokeOld', ...keysOf('depot_id bill_type makeup bill_setdate') }, (ask) => {
  if (!ask.store) throw new Refusal('店铺不存在');
  const bill = currentBill(ask.db, ask.store.id, ask.number('makeup'));
  // The time of sale moves on to the present with each call. Bills of mode 1, the makeup ones,
  // keep the time they have.
  if (bill.mode !== 1) bill.soldAt = now();
  return { V_BILL_ID: bill.id };
});

const flag = (value?: boolean) => (value ? '1' : '0');

function headerRow({ db }: Ask, bill: Bill) {
  const member = byId(db.members, bill.memberId);
  const seller = byId(db.stores, bill.sellingStoreId);
  // One line is enough to set this: a return, or goods sold below their tag price. Gifts don't
  // count, so 80 on a tag of 100 sets it, while a gift at 0 doesn't.
  const isReduced = bill.lines.some(({ price, tagPrice, isGift, isReturn }) => isReturn || (!isGift && price < tagPrice));
  // The bill stores ids and codes, and the names are looked up here each time. What isn't found
  // becomes an empty text, or 0 for the points. The first ten characters of `soldAt` are the date;
  // the time starts after one separator.
  return {
    BILL_ID: bill.id,
    BILL_TYPE: String(bill.type),
    BILL_SETDATE: bill.soldAt.slice(0, 10),
    BILL_SETTIME: bill.soldAt.slice(11),
    BILL_REMARK: bill.remark,
    VIP_ID: bill.memberId,
    VIP_NAME: member?.name ?? '',
    VIPCARD_ID: member?.cardNo ?? '',
    ICCARD_ID: bill.cards?.map(({ id }) => id).join() ?? '',
    VIP_SCORE: member?.points ?? 0,
    vip_score_exchange_xsums: bill.tagPoints ?? 0,
    SHIFT_ID: bill.shiftId ?? '',
    SHIFT_NAME: byId(db.shifts, bill.shiftId ?? '')?.name ?? '',
    BILL_RATEORRETURN: flag(isReduced),
    BILL_VIPNORATE: flag(bill.noMemberDiscount),
    BILL_VIPNOCENTUM: flag(bill.noPoints),
    BILL_SELLTYPE: bill.sellTypeCode ?? '',
    BILL_SELLTYPE_NAME: sellTypes(db).find(({ code }) => code === bill.sellTypeCode)?.name ?? '',
    BILL_BACK_REASON: bill.reason ?? '',
    BILL_BACK_REASONSUB: bill.reasonDetail ?? '',
    // "0" says that somebody has chosen the bill's own store.
    ...((seller || bill.isSellerChosen) && { S_DEPARTMENT_ID: bill.sellingStoreId || '0' }),
    S_DEPARTMENT_NAME: seller?.name ?? '',
    S_DEPARTMENT_USER_ID: seller?.code ?? '',
  };
}

service('B484', { form: 'invokeOld', ...keysOf('bill_id depot_id') }, (ask) => headerRow(ask, openBill(ask)));
service('B475', { form: 'invokeOld', ...keysOf('bill_id depot_id') }, (ask) => {
  // A parked bill can be listed by its id as well. In any other state the id is left to
  // `openBill`.
  const named = byId(ask.db.bills, ask.text('bill_id'));
  const bill = named?.state === 'parked' ? named : openBill(ask);
  return bill.lines.map((line) => cashierLine(ask, bill, line));
});

service('B384', { form: 'invokeOld', ...keysOf('code') }, ({ db, text }) => {
  const found = findGoods(db, text('code'));
  if (!found) throw new Refusal('没有找到该商品');
  const { sku, style } = found;
  // A code may lead to one SKU or only to a style. `V_TYPE` tells which id `V_STYLE_ID` holds: 0
  // for a SKU, 1 for a style.
  return sku ? { V_STYLE_ID: sku.id, V_TYPE: 0, V_CODETYPE: 2 } : { V_STYLE_ID: style.id, V_TYPE: 1, V_CODETYPE: 0 };
});

/** Only codes of single pieces would be stored, and the demo goods have none. */
service('BC8G', { form: 'invokeOld', ...keysOf('bill_id barcode clothing_id returned') }, (ask) => void openBill(ask));

service(
  'B501',
  {
    form: 'invokeOld',
    ...keysOf('bill_id depot_id clothing_id barcode code nums free returned location_id? clerk_id?'),
  },
  (ask) => {
    // When the bill is gone, no line is returned. The phone then asks for the store's new open bill.
    if (byId(ask.db.bills, ask.text('bill_id'))?.state !== 'open') return undefined;
    const bill = billToChange(ask);
    // A number of 0 counts as one piece, so this call doesn't add a line without goods.
    const line = addLine(ask.db, bill, {
      skuId: ask.text('clothing_id'),
      quantity: ask.number('nums') || 1,
      isGift: ask.text('free') === '1',
      floorId: ask.text('location_id'),
      clerkId: ask.text('clerk_id'),
    });
    return cashierLine(ask, bill, line);
  },
);

/**
 * Refuses when parameter 5034 is "1" for the bill's store. Any other value lets the price change.
 * It must run before the first line is changed, as nothing is rolled back here.
 */
function checkPricing({ db }: Ask, { storeId }: Bill): void {
  if (parameter(db, '5034', storeId) === '1') throw new Refusal('店铺不允许修改价格');
}

service(
  `${checkout}.UpdateRetailsubTmp`,
  { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_type bill_id billsub_id op_type name value }') },
  (ask) => {
    const bill = billToChange(ask);
    const line = lineOf(bill, ask.text('billsub_id'));
    const field = ask.text('name');
    // The field's name decides: BILLSUB_RATE needs the permission, a field without RATE or PRICE
    // in its name doesn't.
    if (/RATE|PRICE/.test(field)) checkPricing(ask, bill);
    changeLine(line, field, ask.text('value'));
    return cashierLine(ask, bill, line);
  },
);

/** Sets the same discount for all goods that are sold. */
service(
  `${checkout}.MiraBillsBatchUpdateRetailsubTmp`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id rate depot_id }') },
  (ask) => {
    const bill = billToChange(ask);
    checkPricing(ask, bill);
    // Each line goes through `changeLine` with the same field and text as a single change of its
    // rate. Returns and gifts keep their prices.
    for (const line of bill.lines) if (!line.isReturn && !line.isGift) changeLine(line, 'BILLSUB_RATE', ask.text('rate'));
  },
);

service(
  `${checkout}.CheckOutUpdateMainRemark`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id bill_remark depot_id }') },
  (ask) => {
    ownBill(ask).remark = ask.text('bill_remark');
  },
);

service(`${checkout}.CheckOutDeleteSub`, { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id billsub_id }') }, (ask) => {
  // The rest of the bill stays, even when this was its last line.
  removeLine(billToChange(ask), ask.text('billsub_id'));
  return 1;
});

service(`${checkout}.CheckOutDelete`, { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id }') }, (ask) => {
  const bill = billToChange(ask);
  // The lines are stored inside the bill and go with it. The table gets a new array, so an array
  // that was read from `db.bills` earlier still holds the bill.
  ask.db.bills = ask.db.bills.filter((other) => other !== bill);
});

/**
 * The list is recognized by the end of its name, whatever stands before it. `headerRow` stands
 * above this constant but may use it, because it runs only when a call comes in, after the whole
 * module has loaded.
 */
const sellTypes = (db: Ask['db']) => db.dictionary.filter(({ list }) => list.endsWith('BILL_SELLTYPE'));

service('BAAS', { form: 'invokeOld', ...keysOf('depot_id') }, ({ db }) =>
  sellTypes(db).map(({ code, name }) => ({ DICT_CODE: code, DICT_NAME: name })),
);

service(
  `${checkout}.CheckOutUpdateSelltype`,
  { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id bill_selltype }') },
  (ask) => {
    // Only the code is stored. `headerRow` finds the name for it, and leaves the name empty for an
    // unknown code.
    ownBill(ask).sellTypeCode = ask.text('bill_selltype');
  },
);
