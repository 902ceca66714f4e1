/*
 * Answers the analysis pages that compare the clerks of one store: members by card type, growth of
 * membership, and the list of members behind a number. The counts and the list both come from
 * `membersOf`, so a number and the list that opens from it follow the same rules. It starts from
 * the store's clerks, takes their members who had joined by the end of the period, and narrows
 * them by card type or by a figure of `membersBehind`. The handlers then divide the result among
 * the clerks.
 */
import type { User } from '../../../clerks/tables/people';
import { Refusal, service, type Ask } from '../../../server/service';
import { isFound, listed, pageOf } from '../../list/listing';
import type { Member } from '../../tables/members';
import { membersBehind, storesAsked } from '../behind';
import { rowOf } from './dashboard';

const path = 'mira-service-mobile/api/mobile/analyse/query';

/** The clerks who work in the store, and those who have left but still have members. */
function clerksOf({ db }: Ask, storeId: string): User[] {
  // Only members of this store keep a departed clerk in the table. Without them, her members would
  // belong to no row, as `membersOf` counts only members of these clerks.
  const busy = new Set(db.members.filter((member) => member.storeId === storeId).map(({ clerkId }) => clerkId));
  return db.users.filter((user) => user.storeId === storeId && (!user.hasLeft || busy.has(user.id)));
}

/**
 * These tables are about a single store. When the call names none, the first store that the user
 * may see is taken.
 */
function storeOf(ask: Ask) {
  const [store] = storesAsked(ask);
  if (!store) throw new Refusal('店铺不存在');
  return store;
}

/** The members of the store's clerks who count for a figure. `name` is the id of a card type, or the name of a column. */
function membersOf(ask: Ask, name: string): Member[] {
  const { db, period } = ask;
  const store = storeOf(ask);
  const clerks = new Set(clerksOf(ask, store.id).map(({ id }) => id));
  // Days compare as text. A member who joined after the period is left out of each column, even if
  // she is active today.
  const own = db.members.filter(
    ({ storeId, clerkId, joinedOn }) => storeId === store.id && clerks.has(clerkId) && joinedOn <= period.end,
  );
  // `membersBehind` keys its map by the member objects of `db.members`, so `has` works by
  // identity. Filtering `own` also drops members without one of the listed clerks.
  const behind = (kind: string) => {
    const found = membersBehind(ask, kind, [store]);
    return own.filter((member) => found.has(member));
  };
  // The columns are functions so that only the one asked for is worked out; `membersBehind` groups
  // all settled bills on each call.
  const columns: Record<string, () => Member[]> = {
    SUMMARYCOUNT: () => own.filter(({ active }) => active),
    CREATECOUNT: () => behind('5'),
    ACTIVATIONCOUNT: () => behind('6'),
    LOSECOUNT: () => behind('3'),
    // The growth is new members less lost ones, so both kinds stand behind it.
    NETGROWTH: () => [...new Set([...behind('5'), ...behind('3')])],
  };
  // A name that is no column is taken as the id of a card type. An unknown id gives an empty list,
  // not a refusal.
  return columns[name]?.() ?? own.filter(({ cardTypeId }) => cardTypeId === name);
}

/** An answer with further fields beside the rows. */
const reply = (data: object[], more: object) => Response.json({ success: true, data, total: data.length, ...more });

service(`${path}/grade`, { form: 'microservice GET', keys: 'pageIndex pageSize orderBy? isDesc? date depotId' }, (ask) => {
  const { db, text } = ask;
  const cards = db.cardTypes.map(({ id, name }) => ({ id, name, members: membersOf(ask, id) }));
  // Counts within the lists already made for `cards`, so sorting and filling the rows don't search
  // the members again. An unknown card type counts as 0.
  const countOf = (id: string, clerk: User) =>
    cards.find((card) => card.id === id)?.members.filter(({ clerkId }) => clerkId === clerk.id).length ?? 0;
  const clerks = clerksOf(ask, storeOf(ask).id);
  const by = text('orderBy');
  // The sortable columns are the card types, so the one measure offered is keyed by the id that
  // the call sent. Without `orderBy` the clerks keep the order of the table.
  const sorted = by ? ask.sorted(clerks, { [by]: (clerk) => countOf(by, clerk) }) : clerks;
  // The base for `rate`, which is a percentage with one decimal: 1 of 3 members gives 333 / 10 =
  // 33.3. Three such shares add up to 99.9. With no members the rate is 0, which avoids dividing
  // by zero.
  const all = cards.reduce((sum, { members }) => sum + members.length, 0);
  return reply(
    sorted.map((clerk) => ({
      USER_NAME: clerk.name,
      LIST: cards.map(({ id, name }) => ({
        VIPTYPE_ID: id,
        VIPTYPE_NAME: name,
        CLERKID: clerk.id,
        NUMS: countOf(id, clerk),
      })),
    })),
    {
      SUMMARY: cards.map(({ id, name, members }) => ({
        viptype_id: id,
        viptype_name: name,
        nums: members.length,
        rate: all ? Math.round((members.length * 1000) / all) / 10 : 0,
      })),
    },
  );
});

service(
  `${path}/netgrowth`,
  { form: 'microservice GET', keys: 'pageIndex pageSize orderBy isDesc date depotId queryState' },
  (ask) => {
    const names = ['SUMMARYCOUNT', 'CREATECOUNT', 'ACTIVATIONCOUNT', 'LOSECOUNT'] as const;
    // One list for each name, in the order of `names`; the destructuring in the rows relies on
    // that order.
    const behind = names.map((name) => membersOf(ask, name));
    // Empty shows all clerks, "1" those who are enabled and still employed, and another value
    // those who are disabled or have left.
    const state = ask.text('queryState');
    const rows = clerksOf(ask, storeOf(ask).id)
      .filter(({ enabled, hasLeft }) => !state || (enabled && !hasLeft) === (state === '1'))
      .map(({ id, name }) => {
        // With 2 new and 3 lost members the clerk's growth is -1. A member who joined and was lost
        // in the same period adds to both counts and cancels out.
        const [valid, created, activated, lost] = behind.map((members) => members.filter(({ clerkId }) => clerkId === id).length);
        return {
          USER_NAME: name,
          CLERKID: id,
          SUMMARYCOUNT: valid!,
          CREATECOUNT: created!,
          ACTIVATIONCOUNT: activated!,
          LOSECOUNT: lost!,
          NETGROWTH: created! - lost!,
        };
      });
    // The keys are the numbers by which the call names the column to sort by.
    const sorted = ask.sorted(rows, {
      1: (row) => row.SUMMARYCOUNT,
      2: (row) => row.CREATECOUNT,
      3: (row) => row.ACTIVATIONCOUNT,
      4: (row) => row.LOSECOUNT,
      5: (row) => row.NETGROWTH,
    });
    // Adds up the rows that `queryState` has let through, so the totals match the table shown and
    // not the whole store.
    const sum = (name: (typeof names)[number] | 'NETGROWTH') => rows.reduce((total, row) => total + row[name], 0);
    return reply(sorted, {
      summary: {
        SUMMARYTOTAL: sum('SUMMARYCOUNT'),
        CREATETOTAL: sum('CREATECOUNT'),
        ACTIVATIONTOTAL: sum('ACTIVATIONCOUNT'),
        LOSETOTAL: sum('LOSECOUNT'),
        NETGROWTHTOTAL: sum('NETGROWTH'),
      },
    });
  },
);

service(
  `${path}/sub`,
  { form: 'microservice GET', keys: 'pageIndex pageSize user_id depotId clerkId date qryName search' },
  (ask) => {
    const { db, text } = ask;
    const clerk = text('clerkId');
    // "-2" stands for all clerks. `membersOf` has already limited the members to clerks of the
    // store, so this doesn't widen the list beyond it.
    const members = membersOf(ask, text('qryName')).filter(
      (member) => (clerk === '-2' || member.clerkId === clerk) && isFound(ask, member),
    );
    // Shows whether the member's own clerk follows her, not whether the caller does. Following her from this list counts for that
    // clerk too.
    return pageOf(ask, listed(db, members), (asked, member) => ({
      ...rowOf(asked, member),
      concern: member.followerIds.includes(member.clerkId || ask.user.id) ? '0' : '-1',
    }));
  },
);
