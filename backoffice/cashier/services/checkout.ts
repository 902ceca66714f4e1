/*
 * Takes a bill from the filled cart to payment: it holds or frees the bill, sets the member, runs
 * the checks before paying, and applies birthday price, promotion and coupons. Many checks are
 * calls of their own that leave the bill as it is and answer with a refusal, a flag or a count.
 * `CaclRetailTmp` brings the prices together: it settles the promotion first and then has `deduct`
 * handle the coupons. The competing offers aren't stored but worked out anew for each call that
 * needs them.
 */
import { couponsOn, deduct, typeOf } from '../bills/deductions';
import { applyOffer, competingOffers, takeBackOffer } from '../bills/promotions';
import { totals } from '../bills/split';
import { cashierCoupon } from './coupons';
import { cashOutRule, pointsLeft } from '../bills/fromMember';
import { billToChange, freeBill, holdBill, isBeingPaid, isReturn, openBill, ownBill } from '../bills/open';
import { ownId } from '../../engagement/gold';
import { day } from '../../server/days';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { channelStock, stockOf } from '../../goods/shelves';
import { type Ask, Refusal, service } from '../../server/service';
import type { Style } from '../../goods/tables/goods';
import type { Bill } from '../tables/selling';
import { findMember } from '../../members/find';
import { parameter } from '../../settings/services/parameters';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

service('BBJ7', { form: 'invokeOld', ...keysOf('bill_id depot_id') }, (ask) => ({ bill_id: openBill(ask).id }));

service(`${checkout}.CheckOutUpdateLock`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id bill_lock }') }, (ask) => {
  // Only "1" holds the bill. Any other value frees it, just as `CheckOutCancel` does.
  if (ask.text('bill_lock') === '1') holdBill(ask, openBill(ask));
  else freeBill(ownBill(ask));
});

service(`${checkout}.CheckOutCancel`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id }') }, (ask) => {
  freeBill(ownBill(ask));
});

service(`${checkout}.CheckOutCheckInfo`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id checktype }') }, (ask) => {
  if (!openBill(ask).lines.length) throw new Refusal('请先添加商品');
});

service(
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo',
  { form: 'invoke', ...keysOf('department_id bill_id') },
  (ask) => {
    const bill = openBill(ask);
    // The stock is that of the calling store, or of the bill's store when the call has none.
    const storeId = ask.store?.id ?? bill.storeId;
    return bill.lines.map((line) => {
      // Each line shows the whole stock of its SKU. Two lines with 3 pieces of one SKU report the
      // same figures, and neither is reduced by the other.
      const stock = stockOf(ask.db, storeId, line.skuId);
      return {
        CLOTHING_ID: line.skuId,
        BILLSUB_NUMS: line.quantity,
        BILLSUB_FREE: line.isGift ? 1 : 0,
        DEPOT_STOCKNUMS: stock.onHand,
        DEPOT_STOCKAVANUMS: stock.free,
        ORGAN_STOCKNUMS: channelStock(ask.db, line.skuId),
      };
    });
  },
);

/** `data` is false when a style that may only be given away is on the bill as a sale. */
service(`${checkout}.CheckRetailSubTmpForFreeService`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id op_scene }') }, (ask) => {
  // The ids are collected once, so that each line needs just a lookup of its SKU and a test in the
  // set. The SKU of a line must exist in `db.skus`.
  const giftStyles = new Set(ask.db.styles.filter((style) => style.isGift).map(({ id }) => id));
  return { data: !openBill(ask).lines.some((line) => !line.isGift && giftStyles.has(byId(ask.db.skus, line.skuId)!.styleId)) };
});

service(`${checkout}.CheckReturnGreaterSetdate`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id bill_date }') }, (ask) => {
  // Without a link to the original sale there is no date to compare, and the check passes.
  const sold = byId(ask.db.bills, openBill(ask).soldBillId ?? '');
  // Only the days are compared, so a return on the day of the sale passes at any hour. Comparing
  // them as text needs dates that start with the year.
  if (sold && ask.text('bill_date').slice(0, 10) < sold.soldAt.slice(0, 10))
    throw new Refusal('退换货日期不能早于原单的销售日期');
});

service(`${checkout}.CheckRetailSubTmpSkuNumsService`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id }') }, (ask) => {
  const bill = openBill(ask);
  // A parameter of 0, or one that isn't a number, falls back to 99999.
  const most = Number(parameter(ask.db, '5105', bill.storeId)) || 99999;
  const pieces = new Map<string, number>();
  // A SKU can stand on several lines, so its pieces are added up first. With a limit of 5, two
  // lines of 3 make 6 and count as one SKU above the limit.
  for (const { skuId, quantity } of bill.lines) pieces.set(skuId, (pieces.get(skuId) ?? 0) + quantity);
  // Too many pieces don't cause a refusal here. The caller gets the limit and the number of SKUs
  // above it.
  return { Pars5105: most, SkuCount: [...pieces.values()].filter((sum) => sum > most).length };
});

service(`${checkout}.CheckOutUpdateVip`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id vip_code }') }, (ask) => {
  const bill = billToChange(ask);
  const code = ask.text('vip_code').trim();
  const member = findMember(ask.db, code);
  // An empty code is never refused. When it finds nobody, the next line clears the bill's member.
  // A member without a card gets a message of its own, and the bill keeps the member it had.
  if (code && !member?.cardNo) throw new Refusal(member ? '该会员还没有会员卡' : '没有找到该会员');
  bill.memberId = member?.id ?? '';
  return { vip_id: bill.memberId, vipcard_id: member?.cardNo ?? '' };
});

service(
  `${checkout}.CheckOutUpdateNoRate`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id bill_vipnorate }') },
  (ask) => {
    ownBill(ask).noMemberDiscount = ask.text('bill_vipnorate') === '1';
  },
);

service(
  `${checkout}.CheckOutUpdateNoScore`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id bill_vipnocentum }') },
  (ask) => {
    ownBill(ask).noPoints = ask.text('bill_vipnocentum') === '1';
  },
);

service(
  `${checkout}.CheckOutUpdateIntegralXprice`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id vip_score_exchange_xsums }') },
  (ask) => {
    const bill = billToChange(ask);
    const points = ask.number('vip_score_exchange_xsums');
    // Points count against the tag price one to one, and `paidShare` turns them into a factor.
    // With tags of 200 and 50 points the factor is 0.75, so goods sold for 160 cost 120.
    if (points < 0 || points > pointsLeft(ask.db, bill)) throw new Refusal('会员的可用积分不足');
    // The total is below 0 when returns outweigh the sales. The limit is then 0, and only 0 points
    // pass.
    if (points > Math.max(0, totals(bill).tagged)) throw new Refusal('不能大于吊牌总金额');
    // Replaces the points chosen before and doesn't add to them, so 0 takes them off the bill.
    bill.tagPoints = points;
  },
);

/** The part of the price that members pay on their birthday, once a bill. */
const birthdayRate = 0.9;

service(`${checkout}.QueryVIPBirthdayPolicy`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id p0742_id }') }, (ask) => {
  const bill = openBill(ask);
  const member = byId(ask.db.members, bill.memberId);
  // Cutting off the first five characters leaves month and day. Without a member the left side is
  // undefined, and the answer is false.
  const isToday = member?.birthday.slice(5) === day().slice(5);
  // The offer is open only while it hasn't been used on this bill, the member discount isn't
  // switched off, and the bill isn't a return.
  const blReturn = isToday && !bill.birthdayOffer && !bill.noMemberDiscount && !isReturn(bill);
  return { blReturn, vip_id: member?.id ?? '', vip_mobile: member?.mobile ?? '' };
});

service(`${checkout}.UpdRetailTmpUseBirth`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id blReturn * }') }, (ask) => {
  const bill = billToChange(ask);
  // A second call must change nothing, or the prices would fall twice: from 200 to 180 and then to
  // 162.
  if (bill.birthdayOffer) return;
  bill.birthdayOffer = true;
  // An applied promotion is taken back before the prices are lowered, so that the birthday rate
  // isn't worked out on top of it.
  takeBackOffer(bill);
  for (const line of bill.lines) if (!line.isReturn) line.price = round(line.price * birthdayRate);
});

/** When offers exclude each other, the call names the chosen one, or -1 for none. With 0 the clerk is asked to choose. */
function choosePromotion(ask: Ask, bill: Bill): string | undefined {
  // Once the customer is paying, the prices don't change any more.
  if (isBeingPaid(ask.db, bill)) return undefined;
  // The former offer goes before the new ones are worked out. Otherwise they would start from
  // prices that it had already changed, and repeated calls could add up.
  takeBackOffer(bill);
  const offers = competingOffers(ask.db, bill);
  const chosen = offers.find(({ item }) => item.id === ask.text('p0742_id'));
  if (chosen) applyOffer(chosen, bill);
  // Only 0 leads to a question, answered with the promotion of the first competing offer, or
  // undefined when nothing competes. A chosen id has been applied above. With -1 no offer matches,
  // so the bill stays without one and there is nothing to ask.
  return ask.number('p0742_id') ? undefined : offers[0]?.item.promotionId;
}

service(
  `${checkout}.CaclRetailTmp`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id p0742_id directcashier }') },
  (ask) => {
    const bill = ownBill(ask);
    // This must come before `deduct`, because the coupons have to be worked out on the prices that
    // the promotion leaves. A result of 0 means that there is nothing to choose.
    const promotions_id = choosePromotion(ask, bill) ?? 0;
    // `deduct` names the coupons that have a fault. Each goes back in the usual form for the
    // cashier, with the reason in `MSG`.
    const errorcoupon = deduct(ask.db, bill).map(({ coupon, fault }) => ({ ...cashierCoupon(ask.db, coupon), MSG: fault }));
    return { promotions_id, errorcoupon };
  },
);

// The ids of the competing offers, joined by commas. B8XH takes such a list and returns the text
// for each offer.
service('BA0P', { form: 'invokeOld', ...keysOf('bill_id depot_id promotions_id') }, (ask) => ({
  V_LIST: competingOffers(ask.db, openBill(ask))
    .map(({ item }) => item.id)
    .join(),
}));

// The list may come under either of two keys. The offers are worked out again, so an id that no
// longer competes drops out without a refusal.
service(
  'B8XH',
  {
    form: 'invokeOld',
    ...keysOf('bill_id depot_id list[] promotions_id start end', 'bill_id depot_id list promotions_id start end'),
  },
  (ask) =>
    ask.page(
      competingOffers(ask.db, openBill(ask))
        .filter(({ item }) => ask.list('list').includes(item.id))
        .map(({ item, offer }) => ({ P0742_ID: item.id, MODE_NAME: `${item.modeName}：${offer}` })),
    ),
);

service('BBBP', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  const bill = openBill(ask);
  const { pieces } = totals(bill);
  const types = couponsOn(ask.db, bill).map((coupon) => typeOf(ask.db, coupon));
  // A type without a limit takes the bill's own number of pieces as its limit, which that number
  // can't exceed. With a limit of 3 and 4 pieces on the bill, the type is found and the call
  // refused.
  const exceeded = types.find(({ mostPieces = pieces }) => pieces > mostPieces);
  if (exceeded) throw new Refusal(`${exceeded.name}最多优惠${exceeded.mostPieces}件，本单有${pieces}件，请移除此券或分单结账`);
});

/**
 * One style for each line, in the order of the bill, so a style can occur more than once. Both
 * lookups must succeed: a line's SKU has to exist, and so does its style.
 */
const stylesOn = (ask: Ask): Style[] =>
  openBill(ask).lines.map(({ skuId }) => byId(ask.db.styles, byId(ask.db.skus, skuId)!.styleId)!);

service('B9UJ', { form: 'invokeOld', ...keysOf('depot_id bill_id') }, (ask) => {
  // One such style is enough to refuse the bill, and the message names the first.
  const set = stylesOn(ask).find(({ isSet }) => isSet);
  if (set) throw new Refusal(`${set.name}是搭配款，请到收银台结账`);
});

/** Status 2: the customer's measurements are missing. */
service(`${checkout}.PresaleCheckBookInfo`, { form: 'invokeV3Java', ...keysOf('v1{ bill_id }') }, (ask) => {
  const measured = stylesOn(ask).find(({ isMeasured }) => isMeasured);
  return measured ? { status: 2, msg: `请先到收银台填写${measured.name}的量体信息` } : { status: 1 };
});

/**
 * The operation whose need for a code comes from `cashOutRule` and not from the table
 * `db.codedOperations`.
 */
const cashingOut = '1013';

/** A refusal tells the phone that the operation needs no code by SMS. */
service('BC85', { form: 'invokeOld', ...keysOf('depot_id vip_id p0755_id bill_id?') }, (ask) => {
  const { db, store, text } = ask;
  const operation = text('p0755_id');
  // Only cashing out looks at the bill, which is why the call may leave out `bill_id` for other
  // operations. Those need a code when the table lists them for the calling store.
  const needsCode =
    operation === cashingOut
      ? cashOutRule(db, openBill(ask)).needsCode
      : db.codedOperations.some(({ id, storeId }) => id === operation && storeId === store?.id);
  if (!needsCode) throw new Refusal('');
});

/** The supervisor's number. The supervisor gets a code there that allows a return. */
service('BC1X', { form: 'invokeOld', ...keysOf('depot_id') }, ({ store }) => ({ DEPOT_MOBILE: store?.supervisorMobile ?? '' }));

service('BC4R', { form: 'invokeOld', ...keysOf('depot_id bill_id op_type mobile_number') }, ({ db, text }) => {
  if (!db.smsCodes.has(text('mobile_number'))) throw new Refusal('请先生成验证码');
});

// The value "1" in `FUNCTION_CLOSE` and `FUNCTION_MAKEUP_CLOSE` means that the button is shown, in
// spite of the names.
service('BBZB', { form: 'invokeOld', ...keysOf('department_id type') }, ({ db, store }) =>
  db.cashierButtons
    .filter((button) => button.storeId === store?.id)
    .map((button) => ({
      FUNCTION_CODE: button.code,
      FUNCTION_CLOSE: button.shown ? '1' : '0',
      FUNCTION_MAKEUP_CLOSE: button.shownInMakeup ? '1' : '0',
    })),
);

service(
  'MiraBrelService.drp.background.common.SaveDetailPreService',
  { form: 'invoke', ...keysOf('bill_id user_id department_id') },
  (ask) => {
    // A bill that was handed to the counter isn't open any more, but can still get its distributor.
    const bill = byId(ask.db.bills, ask.text('bill_id'));
    // So the bill is looked up by its id and not with `openBill`. Once it is settled, its
    // distributor stays as it is.
    if (!bill || bill.state === 'settled') throw new Refusal('单据已不存在');
    bill.distributorId = ownId(ask, 'user_id');
    return 1;
  },
);
