/*
 * Registers the services behind the head of a member's page: the card, the detailed profile and
 * the history of card types. `memberOf` finds the member from the call and refuses if there is
 * none, and `billsOf` supplies the purchases. `cardRow` and `headerRow` build the two basic rows,
 * which the services extend or merge.
 */
import { salesAmong, purchases } from '../../../reports/figures';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { memberRow } from '../../rows';
import type { Member } from '../../tables/members';
import { levelChanges } from '../levels';
import { billsOf, billsOfYears, memberOf, usableCoupons } from '../member';
import { salesRow } from '../spending';

function cardRow(ask: Ask) {
  const member = memberOf(ask);
  // `purchases` groups by member, so the figures are picked out by id.
  return memberRow(ask.db, member, ask.user, purchases(billsOf(ask)).get(member.id));
}

service('keloBrelService.service_collection.CollectionQueryTwoService', { form: 'invoke', keys: 'vip_id' }, (ask) => [
  { ...cardRow(ask), total: usableCoupons(ask.db, memberOf(ask)) },
]);

service('MiraBrelService.Vip.QueryVipDetailService', { form: 'invoke', keys: 'vip_id' }, (ask) => {
  // The row is built once and its type name is repeated as `card_type`, so both keys agree.
  const row = cardRow(ask);
  return [{ ...row, card_type: row.viptype_name, discount_coupon: usableCoupons(ask.db, memberOf(ask)) }];
});

const sexes: Record<string, string> = { 0: '未知', 1: '男', 2: '女' };

/** The average number of days between two purchases. */
function rhythm(days: string[]): number {
  // Several purchases on one day count once. The divisor is a tenth of a day in milliseconds,
  // which leaves one decimal after rounding: purchases on the 1st, 4th and 8th span 7 days, 70
  // tenths over 2 gaps make 35, and the result is 3.5. Fewer than two dates give 0.
  const dates = [...new Set(days)].sort().map((date) => new Date(date).getTime());
  return dates.length < 2 ? 0 : Math.round((dates.at(-1)! - dates[0]!) / 8640000 / (dates.length - 1)) / 10;
}

/** "今天生日", or the number of days until the birthday; "" when it is more than a month away. */
function birthdayNotice({ birthday }: Member): string {
  // The position in the list is the number of days ahead, from 0 for today to 30. Only month and
  // day are compared, so the year of birth plays no part.
  const ahead = Array.from({ length: 31 }, (_, days) => day(days).slice(5)).indexOf(birthday.slice(5));
  return ahead < 0 ? '' : ahead ? `${ahead}天后生日` : '今天生日';
}

function headerRow(ask: Ask) {
  const { db } = ask;
  const member = memberOf(ask);
  const bills = billsOf(ask);
  const { bill_fsums, kdj } = salesRow(bills);
  const days = salesAmong(bills).map(({ soldAt }) => soldAt.slice(0, 10));
  const { name, mobile, photo, birthday, address, openId, email, jobCode } = member;
  // `vip_data_wzd` is the percentage of these eight fields that are filled in: six of eight give
  // 75.
  const known = [name, mobile, photo, birthday, address, openId, email, jobCode];
  return {
    vip_name: name,
    vip_retail_sums: bill_fsums,
    kdj,
    vip_score: member.points,
    total: usableCoupons(db, member),
    average_rate: rhythm(days),
    year_average_rate: rhythm(days.filter((date) => date >= day(-365))),
    birMsg: birthdayNotice(member),
    extend_clerk: byId(db.users, member.clerkId)?.name ?? '',
    create_date: member.joinedOn,
    viptype_id: member.cardTypeId,
    viptype_name: byId(db.cardTypes, member.cardTypeId)?.name ?? '',
    sex: sexes[member.sex],
    vip_data_wzd: (known.filter(Boolean).length * 100) / known.length,
    care_state: db.yearCareRecords.some(({ memberId }) => memberId === member.id) ? 1 : 0,
  };
}

service('keloBrelService.service.vip.QueryVipDetailMessageService', { form: 'invoke', keys: 'vip_id depot_id?' }, (ask) => [
  headerRow(ask),
]);

service('mira-service-mobile/api/mobile/vip/sub/detail', { form: 'microservice', keys: 'date vipId depotId' }, (ask) => {
  const { card_id, vip_age } = cardRow(ask);
  // The order of the spreads matters: `salesRow` comes after the header, so its `kdj` for the
  // chosen years replaces the one for all years, while `vip_retail_sums` still covers all bills.
  return [{ ...headerRow(ask), ...salesRow(billsOfYears(ask)), card_id, vip_age }];
});

service('MiraBrelService.Vip.QueryVipCardTypeChangeService', { form: 'invoke', keys: 'pageIndex pageSize vip_id' }, (ask) =>
  ask.page(levelChanges(ask)),
);
