import { billToChange, isReturn, openBill } from '../bills/open';
import { day } from '../../server/days';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { channelStock, stockOf } from '../../goods/shelves';
import { Refusal, service } from '../../server/service';
import { findMember } from '../../members/services/members';
import { parameter } from '../../settings/services/parameters';

const checkout = 'miraBillsCheckoutService';

service('BBJ7', (ask) => ({ bill_id: openBill(ask).id }));

service(`${checkout}.CheckOutUpdateLock`, (ask) => {
  const locked = ask.text('bill_lock') === '1';
  Object.assign(openBill(ask), { locked, lockedBy: locked ? ask.user.id : undefined });
});

service(`${checkout}.CheckOutCancel`, (ask) => {
  Object.assign(openBill(ask), { locked: false, lockedBy: undefined });
});

service(`${checkout}.CheckOutCheckInfo`, (ask) => {
  if (!openBill(ask).lines.length) throw new Refusal('请先添加商品');
});

service('Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo', (ask) => {
  const bill = openBill(ask);
  const storeId = ask.store?.id ?? bill.storeId;
  return bill.lines.map((line) => {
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
});

/** `ISOAGAN_SEND` 1: the store lacks goods that other stores can send. */
for (const name of [`${checkout}.CheckOutStock`, 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Check_CheckOutStock']) {
  service(name, (ask) => {
    const { db } = ask;
    const bill = openBill(ask);
    // A presale sells what has yet to come.
    const missing =
      bill.mode === 2 ? [] : bill.lines.filter((line) => stockOf(db, bill.storeId, line.skuId).free < line.quantity);
    for (const line of missing) {
      const canSend = byId(db.stores, bill.storeId)!.channelId > 0 && channelStock(db, line.skuId) >= line.quantity;
      if (!canSend) throw new Refusal(`库存不足：${line.skuId}`);
    }
    return { ISOAGAN_SEND: missing.length ? 1 : 0 };
  });
}

/** False: a style that is only ever given away is on the bill for money. */
service(`${checkout}.CheckRetailSubTmpForFreeService`, (ask) => {
  const giftStyles = new Set(ask.db.styles.filter((style) => style.isGift).map(({ id }) => id));
  return { data: !openBill(ask).lines.some((line) => !line.isGift && giftStyles.has(byId(ask.db.skus, line.skuId)!.styleId)) };
});

service(`${checkout}.CheckReturnGreaterSetdate`, (ask) => {
  const sold = byId(ask.db.bills, openBill(ask).soldBillId ?? '');
  if (sold && ask.text('bill_date').slice(0, 10) < sold.soldAt.slice(0, 10))
    throw new Refusal('退换货日期不能早于原单的销售日期');
});

service(`${checkout}.CheckRetailSubTmpSkuNumsService`, (ask) => {
  const bill = openBill(ask);
  const most = Number(parameter(ask.db, '5105', bill.storeId)) || 99999;
  const pieces = new Map<string, number>();
  for (const { skuId, quantity } of bill.lines) pieces.set(skuId, (pieces.get(skuId) ?? 0) + quantity);
  return { Pars5105: most, SkuCount: [...pieces.values()].filter((sum) => sum > most).length };
});

service(`${checkout}.CheckOutUpdateVip`, (ask) => {
  const bill = billToChange(ask);
  const code = ask.text('vip_code').trim();
  const member = findMember(ask.db, code);
  if (code && !member?.cardNo) throw new Refusal(member ? '该会员还没有会员卡' : '没有找到该会员');
  bill.memberId = member?.id ?? '';
  return { vip_id: bill.memberId, vipcard_id: member?.cardNo ?? '' };
});

service(`${checkout}.CheckOutUpdateNoRate`, (ask) => {
  openBill(ask).noMemberDiscount = ask.text('bill_vipnorate') === '1';
});

service(`${checkout}.CheckOutUpdateNoScore`, (ask) => {
  openBill(ask).noPoints = ask.text('bill_vipnocentum') === '1';
});

/** Members pay less on their birthday, once a bill. */
const birthdayRate = 0.9;

service(`${checkout}.QueryVIPBirthdayPolicy`, (ask) => {
  const bill = openBill(ask);
  const member = byId(ask.db.members, bill.memberId);
  const isToday = member?.birthday.slice(5) === day().slice(5);
  const blReturn = isToday && !bill.birthdayOffer && !bill.noMemberDiscount && !isReturn(bill);
  return { blReturn, vip_id: member?.id ?? '', vip_mobile: member?.mobile ?? '' };
});

service(`${checkout}.UpdRetailTmpUseBirth`, (ask) => {
  const bill = billToChange(ask);
  if (bill.birthdayOffer) return;
  bill.birthdayOffer = true;
  for (const line of bill.lines) if (!line.isReturn) line.price = round(line.price * birthdayRate);
});

// No promotion, mall activity or matching set concerns the bills of these stores.
service(`${checkout}.CaclRetailTmp`, (ask) => {
  openBill(ask);
  return { promotions_id: 0, errorcoupon: [] };
});
service('BA0P', () => ({ V_LIST: [] }));
service('B8XH', () => ({ data: [] }));
service('BAQ0', () => []);
service('B9L1', () => ({ V_GIFTNUMS: 0, V_GIFTSUMS: 0 }));
for (const check of ['BBBP', 'B9UJ', `${checkout}.PresaleCheckBookInfo`]) service(check, (ask) => void openBill(ask));

/** Refused: no code by SMS is needed. */
service('BC85', () => {
  throw new Refusal('');
});

service('BBZB', ({ db, store }) =>
  db.cashierButtons
    .filter((button) => button.storeId === store?.id)
    .map((button) => ({
      FUNCTION_CODE: button.code,
      FUNCTION_CLOSE: button.shown ? '1' : '0',
      FUNCTION_MAKEUP_CLOSE: button.shownInMakeup ? '1' : '0',
    })),
);

service('MiraBrelService.drp.background.common.SaveDetailPreService', (ask) => {
  // A bill that is handed to the counter isn't open here any more.
  const bill = byId(ask.db.bills, ask.text('bill_id'));
  if (!bill) throw new Refusal('单据已不存在');
  bill.distributorId = ask.text('user_id');
  return 1;
});
