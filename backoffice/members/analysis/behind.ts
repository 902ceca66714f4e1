import { maySee } from '../../stores/staff';
import { firstSale } from '../../cashier/bills/open';
import type { Bill } from '../../cashier/tables/selling';
import { figures, groupBills, round, salesAmong } from '../../reports/figures';
import { visibleStores } from '../../server/ask';
import type { Database } from '../../server/database';
import { dayText } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, type Ask } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import type { CardType, Member } from '../tables/members';

/** A member counts as lost after this many days without a purchase. */
const daysUntilLost = 180;

/** The store that a call names; without one, all stores that the user may see. */
export function storesAsked(ask: Ask): Store[] {
  const { db, user, text } = ask;
  const named = byId(db.stores, text('depot_id'));
  if (named && !maySee(ask, named.id)) throw new Refusal('没有权限查看该店铺');
  return named ? [named] : visibleStores(db, user);
}

const amountOf = (bills: Bill[]) => figures(bills).amount;

function lostOn(bills: Bill[]): string {
  const last = salesAmong(bills).at(-1)?.soldAt.slice(0, 10);
  if (!last) return '';
  const [year, month, date] = last.split('-').map(Number);
  return dayText(new Date(year!, month! - 1, date! + daysUntilLost));
}

/** The days on which purchases earned the member a better card, up to the member's present card. */
function upgrades(cardTypes: CardType[], { cardTypeId }: Member, bills: Bill[]): string[] {
  const held = cardTypes.findIndex(({ id }) => id === cardTypeId);
  let [spent, level] = [0, 0];
  return bills
    .filter((bill) => {
      spent += amountOf([bill]);
      const former = level;
      while (level < held && spent >= cardTypes[level + 1]!.from) level++;
      return level > former;
    })
    .map(({ soldAt }) => soldAt);
}

interface Asked {
  db: Database;
  during: Ask['during'];
  member: Member;
  /** `bills` are all purchases and returns of the member, the earliest first; `now` are those in the asked stores and period. */
  bills: Bill[];
  now: Bill[];
  /** The months of the period, as "03". */
  months: Set<string>;
}

/** A member's value for a figure, such as an amount; false when the member doesn't count for it. */
type Measure = (asked: Asked) => number | false;

/** A member who has returned everything has bought nothing, and doesn't count. */
const spent = (bills: Bill[]) => amountOf(bills) || false;

/** The figures by `data_type`. Figures of purchases count for the store that sold, all others for the member's own store. */
const ofPurchases: Record<string, Measure> = {
  1: ({ db, bills, now }) => spent(now.filter((bill) => firstSale(db, bill) !== bills[0])),
  4: ({ now }) => spent(now),
  7: ({ member, now, months }) => months.has(member.birthday.slice(5, 7)) && spent(now),
};
const ofMembers: Record<string, (asked: Asked) => boolean> = {
  2: ({ db, during, member, bills }) => upgrades(db.cardTypes, member, bills).some(during),
  3: ({ during, bills }) => during(lostOn(bills)),
  5: ({ during, member }) => during(member.joinedOn),
  6: ({ during, bills }) => during(salesAmong(bills)[0]?.soldAt ?? ''),
};

export function monthsOf({ begin, end }: Ask['period']): Set<string> {
  const months = new Set<string>();
  const [year, month] = begin.split('-').map(Number);
  for (let at = 0; at < 12; at++) {
    const first = dayText(new Date(year!, month! - 1 + at, 1));
    if (first.slice(0, 7) <= end.slice(0, 7)) months.add(first.slice(5, 7));
  }
  return months;
}

/** The members who count for a figure in the call's period and these stores, each with her value. */
export function membersBehind({ db, during, period }: Ask, kind: string, stores: Store[]): Map<Member, number> {
  const ids = new Set(stores.map(({ id }) => id));
  const histories = groupBills(
    db.bills.filter(({ state }) => state === 'settled'),
    ({ memberId }) => memberId,
  );
  const months = monthsOf(period);
  const found = new Map<Member, number>();
  for (const member of db.members) {
    const bills = (histories.get(member.id) ?? []).sort((a, b) => a.soldAt.localeCompare(b.soldAt));
    const now = bills.filter(({ storeId, soldAt }) => ids.has(storeId) && during(soldAt));
    const asked = { db, during, member, bills, now, months };
    const value = ofPurchases[kind]?.(asked) ?? (ids.has(member.storeId) && ofMembers[kind]?.(asked) ? 1 : false);
    if (value !== false) found.set(member, value);
  }
  return found;
}

export const share = (value: number, of: number) => (of ? round((value * 100) / of) : 0);

export const sumOf = (behind: [Member, number][]) => round(behind.reduce((total, [, value]) => total + value, 0));

/** The values of these members by the type of their card, as a sum and in percent. */
export function byCardType(db: Database, behind: [Member, number][]) {
  return db.cardTypes.flatMap(({ id, name }) => {
    const own = behind.filter(([{ cardTypeId }]) => cardTypeId === id);
    return own.length ? { id, name, value: sumOf(own), share: share(sumOf(own), sumOf(behind)), people: own.length } : [];
  });
}
