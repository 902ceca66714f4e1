import type { User } from '../clerks/tables/people';
import { workplacesOf } from '../home/workplaces';
import { findMember } from '../members/find';
import type { Member } from '../members/tables/members';
import type { Database } from './database';
import { type Keys, readJson, readList } from './keys';
import { byId } from './lookup';
import { type Ask, Refusal, type Takes } from './service';

export type Caller = Pick<Ask, 'db' | 'user'>;

/** Staff work for the stores that they may switch to, managers and head office for those in their charge. */
export function worksFor({ db, user }: Caller, storeId: string): boolean {
  if (user.type === '2') return isStaffOf({ db, user }, storeId);
  const store = byId(db.stores, storeId);
  return store !== undefined && (user.type !== '1' || user.companyIds.includes(store.companyId));
}

/** Whether she does a clerk's work there: at home, or where she helps out. */
export const isStaffOf = ({ db, user }: Caller, storeId: string): boolean =>
  workplacesOf(db, user).some(({ id }) => id === storeId);

/** The stores of one company share their members. */
export function serves(caller: Caller, { storeId }: Member): boolean {
  const { db } = caller;
  const companyId = byId(db.stores, storeId)?.companyId;
  return db.stores.some((store) => store.companyId === companyId && worksFor(caller, store.id));
}

/** Oneself and the staff of the stores for which one works. Only head office knows its own people. */
const worksWith = (caller: Caller, { id, storeId }: User): boolean =>
  id === caller.user.id || caller.user.type === '0' || worksFor(caller, storeId);

/** What tells whose a record is. A store's record is for all who work there, also where it names a member. */
interface Owned {
  storeId?: string;
  fromStoreId?: string;
  toStoreId?: string;
  memberId?: string;
  userId?: string;
  clerkId?: string;
}

function isFor(caller: Caller, { storeId, fromStoreId, toStoreId, memberId, userId, clerkId }: Owned): boolean {
  const { db, user } = caller;
  if (user.id === userId || user.id === clerkId) return true;
  const storeIds = [storeId, fromStoreId, toStoreId].filter((id) => id !== undefined);
  if (storeIds.length) return storeIds.some((id) => worksFor(caller, id));
  const member = byId(db.members, memberId ?? '');
  if (member) return serves(caller, member);
  const person = byId(db.users, userId ?? clerkId ?? '');
  return Boolean(person && worksWith(caller, person));
}

function isRowFor(caller: Caller, table: OwnedTable, id: string): boolean {
  const row = byId<{ id: string } & Owned>(caller.db[table], id);
  return !row || isFor(caller, row);
}

type Row = { id: string } & (
  | { storeId: string }
  | { fromStoreId: string }
  | { memberId: string }
  | { userId: string }
  | { clerkId: string }
);

/** The tables whose rows tell by themselves whose they are. */
type OwnedTable = { [Table in keyof Database]: Database[Table] extends Row[] ? Table : never }[keyof Database];

/** Distributors sell for the store that they choose. */
export const sellsFor = (caller: Caller, storeId: string): boolean =>
  worksFor(caller, storeId) ||
  caller.db.identities.some(({ userId, role, isFrozen }) => userId === caller.user.id && role === 'FC' && !isFrozen);

/** Pages name a store by its id or its code. */
const storeOf = ({ db }: Caller, key: string) => byId(db.stores, key) ?? db.stores.find(({ code }) => code === key);

/** All bills share their keys, and no two of them an id. */
const billTables = [
  'pickOrders',
  'transfers',
  'transferNotices',
  'stockRequests',
  'stocktakes',
  'payments',
  'channelBills',
] as const;

function isBillFor(caller: Caller, key: string): boolean {
  const { db } = caller;
  const sale = byId(db.bills, key) ?? db.bills.find(({ code }) => code === key);
  if (sale) return (sale.state === 'settled' ? worksFor : sellsFor)(caller, sale.storeId);
  return billTables.every((table) => isRowFor(caller, table, key));
}

/** What the names of most keys tell. Each says whether the caller may work on what a key names; what there isn't is nobody's. */
const kinds = {
  store(caller: Caller, key: string): boolean {
    const store = storeOf(caller, key);
    return !store || worksFor(caller, store.id);
  },

  /** The same at the till. */
  sellingStore(caller: Caller, key: string): boolean {
    const store = storeOf(caller, key);
    return !store || sellsFor(caller, store.id);
  },

  member(caller: Caller, key: string): boolean {
    const member = findMember(caller.db, key);
    return !member || serves(caller, member);
  },

  /** The same at the till, where whoever sells for a store serves its members too. */
  customer(caller: Caller, key: string): boolean {
    const member = findMember(caller.db, key);
    return !member || serves(caller, member) || sellsFor(caller, member.storeId);
  },

  person(caller: Caller, id: string): boolean {
    const person = byId(caller.db.users, id);
    return !person || worksWith(caller, person);
  },

  bill: isBillFor,

  /** What a member has bought, for all who serve her. */
  purchase(caller: Caller, key: string): boolean {
    const member = byId(caller.db.members, byId(caller.db.bills, key)?.memberId ?? '');
    return member ? serves(caller, member) : isBillFor(caller, key);
  },

  /** A line stands for its bill, and a part of an order for what the store picks of it. */
  billLine(caller: Caller, key: string): boolean {
    const { bills, pickOrders } = caller.db;
    const bill =
      pickOrders.find(({ subOrderId }) => subOrderId === key) ??
      bills.find(({ state, lines }) => state === 'open' && lines.some(({ id }) => id === key));
    return !bill || isBillFor(caller, bill.id);
  },
};

type Kind = keyof typeof kinds;

/**
 * Whose the record is that a key names: one of the kinds above, a table whose rows tell it (by their store, member or
 * user), a function that says whether the caller may work on the record of this id, or why anybody may.
 */
export type Whose = Kind | OwnedTable | ((caller: Caller, id: string) => boolean) | `anybody: ${string}`;

/** A store's record about a member that all may read who serve her. */
export const ofMember =
  (
    table: {
      [Table in keyof Database]: Database[Table] extends { id: string; memberId: string }[] ? Table : never;
    }[keyof Database],
  ) =>
  (caller: Caller, id: string): boolean => {
    const row = byId<{ id: string; memberId: string }>(caller.db[table], id);
    const member = byId(caller.db.members, row?.memberId ?? '');
    return !member || serves(caller, member);
  };

/** Whose the record is where the key's name tells it, without regard to "_" and capital letters. */
const usual = new Map(
  Object.entries<Whose>({
    'depotid departmentid departid depid deptid depotids depotidarray shopids depotcode depotuserid receivedepot': 'store',
    'vipid vipids vipidlist vipcode cardid billvipid': 'member',
    'userid userids clerkid clerkids senduserid vipextendid fromuser touser reportuser': 'person',
    'billid p0670id picksubid': 'bill',
    'billsubid subid': 'billLine',
    'styleid styleids clothingid clothingidin styleverid stycolverid stycolverids colorid sizeid brandid brandids':
      'anybody: all stores have the same goods',
    'viptypeid viptypeids cardtypeid roleid dictgroupid managetypeid dealerids shiftid logisticsid logiticsid':
      'anybody: it chooses from a list that is the same for all',
    'promotionsid p0742id': 'anybody: promotions are the brand’s',
    'setdepartmentid getdepartmentid organsenddepot': 'anybody: goods go to any store, and come from there',
    'p0671id ordersubid': 'anybody: it is a line of the bill that is named beside it',
    p0320id: 'mallActivities',
    shipid: 'anybody: it is the courier’s number',
  }).flatMap(([names, whose]) => names.split(' ').map((name) => [name, whose] as const)),
);

const plain = (name: string) => name.replaceAll('_', '').toLowerCase();
const namesRecord = (name: string) => /(id|ids|idlist|depot|user)$/.test(plain(name));

/** The keys that hold a plain value, at any depth. */
function plainKeys(keys: Keys): string[] {
  return [...keys].flatMap(([name, { inner, fixed }]) =>
    inner ? plainKeys(inner) : fixed === undefined && name !== '*' ? name : [],
  );
}

/** A record or list may come as a JSON text. */
const opened = (value: unknown): unknown =>
  typeof value === 'string' && /^\s*[[{]/.test(value) ? (readJson(value) ?? value) : value;

/** All ids that were sent under a key, also within records and lists. */
function idsIn(sent: unknown, name: string): string[] {
  const read = opened(sent);
  if (Array.isArray(read)) return read.flatMap((one) => idsIn(one, name));
  if (typeof read !== 'object' || read === null) return [];
  return Object.entries(read).flatMap(([key, value]) => {
    const isMeant = plain(key) === plain(name) || (key === 'value' && 'key' in read && plain(String(read.key)) === plain(name));
    return isMeant ? [opened(value)].flat().flatMap(readList) : idsIn(value, name);
  });
}

/**
 * For a feature whose services name the same records again and again. It says once whose they are; what this makes of that
 * writes the keys of a declaration with whose records they name: `{ form, ...keysOf('post_id user_id') }`.
 */
export const keysWith =
  (owners: Record<string, Whose>) =>
  (...keys: string[]): Pick<Takes, 'keys' | 'whose'> => {
    const names = new Set(keys.join(' ').match(/\w+/g));
    return { keys, whose: Object.fromEntries(Object.entries(owners).filter(([name]) => names.has(name))) };
  };

const refusals: { [kind in string]?: string } = {
  store: '没有该店铺的权限',
  sellingStore: '没有该店铺的权限',
  member: '没有找到该会员',
  customer: '没有找到该会员',
  bill: '单据不存在',
  billLine: '单据不存在',
};

export type Rights = Map<string, Whose>;

const atTill = (usually?: Whose): Whose | undefined =>
  usually === 'store' ? 'sellingStore' : usually === 'member' ? 'customer' : usually;

/**
 * Whose the record is that each key names. A service that leaves one open can't be declared, so that nobody forgets to ask
 * whom it is for.
 */
export function readRights(
  service: string,
  file: string,
  sets: Keys[],
  { whose = {}, search }: Pick<Takes, 'whose' | 'search'>,
): Rights {
  const names = new Set(sets.flatMap(plainKeys));
  if (service.endsWith('/')) names.add('path');
  const strange = Object.keys(whose).find((name) => !names.has(name));
  if (strange) throw new Error(`Service "${service}" says whose "${strange}" is, and takes no such key`);
  const rights: Rights = new Map();
  for (const name of names) {
    if (name === search) continue;
    const known = usual.get(plain(name));
    const found = whose[name] ?? (file.startsWith('backoffice/cashier/') ? atTill(known) : known);
    if (found) rights.set(name, found);
    else if (name === 'path' || namesRecord(name))
      throw new Error(`Whose record is "${name}" of service "${service}"? Its declaration has to tell it in "whose"`);
  }
  return rights;
}

/** Refuses a call that names a record with which its user has nothing to do. */
export function checkRights(rights: Rights, caller: Caller, sent: object, path: string[]): void {
  for (const [name, whose] of rights) {
    if (typeof whose === 'string' && whose.startsWith('anybody: ')) continue;
    for (const id of new Set(name === 'path' ? path : idsIn(sent, name))) {
      if (!isAllowed(caller, whose, id)) throw new Refusal(refusals[String(whose)] ?? '没有权限');
    }
  }
}

function isAllowed(caller: Caller, whose: Whose, id: string): boolean {
  if (typeof whose === 'function') return whose(caller, id);
  return whose in kinds ? kinds[whose as Kind](caller, id) : isRowFor(caller, whose as OwnedTable, id);
}
