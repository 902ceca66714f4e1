// Inspection reports by store, by inspector and by day.
import { distanceTo } from '../../../attendance/rows';
import { visibleStores } from '../../../server/ask';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { resultsOf, reportRow } from '../../rows';
import { boundUserOf, distanceText } from '../../stores';
import { byInspector, countVisits, evaluatedVisits } from '../coverage';

const older = 'keloBrelService.serviceCkdepot';

/**
 * An empty `department_town` lets the stores of all towns through.
 */
const storesOfTown = ({ db, user, text }: Ask) =>
  visibleStores(db, user).filter(({ cityCode }) => ['', cityCode].includes(text('department_town')));

service(
  `${older}.VqCheckDeportQueryService`,
  {
    form: 'invoke',
    keys: 'user_id pageindex pagesize department_name department_town loc_x? loc_y?',
    search: 'department_name',
  },
  (ask) => {
    // Fetched once for the whole list, since each row looks for its own store in it.
    const visits = evaluatedVisits(ask);
    const found = storesOfTown(ask).filter(({ name, code }) => ask.matches(name, code));
    // The dates sort correctly as text because the year comes first, so the last one is the
    // latest. A store without visits in the period stays in the list, with `end_date` undefined.
    return pageOf(ask, found, (store) => ({
      ...storeRow(ask.db, store),
      bindUser_name: boundUserOf(ask.db, store),
      end_date: visits
        .flatMap(({ storeId, date }) => (storeId === store.id ? date : []))
        .sort()
        .at(-1),
      distance: distanceText(distanceTo(ask, store)) || '该店铺地址坐标不明确',
    }));
  },
);

service(
  `${older}.QueryCheckDeportByOfficePeopleService`,
  { form: 'invoke', keys: 'user_id pageindex pagesize search_query beg_date end_date' },
  (ask) => {
    // Only people with at least one evaluated visit in the period appear, because the groups are
    // built from visits and not from the users.
    const people = byInspector(ask, evaluatedVisits(ask), (visit) => visit);
    const found = people.filter(({ user }) => ask.matches(user.name, user.mobile));
    return pageOf(ask, found, ({ user, own }) => {
      // In `countVisits`, `check_depot_number` is the number of different stores and
      // `check_depot_nums` the number of visits. Three visits to two stores give `COUNTDEPOT` 2
      // and `NUMDEPOT` 3.
      const { check_depot_number, check_depot_nums } = countVisits(own);
      return {
        USER_ID: user.id,
        USER_NAME: user.name,
        USER_IMG: user.photo,
        COUNTDEPOT: check_depot_number,
        NUMDEPOT: check_depot_nums,
      };
    });
  },
);

// The search text and the period have other keys here than in the neighbouring calls, so `search`
// and `period` name them.
service(
  'keloBrelService.service.VqCheckDepotByDateQueryService',
  {
    form: 'invoke',
    keys: 'user_id pageindex pagesize searchstr begdate enddate departmentId',
    search: 'searchstr',
    period: ['begdate', 'enddate'],
  },
  (ask) => {
    const { db, text } = ask;
    // `evaluatedVisits` returns only visits to stores it has looked up, which is why the store can
    // be taken as present.
    const found = evaluatedVisits(ask).filter(
      ({ storeId, userId }) =>
        ['', storeId].includes(text('departmentId')) && ask.matches(byId(db.stores, storeId)!.name, byId(db.users, userId)!.name),
    );
    // Newest first. Comparing the texts is enough, as the times have a fixed width with the year
    // in front.
    found.sort((a, b) => b.date.localeCompare(a.date));
    return pageOf(ask, found, ({ id, storeId, userId, date }) => ({
      id,
      ...storeRow(db, byId(db.stores, storeId)!),
      user_id: userId,
      user_name: byId(db.users, userId)!.name,
      end_date: date,
    }));
  },
);

service(
  'MiraBrelService.checkDepot.QueryCheckDepotReportByClerkService',
  { form: 'invoke', keys: 'pageIndex pageSize department_id search beg_date end_date' },
  (ask) => {
    const { db } = ask;
    const storeId = ask.text('department_id');
    // Unlike the lists above, this one reads the reports directly and leaves out those not handed
    // in yet. The search needs the plan's title and the inspector's name, so both records must
    // exist for each report that gets this far.
    const found = db.inspectionReports
      .filter((report) => report.storeId === storeId && report.state === '1' && ask.during(report.date))
      .filter(({ planId, userId }) => ask.matches(byId(db.inspectionPlans, planId)!.title, byId(db.users, userId)!.name));
    // Sorts in place, which leaves the table's own order alone because `filter` has made a new
    // array.
    found.sort((a, b) => b.date.localeCompare(a.date));
    // `RECHCOUNT` takes in each result other than "1", mended or not: results "1", "2", "3" give
    // 2.
    return pageOf(ask, found, (report) => ({
      ...reportRow(db, report),
      REPORT_DATE: report.date,
      RECHCOUNT: resultsOf(db, report.id).filter(({ result }) => result !== '1').length,
    }));
  },
);
