/*
 * Answers the summary reports on store inspections: overall coverage, coverage by region and city,
 * and figures by inspector. Three sources feed them: planned visits, evaluated visits and the
 * problems found without a plan. Each service fetches its rows with the call's filter and hands
 * them to a shared function, which groups and counts them, so planned and evaluated visits get the
 * same figures. The services at the end supply the choices for the filter itself.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import type { Store } from '../../../stores/tables/places';
import {
  byInspector,
  countMended,
  countVisits,
  distinct,
  evaluatedVisits,
  plannedVisits,
  questionsIn,
  regionRows,
  reportService,
  storesIn,
  unitOf,
  type Visit,
} from '../coverage';
import { keysOf } from '../../whose';

const checks = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';
const older = 'keloBrelService.serviceCkdepot';

const report = 'business_unit manage_type dealer_ids area beg_date end_date plan_id';
/**
 * These calls send no start or end date. `query_date` is compared as the beginning of a time, so
 * "2024-03" takes in all of March.
 */
const olderReport = 'business_unit manage_type area query_date';

/**
 * Rounds to two decimals by working in hundredths of a percent: 1 of 3 gives 3333, then "33.33%".
 * A whole of zero gives "0%" instead of a division by zero.
 */
const percent = (part: number, whole: number) => `${whole ? Math.round((part * 10000) / whole) / 100 : 0}%`;

/**
 * Beware of the keys: here `check_depot_nums` counts stores and `check_depot_number` counts
 * visits, the reverse of `countVisits`. Three visits to two of five stores give 2 and 3, with
 * "40%" checked and "60%" unchecked.
 */
function totals(ask: Ask, visits: Visit[]) {
  // `visits` must come from the same `storesIn(ask)`. Then each visited store is among these, and
  // the unchecked number can't fall below zero.
  const charge = storesIn(ask).length;
  const seen = distinct(visits, ({ storeId }) => storeId);
  return {
    check_depot_nums: seen,
    uncheck_depot_nums: charge - seen,
    check_user_nums: distinct(visits, ({ userId }) => userId),
    check_depot_number: visits.length,
    power_depot_nums: charge,
    check_percent: percent(seen, charge),
    uncheck_percent: percent(charge - seen, charge),
  };
}

function coverage(ask: Ask, visits: Visit[], hasCompanies = false) {
  const seen = new Set(visits.map(({ storeId }) => storeId));
  // `regionRows` calls this once for a region and once for each of its cities. The keys differ
  // between the two levels, but the counting is the same, so the cities add up to their region.
  return regionRows(ask, storesIn(ask), hasCompanies, (stores: Store[], isRegion) => {
    const count = stores.filter(({ id }) => seen.has(id)).length;
    return isRegion
      ? { check_depot_subtotalnums: count, uncheck_depot_subtotalnums: stores.length - count }
      : { check_depot_nums: count, uncheck_depot_nums: stores.length - count };
  });
}

/** The problems by region. Regions without any are left out. */
function toMend(ask: Ask, hasCompanies: boolean) {
  const questions = questionsIn(ask);
  // Takes the same plan argument as the default in `questionsIn`. With the call's own `plan_id`,
  // problems in stores outside that plan would be lost from the rows.
  const stores = storesIn(ask, '').filter(({ id }) => questions.some(({ storeId }) => storeId === id));
  return regionRows(ask, stores, hasCompanies, (members, isRegion) => {
    const own = questions.filter(({ storeId }) => members.some(({ id }) => id === storeId));
    // The stores were narrowed beforehand to those with problems, so the number of members is the
    // number of stores that have something to mend.
    const [depots, items, mended] = [members.length, own.length, countMended(own)];
    return isRegion
      ? { sub_rectify_depot: depots, sub_rectify_item: items, sub_is_rectify_item: mended }
      : { rectify_depot: depots, rectify_item: items, is_rectify_item: mended };
  });
}

/**
 * Without companies, `company` is undefined and spreads to nothing. It and `user_id` stay outside
 * `inCapitals`, so their keys go out as spelled here.
 */
const inspectors = (ask: Ask, visits: Visit[], hasCompanies = false) =>
  byInspector(ask, visits, (visit) => visit, hasCompanies).map(({ user, own, company }) => ({
    user_id: user.id,
    ...company,
    ...inCapitals({ user_name: user.name, ...countVisits(own) }),
  }));

function reporters(ask: Ask, hasCompanies: boolean) {
  const questions = questionsIn(ask);
  // Counted before grouping and repeated in each row. One inspector with problems at two companies
  // has two rows in the report by company, yet counts once here.
  const total_person = distinct(questions, ({ createdBy }) => createdBy);
  const of = ({ createdBy: userId, storeId }: (typeof questions)[number]) => ({ userId, storeId });
  return byInspector(ask, questions, of, hasCompanies).map(({ user, own, company }) => ({
    user_id: user.id,
    user_name: user.name,
    ...company,
    rectify_depot: distinct(own, ({ storeId }) => storeId),
    rectify_item: own.length,
    is_rectify_item: countMended(own),
    total_person,
  }));
}

reportService(`${checks}.QueryManagerReportAnalysisTotalService`, { form: 'invoke', ...keysOf(report) }, (ask, hasCompanies) => {
  const found = inCapitals(totals(ask, plannedVisits(ask)));
  // The figures are the same under both names and aren't split by company; only the wrapping in
  // `date` differs.
  return hasCompanies ? found : { date: found };
});

reportService(`${checks}.QueryManagerReportAreaAnalysisService`, { form: 'invoke', ...keysOf(report) }, (ask, hasCompanies) =>
  coverage(ask, plannedVisits(ask), hasCompanies),
);

reportService(
  `${checks}.PageQueryManagerUserAnalysisService`,
  { form: 'invoke', ...keysOf(`${report} pageIndex pageSize`) },
  (ask, hasCompanies) => ask.page(inspectors(ask, plannedVisits(ask), hasCompanies)),
);

reportService(`${patrol}.QueryManagerPatrolReportByAreaService`, { form: 'invoke', ...keysOf(`${report} user_id`) }, toMend);

reportService(
  `${patrol}.PageQueryManagerPatrolReportByPersonService`,
  { form: 'invoke', ...keysOf(`${report} user_id pageIndex pageSize`) },
  (ask, hasCompanies) => ask.page(reporters(ask, hasCompanies)),
);

service(`${older}.QueryCKReportAnalysisTotalService`, { form: 'invoke', keys: olderReport }, (ask) => ({
  date: totals(ask, evaluatedVisits(ask)),
}));

service(`${older}.QueryCKReportAreaAnalysisService`, { form: 'invoke', keys: olderReport }, (ask) => ({
  date: coverage(ask, evaluatedVisits(ask)),
}));

service(`${older}.QueryCKReportOnUserAnalysisService`, { form: 'invoke', keys: olderReport }, (ask) =>
  inspectors(ask, evaluatedVisits(ask)),
);

service('MiraBrelService.checkdepot.QueryFilterPlanService', { form: 'invoke', keys: '' }, ({ db }) =>
  db.inspectionPlans.map(({ id, title }) => ({ PLAN_ID: id, TITLE: title })),
);

for (const name of [`${checks}.QueryManagerCheckReportFilterService`, `${older}.QueryPosCKReportFilterService`]) {
  service(name, { form: 'invoke', keys: '' }, (ask) => {
    const { db } = ask;
    // The set lists a company once however many stores it has. Only the units depend on the
    // caller's stores; `manage_type` and `area` offer the full tables. The unit codes come from
    // `unitOf`, which `storesIn` also uses to match `business_unit`.
    const companyIds = new Set(storesIn(ask).map(({ companyId }) => companyId));
    return {
      business_unit: [...companyIds].map((companyId) => ({
        code: unitOf({ companyId }),
        name: `${byId(db.companies, companyId)!.name.slice(0, 2)}事业部`,
      })),
      manage_type: db.manageTypes.map(({ id, name }) => ({ code: id, name })),
      area: db.regions.map(({ code, name }) => ({ code, name })),
    };
  });
}
