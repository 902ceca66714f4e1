/*
 * Supplies the home tab with sales against target, the user's workplaces and the company of a
 * store. Both target calls turn the date type into a first and last day with `periodOf`, then let
 * a completion function add up target and sales for a store or one clerk. The role in the call
 * decides which of the two it is.
 */
import { storeSeen } from '../../stores/staff';
import { day, dayText } from '../../server/days';
import { round } from '../../reports/figures';
import { completionOverAll } from '../../reports/periods/sales';
import { byId } from '../../server/lookup';
import { completion } from '../../tasks/tables/targets';
import { service } from '../../server/service';
import { workplacesOf } from '../workplaces';

/** The first and the last day of the current day, week, month or year, or of the same days `yearsBack` years ago. */
function periodOf(kind: string, yearsBack = 0): [begin: string, end: string] {
  const now = new Date();
  const [year, month, date] = [now.getFullYear() - yearsBack, now.getMonth(), now.getDate()];
  // `getDay` starts at Sunday, so this shifts it to count from Monday: a Wednesday (3) goes back 2
  // days, a Sunday (0) goes back 6. A result below 1 is fine, as `Date` rolls it into the month
  // before.
  const monday = date - ((now.getDay() + 6) % 7);
  // Day 0 of the next month is the last day of this one. A kind that isn't listed means today
  // alone.
  const [begin, end] = {
    '2': [new Date(year, month, monday), new Date(year, month, monday + 6)],
    '3': [new Date(year, month, 1), new Date(year, month + 1, 0)],
    '5': [new Date(year, 0, 1), new Date(year, 11, 31)],
  }[kind] ?? [new Date(year, month, date), new Date(year, month, date)];
  return [dayText(begin!), dayText(end!)];
}

service(
  'com.kelo.app.service.quota.QueryClerkQuotaSumService',
  { form: 'invoke', keys: 'role_id depot_id user_id date date_type? year? department_id' },
  (ask) => {
    const { db, text } = ask;
    const store = storeSeen(ask);
    const isStore = ['1', '3'].includes(text('role_id'));
    const sum = Number(text('role_id')) >= 2 ? completionOverAll : completion;
    // Roles "1" and "3" pass a blank clerk to get the store's figures; other roles get those of
    // the user in the call.
    const of = (begin: string, end: string) => sum(db, store?.id ?? '', isStore ? '' : text('user_id'), begin, end);
    const { target, sold, percent } = of(...periodOf(text('date_type')));
    // Last year's sales count only up to the same day.
    const today = day();
    // For the month on 2025-03-12 this runs from 2024-03-01 to 2024-03-12, so a part of a month
    // isn't compared with a whole one.
    const before = of(periodOf(text('date_type'), 1)[0], `${Number(today.slice(0, 4)) - 1}${today.slice(4)}`).sold;
    // Growth is in percent: 120 after 100 gives 20. It stays blank when last year had no sales,
    // which avoids a division by zero.
    return [
      {
        plan_sums: target,
        bill_ssum: sold,
        differ: round(sold - target),
        percents: percent,
        tb_rate: before > 0 ? round(((sold - before) * 100) / before) : '',
      },
    ];
  },
);

service(
  'mira-service-mobile/api/mobile/allchannelsperfor/home/quotasum',
  { form: 'microservice', keys: 'roleId depotId userId dateType' },
  (ask) => {
    const { db, text } = ask;
    const store = storeSeen(ask);
    const clerkId = text('roleId') === '1' ? '' : text('userId');
    const { target, sold, percent } = completionOverAll(db, store?.id ?? '', clerkId, ...periodOf(text('dateType')));
    return [{ plan_sums: target, bill_ssum: sold, percents: percent }];
  },
);

service(
  'keloBrelService.service.user.QueryUserDepartmentService',
  { form: 'invoke', keys: 'user_id system_type' },
  ({ db, user }) =>
    workplacesOf(db, user).map(({ id, name }) => ({
      department_id: id,
      department_name: name,
    })),
);

/** The company that a store belongs to. */
service('mira-service-mobile/api/mobile/user/dealer', { form: 'microservice', keys: 'depart_id user_type' }, ({ db, store }) => {
  const company = byId(db.companies, store?.companyId ?? '');
  // The company's code, not its table id, goes out as the id.
  return company ? [{ department_user_id: company.code, department_name: company.name }] : [];
});
