/*
 * Lets the people of an office clock in and out there, and reports these clocks together with
 * their store visits by day, by month and by person. doneBy is the common source: it picks the
 * clocks and visits of some users for a period, and dayRow, monthRow and clockRow turn them into
 * rows. Services that need an office take it from the caller's membership through ownOffice, which
 * refuses a caller without one. Only AddOfficeSignService writes, by adding a line to
 * officeClocks.
 */
import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import type { Office } from '../../stores/tables/places';
import { personRow } from '../../stores/staff';
import { isColleague, isOwnOffice, officeIdOf } from '../offices';
import { daysOf, distanceTo, hourOf, notLeftYet } from '../rows';
import type { OfficeClock, StoreVisit } from '../tables/offices';
import { readKind } from '../work';

const offices = 'keloBrelService.service.office';

/** The distance from the office beyond which a clock counts as abnormal. */
const radiusMetres = 100;

/**
 * Finds the office by the caller's membership and not by a sent office_id. It throws instead of
 * returning nothing, so the services can use the result without a check.
 */
function ownOffice({ db, user }: Ask): Office {
  const office = byId(db.offices, officeIdOf(db, user.id) ?? '');
  if (!office) throw new Refusal('当前用户没有绑定办事处');
  return office;
}

/**
 * The rules for user_id and office_id that the services below share. A service that takes both
 * fields spreads the two objects into one.
 */
const whose = { user_id: isColleague };
const ofOffice = { office_id: isOwnOffice };

function membersOf(ask: Ask): string[] {
  const { id } = ownOffice(ask);
  return ask.db.officeMembers.filter(({ officeId }) => officeId === id).map(({ userId }) => userId);
}

/** An inspector who visits a store by an inspection plan clocks in and out with the inspection report. */
const inspections = (db: Database): StoreVisit[] =>
  db.inspectionReports
    .filter(({ arrivedAt, leftAt }) => arrivedAt || leftAt)
    .map(({ userId, storeId, arrivedAt, leftAt }) => {
      // A report may lack the arrival, so the date then comes from the departure. The filter above
      // has dropped reports with neither, so one of the two is there to cut the first ten
      // characters from.
      return { userId, storeId, date: (arrivedAt || leftAt).slice(0, 10), arrivedAt, leftAt };
    });

/** The clocks and the store visits of these users, on a day or in a month. */
const doneBy = (db: Database, userIds: string[], period: string) => ({
  clocks: db.officeClocks.filter(({ userId, at }) => userIds.includes(userId) && at.startsWith(period)),
  visits: [...db.storeVisits, ...inspections(db)].filter(
    ({ userId, date }) => userIds.includes(userId) && date.startsWith(period),
  ),
});

/**
 * Both lists are chosen by the beginning of a date, so the same function serves a month (yyyy-MM)
 * and a single day (yyyy-MM-dd).
 */
type Done = ReturnType<typeof doneBy>;

const distinct = (values: string[]) => new Set(values).size;
/**
 * -1 means no clock, 2 too far away and 0 near enough. The limit itself still counts as near: 100
 * metres gives 0, 100.1 gives 2.
 */
const stateOf = (clock?: OfficeClock) => (!clock ? -1 : clock.deviation > radiusMetres ? 2 : 0);

/** A record of the brand's server has fields for both clocks of a day, but holds only one clock. */
function clockRow(made: OfficeClock) {
  // Called without a clock, it fills the side with placeholders: state -1, deviation 0 and empty
  // texts. Both sides thus have the same fields in each record.
  const side = (name: string, clock?: OfficeClock) => ({
    [`${name}_sign_time`]: hourOf(clock?.at),
    [`${name}_state`]: stateOf(clock),
    [`${name}_location`]: clock?.place ?? '',
    [`${name}_deviation`]: clock?.deviation ?? 0,
    [`${name}_reason`]: clock?.reason ?? '',
  });
  return made.kind === '上班' ? { ...side('start', made), ...side('end') } : { ...side('start'), ...side('end', made) };
}

/**
 * Expects what was done on one date. check_num counts stores and check_number counts visits, so
 * two visits to the same store give 1 and 2. One clock that is too far away is enough to set
 * sign_state to 2 for the day.
 */
function dayRow(date: string, { clocks, visits }: Done) {
  // Empty times are left out before sorting. The sorted texts put the earliest time first and the
  // latest last, which gives the first arrival and the last departure even if they belong to
  // different visits.
  const times = (field: 'arrivedAt' | 'leftAt') => visits.flatMap((visit) => visit[field] || []).sort();
  return {
    date_time: date,
    sign_num: clocks.length,
    sign_state: clocks.some((clock) => stateOf(clock) === 2) ? 2 : 0,
    check_num: distinct(visits.map(({ storeId }) => storeId)),
    check_number: visits.length,
    check_on_time: hourOf(times('arrivedAt')[0]),
    check_out_time: hourOf(times('leftAt').at(-1)),
  };
}

/**
 * Separates days from events: two clocks on each of three days give a sign_day of 3 and a
 * sign_nums of 6. The same store visited on two days adds 1 to check_nums and 2 to check_numbers.
 */
const monthRow = ({ clocks, visits }: Done) => ({
  sign_day: distinct(clocks.map(({ at }) => at.slice(0, 10))),
  sign_nums: clocks.length,
  check_day: distinct(visits.map(({ date }) => date)),
  check_nums: distinct(visits.map(({ storeId }) => storeId)),
  check_numbers: visits.length,
});

/** The days of the asked month on which any of these users made a clock or a visit. */
const busyDays = (ask: Ask, userIds: string[]) =>
  daysOf(ask.text('query_date'))
    .map((date) => ({ date, done: doneBy(ask.db, userIds, date) }))
    .filter(({ done }) => done.clocks.length || done.visits.length);

service(`${offices}.QueryOfficeInfoService`, { form: 'invoke', keys: ['user_id', 'user_id loc_x loc_y'], whose }, (ask) => {
  const office = ownOffice(ask);
  // Looks at the caller's own clocks of today, whichever user_id was sent.
  const { clocks } = doneBy(ask.db, [ask.user.id], day());
  const timeOf = (kind: string) => hourOf(clocks.find((clock) => clock.kind === kind)?.at);
  return {
    office_id: office.id,
    office_name: office.name,
    office_add: office.address,
    loc_x: office.lng,
    loc_y: office.lat,
    distances: distanceTo(ask, office),
    start_sign_time: timeOf('上班'),
    end_sign_time: timeOf('下班') || notLeftYet,
  };
});

service(`${offices}.QueryOfficeSignReasonListService`, { form: 'invoke', keys: 'query_search type=1' }, (ask) =>
  ask.db.officeClockReasons.filter((reason) => ask.matches(reason)).map((REASON) => ({ REASON })),
);

service(
  `${offices}.AddOfficeSignService`,
  { form: 'invoke', keys: 'office_id user_id clock_type loc_x loc_y locate reason', whose: { ...whose, ...ofOffice } },
  (ask) => {
    const [office, kind, userId] = [ownOffice(ask), readKind(ask.text('clock_type')), ask.user.id];
    // Each kind can be clocked once a day. The test runs before anything is stored, so a refused
    // second call leaves the first clock as it was.
    if (doneBy(ask.db, [userId], day()).clocks.some((clock) => clock.kind === kind)) throw new Refusal(`今日已打过${kind}卡`);
    // The time is read once, so the stored clock and the hour in the answer agree.
    const [at, place, reason] = [now(), ask.text('locate'), ask.text('reason')];
    // Stores the measured distance and not a verdict. stateOf compares it with radiusMetres on
    // reading, so another radius would also change how old clocks are judged.
    ask.db.officeClocks.push({
      userId,
      officeId: office.id,
      kind,
      at,
      place,
      deviation: Number(distanceTo(ask, office)),
      reason,
    });
    return hourOf(at);
  },
);

service(`${offices}.QueryPersonalOfficeSignedService`, { form: 'invoke', keys: 'user_id query_date', whose }, (ask) => {
  // Called only for its refusal; the office itself isn't needed here.
  ownOffice(ask);
  // A day with visits but no clocks is listed too, with an empty signList.
  return busyDays(ask, [ask.text('user_id')]).map(({ date, done }) => ({
    ...dayRow(date, done),
    signList: done.clocks.map(clockRow),
  }));
});

service(
  `${offices}.QueryOfficeUserSignedMonTitleService`,
  { form: 'invoke', keys: 'user_id query_date office_id', whose: { ...whose, ...ofOffice } },
  (ask) => {
    ownOffice(ask);
    return monthRow(doneBy(ask.db, [ask.text('user_id')], ask.text('query_date')));
  },
);

// Adds up all members of the office by day. If one member clocks twice and two others once,
// sign_num is 4 and sign_persons is 3.
service(`${offices}.QueryOfficeSignedSplitService`, { form: 'invoke', keys: 'office_id query_date', whose: ofOffice }, (ask) =>
  busyDays(ask, membersOf(ask)).map(({ date, done }) => ({
    ...dayRow(date, done),
    sign_persons: distinct(done.clocks.map(({ userId }) => userId)),
    check_persons: distinct(done.visits.map(({ userId }) => userId)),
  })),
);

service(`${offices}.QueryOfficeSignedDetailService`, { form: 'invoke', keys: 'office_id query_date', whose: ofOffice }, (ask) => {
  const { db } = ask;
  const month = ask.text('query_date');
  // The month's figures are worked out once per member and repeated under each date. The `!`
  // relies on every member's id being among db.users.
  const people = membersOf(ask).map((id) => ({ ...personRow(byId(db.users, id)!), ...monthRow(doneBy(db, [id], month)) }));
  const peopleOn = (date: string) =>
    people.map((person) => {
      const done = doneBy(db, [person.user_id], date);
      // The month's sign_nums and the day's sign_num differ in name, as do the check fields, so
      // neither set overwrites the other in this spread.
      return { ...person, ...dayRow(date, done), signRecordEntities: done.clocks.map(clockRow) };
    });
  // Dates after today are left out. Each remaining date lists all members, also those who did
  // nothing that day, whereas busyDays skips idle dates.
  return Object.fromEntries(daysOf(month).flatMap((date) => (date > day() ? [] : [[date, peopleOn(date)]])));
});
