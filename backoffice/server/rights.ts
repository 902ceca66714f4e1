import type { User } from '../clerks/tables/people';
import { workplacesOf } from '../home/workplaces';
import { findMember } from '../members/find';
import type { Member } from '../members/tables/members';
import type { Database } from './database';
import { type Keys, readJson, readList } from './keys';
import { byId } from './lookup';
import { Refusal } from './refusal';
import type { Ask, Takes } from './service';

export type Caller = Pick<Ask, 'db' | 'user'>;

/**
 * True when the user works for the store: clerks for their own store and those where they help out, branches and head office for
 * the stores in their charge.
 */
export function worksFor({ db, user }: Caller, storeId: string): boolean {
  if (user.type === '2') return isStaffOf({ db, user }, storeId);
  const store = byId(db.stores, storeId);
  return store !== undefined && (user.type !== '1' || user.companyIds.includes(store.companyId));
}

/** Whether the user does a clerk's work in the store: in her own store, or in one where she helps out. */
export const isStaffOf = ({ db, user }: Caller, storeId: string): boolean =>
  workplacesOf(db, user).some(({ id }) => id === storeId);

/** Whether the caller may serve a member. The stores of one company share their members. */
export function serves(caller: Caller, { storeId }: Member): boolean {
  const { db } = caller;
  const companyId = byId(db.stores, storeId)?.companyId;
  return db.stores.some((store) => store.companyId === companyId && worksFor(caller, store.id));
}

/** Users may use their own records, and those of the users in the stores for which they work. Head office may use all. */
const worksWith = (caller: Caller, { id, storeId }: User): boolean =>
  id === caller.user.id || caller.user.type === '0' || worksFor(caller, storeId);

/** The fields that say whose a record is. A record with a store is for all who work there, even if it also names a member. */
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

/** The tables whose rows say whose they are, by one of these fields. */
type OwnedTable = { [Table in keyof Database]: Database[Table] extends Row[] ? Table : never }[keyof Database];

/** Whether the caller may sell in the store. Distributors may sell in every store. */
export const sellsFor = (caller: Caller, storeId: string): boolean =>
  worksFor(caller, storeId) ||
  caller.db.identities.some(({ userId, role, isFrozen }) => userId === caller.user.id && role === 'FC' && !isFrozen);

/** Pages name a store by its id or by its code. */
const storeOf = ({ db }: Caller, key: string) => byId(db.stores, key) ?? db.stores.find(({ code }) => code === key);

/** The tables of all kinds of bills. The same keys name bills of all kinds, and no id occurs in two of these tables. */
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

/** The kinds of records that keys name. Each function says whether the caller may use the record; unknown ids are allowed. */
const kinds = {
  store(caller: Caller, key: string): boolean {
    const store = storeOf(caller, key);
    return !store || worksFor(caller, store.id);
  },

  /** A store for calls of the cashier, where distributors may sell too. */
  sellingStore(caller: Caller, key: string): boolean {
    const store = storeOf(caller, key);
    return !store || sellsFor(caller, store.id);
  },

  member(caller: Caller, key: string): boolean {
    const member = findMember(caller.db, key);
    return !member || serves(caller, member);
  },

  /** A member for calls of the cashier. A user who sells in a store may serve the store's members too. */
  customer(caller: Caller, key: string): boolean {
    const member = findMember(caller.db, key);
    return !member || serves(caller, member) || sellsFor(caller, member.storeId);
  },

  person(caller: Caller, id: string): boolean {
    const person = byId(caller.db.users, id);
    return !person || worksWith(caller, person);
  },

  bill: isBillFor,

  /** A member's purchase. All who serve the member may see it. */
  purchase(caller: Caller, key: string): boolean {
    const member = byId(caller.db.members, byId(caller.db.bills, key)?.memberId ?? '');
    return member ? serves(caller, member) : isBillFor(caller, key);
  },

  /** A line counts as its bill, and a part of a customer's order as the pick order for it. */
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
 * Says whose record a key names: one of the kinds above, a table whose rows say it (by their store, member or user), a function
 * that says whether the caller may use the record with this id, or a text that says why anybody may use it.
 */
export type Whose = Kind | OwnedTable | ((caller: Caller, id: string) => boolean) | `anybody: ${string}`;

/** For a store's record about a member, which all may read who serve the member. */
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

/** Says whose record a key with a usual name names. Capital letters and "_" in the key don't matter. */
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

/** The names of all keys with a plain value, at any depth. */
function plainKeys(keys: Keys): string[] {
  return [...keys].flatMap(([name, { inner, fixed }]) =>
    inner ? plainKeys(inner) : fixed === undefined && name !== '*' ? name : [],
  );
}

/** The value, parsed if it is a record or a list in a JSON text. */
const opened = (value: unknown): unknown =>
  typeof value === 'string' && /^\s*[[{]/.test(value) ? (readJson(value) ?? value) : value;

/** All ids that were sent under a key, including those in records and lists. */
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
 * For a feature in which many services name the same records. The feature says once whose these records are, and gets a function
 * that writes `keys` and `whose` for a declaration: `{ form, ...keysOf('post_id user_id') }`.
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

/**
 * For each key, whose record it names. A service that leaves this open for a key can't be declared, so that nobody forgets to
 * check who may use the record.
 */
export function readRights(service: string, sets: Keys[], { whose = {}, search }: Pick<Takes, 'whose' | 'search'>): Rights {
  const names = new Set(sets.flatMap(plainKeys));
  if (service.endsWith('/')) names.add('path');
  const strange = Object.keys(whose).find((name) => !names.has(name));
  if (strange) throw new Error(`Service "${service}" says whose "${strange}" is, and takes no such key`);
  const rights: Rights = new Map();
  for (const name of names) {
    if (name === search) continue;
    const found = whose[name] ?? usual.get(plain(name));
    if (found) rights.set(name, found);
    else if (name === 'path' || namesRecord(name))
      throw new Error(`Whose record is "${name}" of service "${service}"? Its declaration has to tell it in "whose"`);
  }
  return rights;
}

/** Refuses a call that names a record which its user may not use. */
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
