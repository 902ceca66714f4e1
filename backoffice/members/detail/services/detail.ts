/*
 * Answers the calls behind the tabs of one member: headline figures, wardrobe, suggested goods and
 * the care log. A handler that needs the member starts with memberOf, which ends the call with a
 * refusal if there is no match, and then narrows the bills with billsOf. The lists are built in
 * full and handed to ask.page, and only the page that comes back is turned into rows. Tags and
 * remarks answer with fixed empty lists.
 */
import { day } from '../../../server/days';
import { noPurchases, purchases, round } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import type { Member } from '../../tables/members';
import { memberRow } from '../../rows';
import { skuRow } from '../../../goods/rows';
import { Refusal, service, type Ask } from '../../../server/service';
import { findMember } from '../../services/members';

/** What every tab below a member's figures sends. */
const ofTab = 'vip_id dict_group_id pageSize pageIndex';

/**
 * The key may be an id, a card number or a mobile number, because findMember accepts all three.
 * Later steps therefore have to compare with member.id and not with the text that was sent.
 */
function memberOf({ db, text }: Ask): Member {
  const member = findMember(db, text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  return member;
}

/**
 * Bills in any state other than "settled" count neither for the figures nor for the wardrobe. The
 * filter returns a new array, so callers may sort it without reordering db.bills.
 */
const billsOf = ({ db }: Ask, { id }: Member) => db.bills.filter(({ memberId, state }) => memberId === id && state === 'settled');

service('keloBrelService.service_collection.CollectionQueryTwoService', { form: 'invoke', keys: 'vip_id' }, (ask) => {
  const member = memberOf(ask);
  // Nobody has been given a coupon yet.
  return [{ ...memberRow(ask.db, member, ask.user, purchases(billsOf(ask, member)).get(member.id)), total: 0 }];
});

const sexes: Record<string, string> = { 0: '未知', 1: '男', 2: '女' };

/** Days between purchases, on average. */
function rhythm(days: string[]): number {
  // Several purchases on one day count once. The divisor 8640000 is a tenth of a day in
  // milliseconds, so rounding before the final division by 10 keeps one decimal: the 1st, 4th and
  // 8th of a month span 70 tenths over 2 gaps, which gives 35 and then 3.5. Fewer than two dates
  // have no gap and give 0.
  const dates = [...new Set(days)].sort().map((date) => new Date(date).getTime());
  return dates.length < 2 ? 0 : Math.round((dates.at(-1)! - dates[0]!) / 8640000 / (dates.length - 1)) / 10;
}

/** "今天生日", or in how many days; "" when it is more than a month away. */
function birthdayNotice({ birthday }: Member): string {
  // Compares month and day only, over today and the next 30 days. The position in the list is the
  // number of days ahead, so 0 means today and -1 means no match.
  const ahead = Array.from({ length: 31 }, (_, days) => day(days).slice(5)).indexOf(birthday.slice(5));
  return ahead < 0 ? '' : ahead ? `${ahead}天后生日` : '今天生日';
}

service('keloBrelService.service.vip.QueryVipDetailMessageService', { form: 'invoke', keys: 'vip_id depot_id?' }, (ask) => {
  const { db } = ask;
  const member = memberOf(ask);
  const bills = billsOf(ask, member);
  // A member without bills has no entry in the map. The count of noPurchases then leads to an
  // average bill of 0 below instead of a division by zero.
  const { amount, count } = purchases(bills).get(member.id) ?? noPurchases;
  const days = bills.map(({ soldAt }) => soldAt.slice(0, 10));
  // The share of these fields that are filled in becomes vip_data_wzd: 6 of 8 give 75. Adding a
  // field here lowers the percentage of everyone who lacks it.
  const known = [
    member.name,
    member.mobile,
    member.photo,
    member.birthday,
    member.address,
    member.openId,
    member.email,
    member.jobCode,
  ];
  return [
    {
      vip_retail_sums: round(amount),
      kdj: count ? round(amount / count) : 0,
      vip_score: member.points,
      total: 0,
      average_rate: rhythm(days),
      year_average_rate: rhythm(days.filter((date) => date >= day(-365))),
      birMsg: birthdayNotice(member),
      extend_clerk: byId(db.users, member.clerkId)?.name ?? '',
      create_date: member.joinedOn,
      viptype_id: member.cardTypeId,
      viptype_name: byId(db.cardTypes, member.cardTypeId)?.name ?? '',
      sex: sexes[member.sex],
      vip_data_wzd: (known.filter(Boolean).length * 100) / known.length,
      care_state: 0,
    },
  ];
});

/** What the member has bought and kept, the latest first. */
service('keloBrelService.service.vip.VipWardrobeService', { form: 'invoke', keys: `${ofTab} vip_code vipId` }, (ask) => {
  const { db, user } = ask;
  const lines = billsOf(ask, memberOf(ask))
    .sort((a, b) => (a.soldAt < b.soldAt ? 1 : -1))
    .flatMap(({ soldAt, lines: sold }) => sold.filter(({ isReturn }) => !isReturn).map((line) => ({ soldAt, line })));
  // Paging comes after the bills are flattened, so page size and total count sold lines, not
  // bills.
  const { data, total } = ask.page(lines);
  return {
    data: data.map(({ soldAt, line }) => ({
      ...skuRow(db, byId(db.skus, line.skuId)!, user),
      bill_create_date: soldAt.slice(0, 10),
      billsub_sprice: line.price,
      billsub_nums: line.quantity,
    })),
    total,
  };
});

/** Goods of the store for the member's sex that are not in the wardrobe yet. */
service('com.kelo.app.service.vip.ChooseForVipDaoService', { form: 'invoke', keys: ofTab }, (ask) => {
  const { db, user } = ask;
  const member = memberOf(ask);
  // Ownership is compared by style, so another colour or size of something already bought isn't
  // suggested either.
  const owned = new Set(billsOf(ask, member).flatMap(({ lines }) => lines.map(({ skuId }) => byId(db.skus, skuId)!.styleId)));
  const inStore = new Set<string>();
  for (const { storeId, free, skuId } of db.stock) {
    const sku = byId(db.skus, skuId)!;
    // The set holds colours of a style, so five sizes in stock still make one suggestion.
    if (storeId === member.storeId && free > 0 && !owned.has(sku.styleId)) inStore.add(sku.styleColorId);
  }
  const { data, total } = ask.page(
    [...inStore].filter((id) => byId(db.styles, byId(db.styleColors, id)!.styleId)!.sexCode === member.sex),
  );
  return {
    data: data.map((id) =>
      skuRow(
        db,
        db.skus.find(({ styleColorId }) => styleColorId === id)!,
        user,
      ),
    ),
    total,
  };
});

// Nobody has tagged a member yet, and nobody is in the care that lasts a year.
service('com.kelo.app.service.vip.QeryVipLableListService', { form: 'invoke', keys: ofTab }, () => ({ data: [], total: 0 }));
service('keloBrelService.service.vip.QueryVipRemarksService', { form: 'invoke', keys: `${ofTab} maintain_type?` }, () => ({
  data: [],
  total: 0,
}));

service(
  'keloBrelService.vipMaintain.QueryVipMaintainRecordListService',
  { form: 'invoke', keys: `${ofTab} maintain_type` },
  (ask) => {
    const { db } = ask;
    const { id } = memberOf(ask);
    // Records without a doneAt are left out, since the tab shows only care that has been carried
    // out.
    const done = db.careRecords
      .filter(({ memberId, doneAt }) => memberId === id && doneAt)
      .sort((a, b) => (a.doneAt < b.doneAt ? 1 : -1));
    const { data, total } = ask.page(done);
    return {
      data: data.map(({ clerkId, way, content, doneAt }) => {
        const clerk = byId(db.users, clerkId);
        return {
          clerk_name: clerk?.name ?? '',
          clerk_img: clerk?.photo ?? '',
          wh_type: way,
          wh_content: content,
          wh_time: doneAt,
        };
      }),
      total,
    };
  },
);
