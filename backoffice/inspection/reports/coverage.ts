// Which stores were inspected, and by whom. All inspection reports of head office count with this.
import { visibleStores } from '../../server/ask';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import { type Ask, Refusal, service, type Takes } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import type { PatrolQuestion } from '../questions/tables/questions';

/** An inspector's finished visit to a store. */
export interface Visit {
  id: string;
  storeId: string;
  userId: string;
  /** yyyy-MM-dd HH:mm:ss */
  date: string;
  /** How many evaluations the inspector has written. */
  evaluations: number;
}

/** The organisational unit of a company. Each company runs its stores in one unit. */
export const unitOf = (company: { companyId: string }): string => `U${company.companyId}`;

const nameOfCity = (db: Database, store: Store) => db.cities.find(({ code }) => code === store.cityCode)?.name ?? '';
/** Stores whose city has no name are listed under the code "0". */
const cityOf = (db: Database, store: Store) => (nameOfCity(db, store) ? store.cityCode : '0');

/** The caller's stores that fit the filter of a report, and the row that was tapped there. */
export function storesIn(ask: Ask, planId = ask.text('plan_id')): Store[] {
  const { db, user, list } = ask;
  const fits = (name: string, value: string) => !list(name).length || list(name).includes(value);
  const plan = byId(db.inspectionPlans, planId);
  return visibleStores(db, user).filter(
    (store) =>
      fits('business_unit', unitOf(store)) &&
      fits('manage_type', store.manageTypeId) &&
      fits('area', store.regionCode) &&
      fits('dealer_ids', store.companyId) &&
      fits('dealer_id', store.companyId) &&
      fits('area_code', store.regionCode) &&
      fits('department_city_code', cityOf(db, store)) &&
      fits('department_town', store.cityCode) &&
      (!plan || plan.storeIds.includes(store.id)),
  );
}

/** A calendar asks for a month, which replaces the period of the report that led to the calendar. */
function isAsked(ask: Ask, time: string): boolean {
  const month = ask.text('query_date');
  return month ? time.startsWith(month) : ask.during(time);
}

const within = <T extends { storeId: string }>(stores: Store[], rows: T[]): T[] => {
  const ids = new Set(stores.map(({ id }) => id));
  return rows.filter(({ storeId }) => ids.has(storeId));
};

/** Finished visits with an inspection plan. */
export const plannedVisits = (ask: Ask, stores = storesIn(ask)): Visit[] =>
  within(
    stores,
    ask.db.inspectionReports.filter(
      ({ state, planId, date }) => state === '1' && ['', planId].includes(ask.text('plan_id')) && isAsked(ask, date),
    ),
  ).map((report) => ({ ...report, evaluations: 0 }));

/** Finished visits without a plan, in which the inspector evaluated the same items as in every store. */
export const evaluatedVisits = (ask: Ask, stores = storesIn(ask)): Visit[] =>
  within(
    stores,
    ask.db.evaluationLogs.filter(({ committedAt }) => committedAt && isAsked(ask, committedAt)),
  ).map(({ id, storeId, userId, committedAt }) => ({
    id,
    storeId,
    userId,
    date: committedAt,
    evaluations: ask.db.evaluations.filter(({ logId }) => logId === id).length,
  }));

/** Problems that inspectors found without an inspection plan. */
export const questionsIn = (ask: Ask, stores = storesIn(ask, '')): PatrolQuestion[] =>
  within(
    stores,
    ask.db.patrolQuestions.filter(({ createdAt }) => isAsked(ask, createdAt)),
  );

export const distinct = <T>(rows: T[], keyOf: (row: T) => string): number => new Set(rows.map(keyOf)).size;
export const countMended = (questions: PatrolQuestion[]): number => questions.filter(({ state }) => state === '1').length;

export function countVisits(visits: Visit[]) {
  return {
    check_days: distinct(visits, ({ date }) => date.slice(0, 10)),
    check_depot_number: distinct(visits, ({ storeId }) => storeId),
    check_depot_nums: visits.length,
  };
}

export const lastDay = (times: string[]): string => (times.sort().at(-1) ?? '').slice(0, 10);

/** Regions with their cities, each with the figures from `count`. With `hasCompanies`, each company has rows of its own. */
export function regionRows(
  { db }: Ask,
  stores: Store[],
  hasCompanies: boolean,
  count: (stores: Store[], isRegion: boolean) => object,
) {
  const placeOf = ({ companyId, regionCode }: Store) => (hasCompanies ? `${companyId} ${regionCode}` : regionCode);
  return [...groupBy(stores, placeOf)].map(([, members]) => {
    const [{ regionCode, companyId }] = members;
    const region = {
      area: db.regions.find(({ code }) => code === regionCode)?.name ?? '',
      area_code: regionCode,
      ...(hasCompanies && { dealer_id: companyId, dealer_name: byId(db.companies, companyId)!.name }),
    };
    const subList = [...groupBy(members, (store) => cityOf(db, store))].map(([code, own]) => ({
      ...region,
      department_city: nameOfCity(db, own[0]!) || '其他',
      department_city_code: code,
      ...count(own, false),
    }));
    return { ...region, department_city_code: '', ...count(members, true), subList };
  });
}

/** Rows grouped by the user who made them. With `hasCompanies`, the work for each company is a group of its own. */
export function byInspector<T>(
  { db }: Ask,
  rows: T[],
  of: (row: T) => { userId: string; storeId: string },
  hasCompanies = false,
) {
  const companyOf = (row: T) => byId(db.stores, of(row).storeId)!.companyId;
  return [...groupBy(rows, (row) => `${of(row).userId} ${hasCompanies ? companyOf(row) : ''}`)].map(([, own]) => {
    const user = byId(db.users, of(own[0]!).userId)!;
    const company = hasCompanies ? byId(db.companies, companyOf(own[0]!)) : undefined;
    return { user, own, company: company && { dealer_id: company.id, DEALER_NAME: company.name } };
  });
}

/** Declares a report under two names. Under the second, `…ByDealerService`, each retail company has rows of its own. */
export function reportService(name: string, takes: Takes, answer: (ask: Ask, hasCompanies: boolean) => unknown): void {
  service(name, takes, (ask) => answer(ask, false));
  service(name.replace(/Service$/, 'ByDealerService'), takes, (ask) => answer(ask, true));
}

export function askedInspector({ db, text }: Ask) {
  const user = byId(db.users, text('check_user', 'check_user_id', 'checkuser_id'));
  if (!user) throw new Refusal('巡店人不存在');
  return user;
}

/** The store that a calendar is about, in a list. */
export function askedStores(ask: Ask): Store[] {
  const store = byId(ask.db.stores, ask.text('department_id'));
  if (!store) throw new Refusal('店铺不存在');
  return [store];
}
