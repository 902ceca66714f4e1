import { tabQuery } from '../../keys';
import { visibleStores } from '../../../server/ask';
import { day } from '../../../server/days';
import { noPurchases, purchases, type Purchases } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import type { Member } from '../../tables/members';
import { managerRole } from '../../../clerks/tables/people';
import { memberRow } from '../../rows';
import { Refusal, service, type Ask } from '../../../server/service';

type Test = (member: Member, bought: Purchases, ask: Ask) => boolean;

/** Clerks see the members whom they look after, others those of their stores. */
function audience({ db, store, user }: Ask): Member[] {
  const isClerk = user.type === '2' && !user.roleIds.includes(managerRole);
  const stores = new Set((store ? [store] : visibleStores(db, user)).map(({ id }) => id));
  return db.members.filter((member) => stores.has(member.storeId) && (!isClerk || member.clerkId === user.id));
}

const isBornIn =
  (month: string): Test =>
  ({ birthday }) =>
    birthday.slice(5, 7) === month.slice(5, 7);
const isBornWithin = (days: number): Test => {
  const dates = Array.from({ length: days + 1 }, (_, ahead) => day(ahead).slice(5));
  return ({ birthday }) => dates.includes(birthday.slice(5));
};
const boughtWithin =
  (days: number): Test =>
  (_, { last }) =>
    last >= day(-days);
const not =
  (test: Test): Test =>
  (...given) =>
    !test(...given);
const follows: Test = ({ followerIds }, _, { user }) => followerIds.includes(user.id);

/** Kinds of members, by `query_type` and `query_type_sub`. Nobody has drawn up a plan yet, which 6 to 9 are about. */
const kinds = (): Record<string, Test[]> => ({
  0: [() => true],
  1: [follows, not(follows)],
  2: [isBornIn(day()), isBornWithin(30), isBornWithin(0)],
  3: [boughtWithin(30), boughtWithin(90), boughtWithin(180)],
  4: [not(boughtWithin(180)), not(boughtWithin(90)), not(boughtWithin(30))],
  5: [isBornIn(day())],
});

const testOf = (ask: Ask): Test => kinds()[ask.text('query_type') || '0']?.[ask.number('query_type_sub')] ?? (() => false);

/** Whether the value lies between `name` + "_beg" and `name` + "_end", as far as they are given. */
function isWithin<Value extends string | number>({ text }: Ask, name: string, value: Value): boolean {
  const read = (end: string) => (end && typeof value === 'number' ? Number(end) : end) as Value | '';
  const [from, to] = [read(text(`${name}_beg`)), read(text(`${name}_end`))];
  const [isAfter, isBefore] = [from === '' || value >= from, to === '' || value <= to];
  // Birthdays from December to January
  return from !== '' && to !== '' && from > to ? isAfter || isBefore : isAfter && isBefore;
}

/** What the filter panel asks for. */
function filterOf(ask: Ask): Test {
  const { db, text, list } = ask;
  const isGiven = (name: string, value: boolean) => !text(name) || (text(name) === '1') === value;
  const during = new Set(
    db.bills.filter(({ soldAt }) => isWithin(ask, 'lastconsume', soldAt.slice(0, 10))).map(({ memberId }) => memberId),
  );
  const hasSpan = Boolean(text('lastconsume_beg') || text('lastconsume_end'));
  const hasYear = Boolean(text('buy_sums_beg') || text('buy_sums_end'));
  const year = hasYear ? purchases(db.bills.filter(({ soldAt }) => soldAt >= day(-365))) : undefined;
  const types = list('vip_type_ids');
  const thisYear = new Date().getFullYear();
  return (member, { amount }) =>
    (!types.length || types.includes(member.cardTypeId)) &&
    isWithin(ask, 'age', thisYear - Number(member.birthday.slice(0, 4))) &&
    isWithin(ask, 'birthday', member.birthday.slice(5)) &&
    (!hasSpan || during.has(member.id) === (text('isNotBuy') !== '0')) &&
    isWithin(ask, 'score', member.points) &&
    isWithin(ask, 'sellsum', amount) &&
    // Nobody has been given a coupon yet.
    text('have_coupon') !== '1' &&
    (!text('sex') || text('sex') === member.sex) &&
    isGiven('vip_state', member.active) &&
    isWithin(ask, 'activation_date', member.cardIssuedOn) &&
    // Cards are good for ever.
    isWithin(ask, 'vip_lose_date', '9999-12-31') &&
    (!year || isWithin(ask, 'buy_sums', year.get(member.id)?.amount ?? 0)) &&
    isGiven('binding_wechart', member.openId !== '');
}

const notices = (member: Member, { last }: Purchases, ask: Ask) => [
  ...(isBornWithin(7)(member, noPurchases, ask) ? ['即将生日'] : []),
  ...(last && last < day(-180) ? ['久未到店'] : []),
];

service('keloBrelService.service.vip.VipNewHomePageQueryService', { form: 'invoke', keys: `${tabQuery} role_id?` }, (ask) => {
  const { db, user } = ask;
  const all = purchases(db.bills);
  const bought = ({ id }: Member) => all.get(id) ?? noPurchases;
  const [isKind, isFiltered] = [testOf(ask), filterOf(ask)];
  const found = audience(ask).filter(
    (member) =>
      ask.matches(member.name, member.mobile, member.cardNo) &&
      isKind(member, bought(member), ask) &&
      isFiltered(member, bought(member), ask),
  );
  const { data, total } = ask.page(
    ask.sorted(found, {
      0: (member) => bought(member).last,
      1: (member) => bought(member).amount,
      2: (member) => member.points,
      3: (member) => member.joinedOn,
    }),
  );
  return {
    data: data.map((member) => ({
      ...memberRow(db, member, user, bought(member)),
      VIP_NOTICES: notices(member, bought(member), ask),
    })),
    total,
  };
});

service(
  'keloBrelService.service.vip.QueryVipHomePageNumsService',
  { form: 'invoke', keys: 'depot_id vip_extend_id menu_type query_type query_type_sub role_id?' },
  (ask) => {
    const bought = purchases(ask.db.bills);
    const isKind = testOf(ask);
    return audience(ask).filter((member) => isKind(member, bought.get(member.id) ?? noPurchases, ask)).length;
  },
);

service('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort', { form: 'invoke', keys: '' }, () =>
  ['最近消费', '累计消费', '积分', '入会时间'].map((sort_name, code) => ({ sort_code: String(code), sort_name, sort_type: '1' })),
);

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_SendMsgId',
  { form: 'invoke', keys: 'user_id user_name' },
  ({ db, user }) => {
    let message = db.groupMessages.find(({ userId, sentAt }) => userId === user.id && !sentAt);
    if (!message) db.groupMessages.push((message = { id: db.newId(), userId: user.id, memberIds: [], sentAt: '' }));
    return [{ MSG_ID: message.id }];
  },
);

function waitingMessage({ db, text }: Ask) {
  const message = byId(db.groupMessages, text('msg_id'));
  if (!message || message.sentAt) throw new Refusal('待发短信不存在');
  return message;
}

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_SendMsgVipList',
  { form: 'invoke', keys: 'msg_id vip_id_list' },
  (ask) => {
    waitingMessage(ask).memberIds = ask.list('vip_id_list');
  },
);

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_SendMsgVipByCond',
  { form: 'invoke', keys: 'msg_id clerk_id cond keyf_word' },
  (ask) => {
    const bought = purchases(ask.db.bills);
    const isKind = kinds()[ask.text('cond') || '0']?.[0] ?? (() => false);
    waitingMessage(ask).memberIds = audience(ask)
      .filter(
        (member) =>
          ask.matches(member.name, member.mobile, member.cardNo) && isKind(member, bought.get(member.id) ?? noPurchases, ask),
      )
      .map(({ id }) => id);
  },
);
