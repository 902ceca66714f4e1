/*
 * Lets users spend gold on prizes: they browse the prizes, place an order and look up their own
 * orders. An order is paid through changeGold, and the gold entry refers to the order by its
 * number. The orders also serve as the address book, since the address of the latest one is
 * offered for the next.
 */
import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import { changeGold, goldOf, ownId } from '../gold';
import type { PrizeOrder } from '../tables/prizes';
import { keysOf } from '../whose';

service(
  'MiraBrelService.redeem.QueryRedeemGoodsListService',
  { form: 'invoke', keys: 'pageIndex pageSize user_id clerk_id if_all' },
  (ask) => {
    const { available } = goldOf(ask.db, ownId(ask, 'user_id'));
    // With if_all "-1" the user sees all prizes, otherwise those she can pay for: 800 gold lists a
    // prize of 800 but not one of 801.
    const { data, total } = ask.page(ask.db.prizes.filter(({ gold }) => ask.text('if_all') === '-1' || gold <= available));
    return {
      data: data.map(({ id, entryId, name, picture, gold }) => ({
        ID: entryId,
        REWARD_STYLE_ID: id,
        REWARD_STYLE_NAME: name,
        reward_style_img: picture,
        EXCHANGE_SUM: gold,
      })),
      total,
    };
  },
);

function findPrize(db: Database, id: string) {
  const prize = byId(db.prizes, id);
  if (!prize) throw new Refusal('商品已下架');
  return prize;
}

service('MiraBrelService.redeem.QueryGoodsDetailSevice', { form: 'invoke', ...keysOf('reward_style_id clerk_id') }, (ask) => {
  const prize = findPrize(ask.db, ask.text('reward_style_id'));
  // The answer if_can is the text "true" or "false", not a boolean; gold equal to the price is
  // enough.
  return {
    reward_style_img: prize.picture,
    reward_style_name: prize.name,
    exchange_sum: prize.gold,
    reward_style_sprice: prize.marketPrice,
    style_des: encodeURIComponent(prize.text),
    if_can: String(goldOf(ask.db, ownId(ask, 'clerk_id')).available >= prize.gold),
  };
});

const addressRow = ({ contact, tel, province, city, district, street }: PrizeOrder) => ({
  cnee: contact,
  cnee_tel: tel,
  cnee_province: province,
  cnee_city: city,
  cnee_area: district,
  cnee_addr: street,
});

/**
 * The newest order comes first, and the address lookup relies on this when it takes the first one.
 * The filter makes a copy, so sorting leaves db.prizeOrders as it is.
 */
const ordersOf = (db: Database, userId: string) =>
  db.prizeOrders.filter((order) => order.userId === userId).sort((a, b) => b.at.localeCompare(a.at));

service('MiraBrelService.redeem.QueryAddressService', { form: 'invoke', ...keysOf('exch_user_id') }, (ask) => {
  const [last] = ordersOf(ask.db, ownId(ask, 'exch_user_id'));
  return last ? addressRow(last) : {};
});

service(
  'MiraBrelService.redeem.SubmitGoodsOrderService',
  {
    form: 'invoke',
    ...keysOf(
      'reward_style_id exch_nums exch_sums clerk_id cnee cnee_tel cnee_addr cnee_province cnee_city cnee_area cnee_remark id reward_style_sprice exchange_sum',
    ),
  },
  (ask) => {
    const { db, text, number } = ask;
    const userId = ownId(ask, 'clerk_id');
    const prize = findPrize(db, text('reward_style_id'));
    const quantity = number('exch_nums');
    // A quantity below 1 must not pass: -2 of a prize for 100 would make the change +200 and give
    // gold instead of taking it.
    if (!Number.isInteger(quantity) || quantity < 1) throw new Refusal('兑换数量不正确');
    const gold = prize.gold * quantity;
    // The call repeats the entry, price and sum that the user saw. They must match the stored
    // prize, for example 300 * 2 = 600, so nobody pays a price other than the one shown. The gold
    // taken comes from the stored price.
    if (prize.entryId !== text('id') || prize.gold !== number('exchange_sum') || gold !== number('exch_sums')) {
      throw new Refusal('商品价格已变化，请重新下单');
    }
    // The district isn't among the required fields, so an address without cnee_area is accepted.
    if (['cnee', 'cnee_tel', 'cnee_province', 'cnee_city', 'cnee_addr'].some((name) => !text(name)))
      throw new Refusal('收货地址不完整');
    const no = `JB${day().replaceAll('-', '')}${db.newId()}`;
    // This throws when the gold doesn't suffice, so it has to come before the order is stored; the
    // other way round an unpaid order would remain.
    changeGold(db, { userId, reason: '', refId: no, change: -gold, remark: `兑换商品：${prize.name}` });
    db.prizeOrders.push({
      no,
      userId,
      prizeId: prize.id,
      at: now(),
      quantity,
      gold,
      shipped: false,
      shippedAt: '',
      courierNo: '',
      contact: text('cnee'),
      tel: text('cnee_tel'),
      province: text('cnee_province'),
      city: text('cnee_city'),
      district: text('cnee_area'),
      street: text('cnee_addr'),
    });
  },
);

/**
 * The prize is read unchecked, so a prize that has been ordered must stay in db.prizes.
 */
function orderRow(db: Database, order: PrizeOrder) {
  const prize = byId(db.prizes, order.prizeId)!;
  return {
    ORDER_NO: order.no,
    ORDER_DATE: order.at,
    STATE: order.shipped ? 1 : 0,
    REWARD_STYLE_IMG: prize.picture,
    REWARD_STYLE_NAME: prize.name,
    EXCH_SUMS: order.gold,
    EXCH_NUMS: order.quantity,
  };
}

service('MiraBrelService.redeem.QueryMyRedeemGoods', { form: 'invoke', ...keysOf('pageIndex pageSize exch_user_id') }, (ask) => {
  const { data, total } = ask.page(ordersOf(ask.db, ownId(ask, 'exch_user_id')));
  return { data: data.map((order) => orderRow(ask.db, order)), total };
});

service('MiraBrelService.redeem.QueryMyRedeemGoodsDetailService', { form: 'invoke', keys: 'order_no' }, ({ db, user, text }) => {
  // Another user's order gets the same refusal as an unknown number.
  const order = db.prizeOrders.find(({ no, userId }) => no === text('order_no') && userId === user.id);
  if (!order) throw new Refusal('没有找到该订单');
  // This answer uses upper-case names, so cnee_tel becomes CNEE_TEL.
  const address = Object.entries(addressRow(order)).map(([name, value]) => [name.toUpperCase(), value]);
  return {
    ...orderRow(db, order),
    ...Object.fromEntries(address),
    LOGISTICS_DATE: order.shippedAt,
    LOGISTICS_ID: order.courierNo,
  };
});
