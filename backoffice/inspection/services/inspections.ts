/*
 * Answers three list queries of the patrol calls: plans, patrol items and the history of
 * inspections. Each filters a table, renames the fields for the reply and pages the rows with
 * `ask.page`, though the patrol items can also come back whole. The history joins each report with
 * its plan and inspector before it filters, and adds the contact data of the asked store.
 */
import { byId } from '../../server/lookup';
import { service } from '../../server/service';

const patrol = 'MiraBrelService.patrol';
const states: Record<string, string> = { 1: '待整改', 2: '待审核', 3: '整改完成', 4: '无需整改' };

service(
  `${patrol}.PageQueryCheckPlanListService`,
  { form: 'invoke', keys: 'pageIndex pageSize department_id search if_filter' },
  (ask) =>
    ask.page(
      ask.db.inspectionPlans
        .filter(({ title }) => ask.matches(title))
        .map(({ id, title, remark }) => ({ plan_id: id, title, remark })),
    ),
);

service(
  `${patrol}.QueryPatrolItemListService`,
  { form: 'invoke', keys: 'department_id search pageIndex? pageSize? if_filter?' },
  (ask) => {
    const items = ask.db.patrolItems
      .filter(({ name }) => ask.matches(name))
      .map(({ id, name, remark }) => ({ ch_item_id: id, name, remark }));
    // A page size of 0 gives all matching items as a plain array.
    return ask.number('pageSize') ? ask.page(items) : items;
  },
);

service(
  `${patrol}.PageQueryCheckHistoryByDepotService`,
  { form: 'invoke', keys: 'pageIndex pageSize beg_date end_date state_value ch_item_id plan_id department_id if_all search' },
  (ask) => {
    const { db, text } = ask;
    /** "-2" stands for any. */
    const fits = (name: string, value: string) => ['', '-2', value].includes(text(name));
    // `flatMap` filters and maps in one pass: a report that fits returns an array of one row, the
    // others an empty one. The plan and the inspector, needed by both the search and the row, are
    // thus looked up once per report.
    const found = db.inspectionReports.flatMap((report) => {
      const plan = byId(db.inspectionPlans, report.planId)!;
      const inspector = byId(db.users, report.userId)!;
      // All tests have to hold. The one on `if_all` doesn't depend on the report, so "2" empties
      // the whole list.
      const isFound =
        fits('department_id', report.storeId) &&
        fits('plan_id', plan.id) &&
        fits('state_value', report.state) &&
        text('if_all') !== '2' &&
        ask.during(report.date) &&
        ask.matches(plan.title, inspector.name);
      return isFound
        ? [
            {
              report_id: report.id,
              plan_id: plan.id,
              title: plan.title,
              check_date: report.date,
              user_id: inspector.id,
              user_name: inspector.name,
              checked_num: report.checked,
              plan_num: plan.itemCount,
              score: report.score,
              total_score: plan.fullScore,
              score_rate: `${(report.score * 100) / plan.fullScore}%`,
              review_scores: 0,
              state_value: states[report.state],
              rech_count: report.state === '1' ? '0' : '1',
            },
          ]
        : [];
    });
    // A history of all stores, asked with "-2", names no single store, so `department` then
    // carries no contact data.
    const store = byId(db.stores, text('department_id'));
    const department = store && {
      DEPARTMENT_NAME: store.name,
      DEPARTMENT_CONTACT: store.contact,
      DEPARTMENT_MOBILE: store.mobile,
    };
    return { ...ask.page(found), department };
  },
);
