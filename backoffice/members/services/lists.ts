import { day } from '../../server/days';
import { noPurchases, purchases, type Purchases } from '../../reports/figures';
import type { Member } from '../tables/members';
import { memberRow } from '../rows';
import { service, type Ask } from '../../server/service';

/** Whether the birthday comes round within so many days. */
const hasBirthday = ({ birthday }: Member, days: number) =>
  Array.from({ length: days + 1 }, (_, ahead) => day(ahead).slice(5)).includes(birthday.slice(5));

type Test = (member: Member, bought: Purchases, ask: Ask) => boolean;

/** What members can be asked for, by the number that the call names. */
export const conditions: { name: string; test: Test }[] = [
  { name: '全部会员', test: () => true },
  { name: '我关注的', test: (member, _, { user }) => member.followerIds.includes(user.id) },
  { name: '近30天生日', test: (member) => hasBirthday(member, 30) },
  { name: '近30天消费', test: (_, { last }) => last >= day(-30) },
  { name: '90天未消费', test: (_, { last }) => last < day(-90) },
  { name: '本月生日', test: ({ birthday }) => birthday.slice(5, 7) === day().slice(5, 7) },
  // Nobody has drawn up a plan yet.
  { name: '回访计划', test: () => false },
  { name: '接触计划', test: () => false },
];

/** A page of the clerk's members in a store, in one of the orders that the call may ask for. */
function page(ask: Ask, test: Test, orders: Record<string, (member: Member, bought: Purchases) => string | number>) {
  const { db, store, text, user } = ask;
  const all = purchases(db.bills);
  const bought = ({ id }: Member) => all.get(id) ?? noPurchases;
  const [clerkId, cardTypeId] = [text('vip_extend_id'), text('vip_card_id')];
  const found = db.members.filter(
    (member) =>
      member.storeId === store?.id &&
      (!clerkId || member.clerkId === clerkId) &&
      (!cardTypeId || member.cardTypeId === cardTypeId) &&
      ask.matches(member.name, member.mobile, member.cardNo) &&
      test(member, bought(member), ask),
  );
  const columns = Object.entries(orders).map(
    ([code, value]) => [code, (member: Member) => value(member, bought(member))] as const,
  );
  const { data, total } = ask.page(ask.sorted(found, Object.fromEntries(columns)));
  return {
    data: data.map((member) => ({
      ...memberRow(db, member, user, bought(member)),
      discount_coupon: 0,
      VIP_NOTICES: [...(hasBirthday(member, 7) ? ['即将生日'] : []), ...(bought(member).last < day(-180) ? ['久未到店'] : [])],
    })),
    total,
  };
}

service(
  'keloBrelService.service.vip.VipHomePageQueryService',
  {
    form: 'invoke',
    keys: 'pageindex pagesize query_type paramName vip_extend_id depot_id order_by? order_type? vip_card_id? role_id? timetype?',
  },
  (ask) =>
    page(ask, (conditions[ask.number('query_type')] ?? conditions[0]!).test, {
      '0': (_, { last }) => last,
      '1': ({ r, f, i, m }) => r + f + i + m,
      '2': ({ cardIssuedOn }) => cardIssuedOn,
    }),
);

service('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', { form: 'invoke', keys: '' }, () =>
  conditions.map(({ name }, code) => ({ ITEM_ID: code, ITEM_VALUE: name })),
);

service('keloBrelService.service.vip.VipCardSelectQueryService', { form: 'invoke', keys: 'depot_id clerk_id' }, ({ db }) =>
  db.cardTypes.map(({ id, name }) => ({ viptype_id: id, viptype_name: name })),
);
