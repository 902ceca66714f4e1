// The stores behind a figure of the reports, and the stores of one inspector.
import type { User } from '../../../clerks/tables/people';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import type { Store } from '../../../stores/tables/places';
import type { PatrolQuestion } from '../../questions/tables/questions';
import {
  askedInspector,
  byInspector,
  countMended,
  countVisits,
  distinct,
  evaluatedVisits,
  lastDay,
  plannedVisits,
  questionsIn,
  reportService,
  storesIn,
  type Visit,
} from '../coverage';
import { keysOf } from '../../whose';

const checks = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';
const older = 'keloBrelService.serviceCkdepot';

/**
 * Besides the report's filter, these keys carry the row that was tapped: `area_code`,
 * `department_city_code` and `department_town`. `storesIn` applies both together, so the list
 * matches the figure in that row.
 */
const olderRow = 'pageindex pagesize business_unit area manage_type query_date area_code department_city_code department_town';
const row = `${olderRow} beg_date end_date plan_id dealer_id dealer_ids query_type`;

/**
 * The store's code goes out as `department_user_id`. Main rows and their sub-rows both use this,
 * so they name a store alike.
 */
const storeFields = ({ id, code, name }: Store) => ({ department_id: id, department_name: name, department_user_id: code });
const userFields = ({ id, name, photo }: User) => ({ user_id: id, user_name: name, user_img: photo });

/** `query_type` "1" asks for the stores that were visited, "2" for the stores that weren't. */
function seenStores(ask: Ask, visits: Visit[]) {
  // Any value other than "1" gives the stores without visits.
  const wantsSeen = ask.text('query_type') === '1';
  // Visits are attached before filtering because the choice depends on them. The last test
  // compares two booleans, `own.length > 0` and `wantsSeen`: a store with no visits is kept when
  // `wantsSeen` is false and dropped when it is true.
  const found = storesIn(ask)
    .filter(({ name, code }) => ask.matches(name, code))
    .map((store) => ({ store, own: visits.filter(({ storeId }) => storeId === store.id) }))
    .filter(({ own }) => own.length > 0 === wantsSeen);
  // For stores that weren't visited the same row is built, with counts of 0 and an empty
  // `subList`. `lastDay` sorts its argument in place, so it is given a freshly mapped array.
  return pageOf(ask, found, ({ store, own }) => ({
    ...storeFields(store),
    check_user_nums: distinct(own, ({ userId }) => userId),
    checkdepot_total_nums: own.length,
    subList: byInspector(ask, own, (visit) => visit).map(({ user, own: made }) => ({
      ...storeFields(store),
      ...userFields(user),
      check_depot_nums: made.length,
      content_nums: made.reduce((sum, { evaluations }) => sum + evaluations, 0),
      lastcheck_date: lastDay(made.map(({ date }) => date)),
    })),
  }));
}

function storesToMend(ask: Ask) {
  const questions = questionsIn(ask);
  // The plan is left out here as it is in `questionsIn`, because these problems were found without
  // one. Stores with no problems drop out at the end of the chain.
  const found = storesIn(ask, '')
    .filter(({ name, code }) => ask.matches(name, code))
    .map((store) => ({ store, own: questions.filter(({ storeId }) => storeId === store.id) }))
    .filter(({ own }) => own.length);
  // `byInspector` expects `userId`, while a question names its inspector `createdBy`.
  const of = ({ createdBy: userId, storeId }: PatrolQuestion) => ({ userId, storeId });
  // `rectify_item` counts all problems, mended ones included. In `subList` they are split by
  // inspector, so those rows add up to the store's figures.
  return pageOf(ask, found, ({ store, own }) => ({
    ...storeFields(store),
    person_count: distinct(own, ({ createdBy }) => createdBy),
    rectify_item: own.length,
    is_rectify_item: countMended(own),
    subList: byInspector(ask, own, of).map(({ user, own: raised }) => ({
      ...storeFields(store),
      ...userFields(user),
      rectify_item: raised.length,
      is_rectify_item: countMended(raised),
      lastcheck_date: lastDay(raised.map(({ createdAt }) => createdAt)),
    })),
  }));
}

// Both names that `reportService` declares give the same answer, as the callback takes no notice
// of `hasCompanies`. A single company is picked through `dealer_id`, which `storesIn` checks.
reportService(
  `${checks}.PageQueryManagerAreaAnalysisDetailService`,
  { form: 'invoke', ...keysOf(`${row} department_name`), search: 'department_name' },
  (ask) => seenStores(ask, plannedVisits(ask)),
);

reportService(`${patrol}.PageQueryPatrolReportAreaDetailService`, { form: 'invoke', ...keysOf(`${row} search`) }, storesToMend);

// Shares `seenStores` with the planned report. Only here can `content_nums` be above 0, because
// `plannedVisits` sets the evaluations of each visit to 0.
service(
  `${older}.QueryCKReportAreaAnalysisDetailService`,
  { form: 'invoke', keys: `${olderRow} query_type department_name`, search: 'department_name' },
  (ask) => seenStores(ask, evaluatedVisits(ask)),
);

const olderFilter = 'business_unit area manage_type query_date user_id';
const filter = `${olderFilter} beg_date end_date plan_id`;

/** The visits of the inspector whom the call names, within the report's filter. */
const visitsOf = (ask: Ask, visits: Visit[]) => visits.filter(({ userId }) => userId === askedInspector(ask).id);
/**
 * The inspector is looked up while comparing, so an unknown one is refused only if there is a
 * question to compare. With no questions the result is simply empty.
 */
const questionsOf = (ask: Ask) => questionsIn(ask).filter(({ createdBy }) => createdBy === askedInspector(ask).id);

const personFields = ({ name, mobile, photo }: User) => ({ user_name: name, user_mobile: mobile, user_img: photo });

/**
 * Three visits on two days to two stores give `check_days` 2, `check_depot_number` 2 and
 * `check_depot_nums` 3.
 */
const person = (ask: Ask, visits: Visit[]) => ({
  ...personFields(askedInspector(ask)),
  ...countVisits(visitsOf(ask, visits)),
});

function storesOfPerson(ask: Ask, visits: Visit[]) {
  const own = visitsOf(ask, visits);
  // Starts from the filtered stores, so the list keeps their order and shows a store once however
  // often it was visited. Each one left has at least one visit, and so a last date.
  const stores = storesIn(ask).filter(({ id }) => own.some(({ storeId }) => storeId === id));
  return pageOf(ask, stores, (store) => {
    const made = own.filter(({ storeId }) => storeId === store.id);
    return {
      user_id: askedInspector(ask).id,
      ...storeFields(store),
      lastcheck_date: lastDay(made.map(({ date }) => date)),
      check_depot_nums: made.length,
      content_nums: made.reduce((sum, { evaluations }) => sum + evaluations, 0),
    };
  });
}

// Passes the fields through `inCapitals`; the older title service further down sends the same
// fields as `person` spells them.
service(`${checks}.QueryManagerCheckUserDataTitleService`, { form: 'invoke', ...keysOf(`${filter} check_user`) }, (ask) =>
  inCapitals(person(ask, plannedVisits(ask))),
);

service(
  `${checks}.PageQueryManagerUserCheckDepotsService`,
  { form: 'invoke', ...keysOf(`pageindex pagesize ${filter} check_user`) },
  (ask) => storesOfPerson(ask, plannedVisits(ask)),
);

service(`${patrol}.QueryPatrolReportPersonDetailTopService`, { form: 'invoke', ...keysOf(`${filter} check_user_id`) }, (ask) => {
  // Fetched once and used for all three figures, so the mended count is always a part of
  // `rectify_item`.
  const own = questionsOf(ask);
  return inCapitals({
    ...personFields(askedInspector(ask)),
    rectify_depot: distinct(own, ({ storeId }) => storeId),
    rectify_item: own.length,
    is_rectify_item: countMended(own),
  });
});

service(
  `${patrol}.PageQueryPatrolReportPersonDetailDepotListService`,
  { form: 'invoke', ...keysOf(`pageindex pagesize ${filter} check_user_id`) },
  (ask) => {
    const own = questionsOf(ask);
    // Stores are listed in the order in which they first occur among the questions: problems at A,
    // B and A again give A, B.
    const storeIds = [...new Set(own.map(({ storeId }) => storeId))];
    // The store is sure to be found, since `questionsIn` keeps only questions whose store came
    // from `storesIn`.
    return pageOf(ask, storeIds, (storeId) => {
      const raised = own.filter((question) => question.storeId === storeId);
      return inCapitals({
        user_id: askedInspector(ask).id,
        ...storeFields(byId(ask.db.stores, storeId)!),
        lastcheck_date: lastDay(raised.map(({ createdAt }) => createdAt)),
        rectify_item: raised.length,
        is_rectify_item: countMended(raised),
      });
    });
  },
);

service(`${older}.QueryUserCheckDepotListTitleService`, { form: 'invoke', ...keysOf(`${olderFilter} checkuser_id`) }, (ask) =>
  person(ask, evaluatedVisits(ask)),
);

// Takes its period from `query_date` through `olderFilter`, where the planned counterpart also
// accepts a start, an end and a plan.
service(
  `${older}.QueryUserMonCheckDepotListService`,
  { form: 'invoke', ...keysOf(`pageindex pagesize ${olderFilter} checkuser_id`) },
  (ask) => storesOfPerson(ask, evaluatedVisits(ask)),
);
