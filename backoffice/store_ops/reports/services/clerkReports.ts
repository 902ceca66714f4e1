/*
 * Lets clerks open, refresh, save and hand in their daily reports, and lists the reports handed in
 * at a store. Opening a report creates its record if needed, and saving only accepts the id of an
 * existing record, so a phone has to open a report before it can save it. An empty `submittedAt`
 * marks a draft, and this state decides what refreshing and saving may change.
 */
import { askedStore, staffOf } from '../../../stores/staff';
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import type { ClerkReport } from '../tables/reports';
import { reportWriter } from '../writing';

const reports = 'keloBrelService.service.clerkreport';

/** The caller's store. Clerks can only write reports of their own. */
function ownStore(ask: Ask): string {
  // The id in the call has to match the signed-in user. The functions below can then use `user.id`
  // for the report's owner.
  if (ask.text('user_id') !== ask.user.id) throw new Refusal('只能填写自己的日报');
  return askedStore(ask).id;
}

/** The caller's report of today or yesterday. If there is none, a new one begins with the figures of the day. */
function reportAsked(ask: Ask): ClerkReport {
  const { db, user, text } = ask;
  const storeId = ownStore(ask);
  // "2" stands for yesterday, and any other value gives today.
  const date = day(text('date_type') === '2' ? -1 : 0);
  // Looking for a known report first keeps it to one for each user, store and day, however often
  // the phone asks.
  const known = db.clerkReports.find((one) => one.userId === user.id && one.storeId === storeId && one.date === date);
  if (known) return known;
  const written = reportWriter(db)(user.id, date);
  const report = { id: db.newId(), userId: user.id, storeId, date, text: written, photos: [], submittedAt: '' };
  // The new draft is stored at once although this is a query, because the id sent to the phone
  // must be found when the report is saved.
  db.clerkReports.push(report);
  return report;
}

/**
 * Asks for three fields only, so it also takes the merged object of the refresh service, which
 * isn't a stored report.
 */
const contentRow = ({ id, text, photos }: Pick<ClerkReport, 'id' | 'text' | 'photos'>) => ({
  report_id: id,
  content: text,
  list: photos.map((path) => ({ report_img: path })),
});

const ofDay = { form: 'invoke', keys: 'user_id depot_id date_type' } as const;

service(`${reports}.QueryClerkReportContentService`, ofDay, (ask) => contentRow(reportAsked(ask)));

/** Writes the report's figures again. A report that was handed in isn't changed; the phone only gets the new text. */
service(`${reports}.QueryClerkReportRefreshContentService`, ofDay, (ask) => {
  const report = reportAsked(ask);
  // The photos are emptied as well, so refreshing a draft removes the pictures saved with it.
  const fresh = { text: reportWriter(ask.db)(ask.user.id, report.date), photos: [] };
  if (!report.submittedAt) Object.assign(report, fresh);
  return contentRow({ ...report, ...fresh });
});

service(
  `${reports}.SaveClerkReportService`,
  { form: 'invoke', keys: 'user_id depot_id content type report_id photo_str report_date', whose: { report_id: 'clerkReports' } },
  (ask) => {
    const { db, user, text, list } = ask;
    const storeId = ownStore(ask);
    const report = byId(db.clerkReports, text('report_id'));
    // The id alone isn't enough: owner, store and date have to fit too, and each mismatch gets the
    // same answer as an unknown id.
    if (!report || report.userId !== user.id || report.storeId !== storeId || report.date !== text('report_date'))
      throw new Refusal('日报不存在');
    const isSubmitted = text('type') === '1';
    // Saving a handed-in report as a draft would clear its `submittedAt` and take it off the
    // store's list, so only handing it in again is allowed.
    if (report.submittedAt && !isSubmitted) throw new Refusal('日报已提交，修改后请重新提交');
    // Text and photos are replaced as a whole, not merged. Handing in again also sets a new time.
    Object.assign(report, { text: text('content'), photos: list('photo_str'), submittedAt: isSubmitted ? now() : '' });
  },
);

service(
  `${reports}.QueryVQSingleClerkDeportService`,
  { form: 'invoke', keys: 'pageindex pagesize user_id depot_id query beg_date end_date', search: 'query' },
  (ask) => {
    const { db, text } = ask;
    const storeId = askedStore(ask).id;
    // Drafts are left out, and without a `user_id` the reports of all clerks are searched. The
    // latest day comes first, and within a day the report handed in last.
    const found = db.clerkReports
      .filter(
        (report) =>
          report.storeId === storeId &&
          report.submittedAt &&
          (!text('user_id') || report.userId === text('user_id')) &&
          ask.during(report.date) &&
          ask.matches(byId(db.users, report.userId)?.name),
      )
      .sort((one, other) => other.date.localeCompare(one.date) || other.submittedAt.localeCompare(one.submittedAt));
    return pageOf(ask, found, (report) => {
      // The clerk may be missing from the users, in which case the report is still listed, with an
      // empty name and picture.
      const clerk = byId(db.users, report.userId);
      return {
        reportDate: report.date,
        CONTENT: report.text,
        CLERKIMGLIST: report.photos.map((path) => ({ report_img: path })),
        USER_IMG: clerk?.photo ?? '',
        USER_NAME: clerk?.name ?? '',
        HHANDMI: report.submittedAt.slice(11, 16),
      };
    });
  },
);

service('com.kelo.app.service.clerkreport.QueryDepotClerkService', { form: 'invoke', keys: 'depot_id' }, (ask) =>
  staffOf(ask.db, askedStore(ask).id).map(({ id, name }) => ({ USER_ID: id, USER_NAME: name })),
);
