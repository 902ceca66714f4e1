/*
 * Registers the services that report attendance in stores for a day or a month: by clerk, by date,
 * by person and across the stores that the caller may see. Most handlers let workOf collect the
 * shifts of the asked period, narrowed to one store or one clerk, and then group these shifts and
 * count them with their clocks. The two reports by person share peopleOf, so a person's figures
 * are worked out in the same way in both. Nothing here changes the database.
 */
import { visibleStores } from '../../server/ask';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { service } from '../../server/service';
import { storeRow } from '../../stores/rows';
import { askedClerk, askedStore, personRow } from '../../stores/staff';
import { daysOf, hourOf, scheduleRow, specialRowsOn } from '../rows';
import { byDay, clockKinds, countClocks, countsRow, type Work, workOf } from '../work';

const records = 'keloBrelService.service.signrecord';
const overview = 'keloBrelService.checkonwork';

/**
 * Counts persons rather than shifts: a user with two shifts among `works` adds 1, because the Set
 * drops the repeated id.
 */
const countPeople = (works: Work[]) => new Set(works.map(({ userId }) => userId)).size;

/** Each user who has shifts among `works`, with these shifts and their figures. */
const peopleOf = (db: Database, works: Work[]) =>
  db.users.flatMap((user) => {
    const own = works.filter(({ userId }) => userId === user.id);
    // flatMap makes an empty array vanish, so a user without shifts leaves no gap in the list. The
    // rows keep the order of db.users.
    return own.length ? { own, row: { ...personRow(user), ...countsRow(db, own) } } : [];
  });

service(`${records}.VQQueryDepotSignedByUserService`, { form: 'invoke', keys: 'depotId user_id queryDate' }, (ask) => [
  countsRow(ask.db, workOf(ask.db, ask.text('queryDate'), { userId: askedClerk(ask).id })),
]);

service(`${records}.QueryUserSpecialAttendanceRecordService`, { form: 'invoke', keys: 'depotId userId queryDate' }, (ask) => {
  const { id } = askedClerk(ask);
  const days = daysOf(ask.text('queryDate')).map((date) => [date, specialRowsOn(ask.db, id, date)] as const);
  // Only dates with at least one special row become keys, so the caller must expect dates of the
  // period to be absent.
  return Object.fromEntries(days.filter(([, rows]) => rows.length));
});

service(`${records}.VQQueryDepotSignedService`, { form: 'invoke', keys: 'depotId queryDate' }, (ask) =>
  byDay(workOf(ask.db, ask.text('queryDate'), { storeId: askedStore(ask).id })).map(([date, works]) => {
    const signCount = works.flatMap(({ clocks }) => clocks).length;
    // A shift takes two clocks, in and out: 5 shifts with 8 clocks give a shortNum of 2 * 5 - 8 =
    // 2. Dates after today get '' instead, since nobody can have clocked yet. Today is already
    // counted in full, including shifts that are still running.
    return {
      datetime: date,
      clerkPlanCount: countPeople(works),
      clerkSignCount: countPeople(works.filter(({ clocks }) => clocks.length)),
      signCount,
      unnomalState: countClocks(works, '2'),
      attendanceState: countClocks(works, '1'),
      shortNum: date > day() ? '' : 2 * works.length - signCount,
    };
  }),
);

service(`${records}.VQQueryDepotSignedDetailService`, { form: 'invoke', keys: 'depotId queryDate' }, (ask) => {
  const { db } = ask;
  // Worked out once for the whole period, so the figures in `row` cover all of it and repeat under
  // each date. Only planshifts and specialSignedEntity differ from date to date.
  const people = peopleOf(db, workOf(db, ask.text('queryDate'), { storeId: askedStore(ask).id }));
  // The app gets the kind of a clock as its position in clockKinds, written as text, so the order
  // of that list is part of the answer's format.
  const shiftOf = (work: Work) => ({
    ...scheduleRow(db, work),
    signList: work.clocks.map(({ kind, at, state }) => ({
      clock_typeArs: String(clockKinds.indexOf(kind)),
      clockTime: hourOf(at),
      clockState: state,
    })),
  });
  const peopleOn = (date: string) =>
    people.flatMap(({ own, row }) => {
      // On a given date a person is listed for a shift or for a special row. With neither, the
      // empty array removes the person from that date only.
      const planshifts = own.filter((work) => work.date === date).map(shiftOf);
      const specialSignedEntity = specialRowsOn(db, row.user_id, date);
      return planshifts.length || specialSignedEntity.length ? { ...row, planshifts, specialSignedEntity } : [];
    });
  // Each day of the period gets a key, even when its list of people is empty.
  return Object.fromEntries(daysOf(ask.text('queryDate')).map((date) => [date, peopleOn(date)]));
});

// The Map is keyed by city code, so three stores in one city give a single row.
service('com.kelo.app.service_ckdepot.QueryDepartment_TownService', { form: 'invoke', keys: 'user_id' }, ({ db, user }) => [
  ...new Map(
    visibleStores(db, user).map(({ cityCode, city }) => [cityCode, { department_town: cityCode, area_name: city }]),
  ).values(),
]);

service(
  `${overview}.VqCheckDepotOnWorkService`,
  { form: 'invoke', keys: 'user_id queryDate departmentTown departmentName pageindex pageSize', search: 'departmentName' },
  (ask) => {
    // An empty town means no restriction by city; the search on the store's name applies in both
    // cases.
    const town = ask.text('departmentTown');
    const stores = visibleStores(ask.db, ask.user).filter(
      (store) => (!town || store.cityCode === town) && ask.matches(store.name),
    );
    // Stores without shifts are dropped before paging, so they take up no places on a page.
    return ask.page(
      stores.flatMap((store) => {
        const works = workOf(ask.db, ask.text('queryDate'), { storeId: store.id });
        return works.length ? { ...storeRow(ask.db, store), ...countsRow(ask.db, works), usernum: countPeople(works) } : [];
      }),
    );
  },
);

// Uses the same people and figures as the detail by date, but keeps only `row` and leaves the
// shifts out.
service(
  `${overview}.VqCheckDepotDetailService`,
  { form: 'invoke', keys: 'user_id queryDate depotId pageindex pageSize' },
  (ask) =>
    ask.page(peopleOf(ask.db, workOf(ask.db, ask.text('queryDate'), { storeId: askedStore(ask).id })).map(({ row }) => row)),
);
