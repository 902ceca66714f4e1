/*
 * Declares the tables that follow a store's mending of inspection findings, adds them to
 * `Database` by declaration merging, and gives `tables` a function that fills each. Both draw on
 * the inspection reports and their item results. `rectifyRecords` also reads `rejections` from
 * `rectifications`, so that table has to be filled before it.
 */
import { managersOf } from '../../../stores/staff';
import { tables } from '../../../server/database';
import { dayText } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { random } from '../../../server/random';

/** How far a store has come with mending what a report found. */
export interface Rectification {
  /** The id of the report. */
  id: string;
  /** "0" the store is mending, "2" the auditor has to review, "1" done. */
  state: string;
  rejections: number;
}

/** A store's attempt to mend an item, with the auditor's answer. Photos and videos are paths joined by ",". */
export interface RectifyRecord {
  id: string;
  reportId: string;
  itemId: string;
  /** "0" not reviewed yet, "1" passed, "2" rejected. */
  result: string;
  text: string;
  photos: string;
  videos: string;
  userId: string;
  at: string;
  checkText: string;
  checkPhotos: string;
  checkVideos: string;
  checkerId: string;
  checkedAt: string;
}

declare module '../../../server/database' {
  interface Database {
    /** `rectificationOf` adds a task's record when the record is first needed. */
    rectifications: Rectification[];
    rectifyRecords: RectifyRecord[];
  }
}

const fixes = ['已更换并检查，现场照片如下', '已重新整理，并安排专人每日检查', '已补齐，晨会上向全员说明了标准'];

/**
 * Replaces the time of day and moves the date. `setDate` rolls over month ends, so one day after
 * 31 May is 1 June.
 */
const daysAfter = (time: string, days: number, hour: string) => {
  const date = new Date(time.replace(' ', 'T'));
  date.setDate(date.getDate() + days);
  return `${dayText(date)} ${hour}`;
};

tables({
  rectifications: (db) =>
    db.inspectionReports.flatMap(({ id, rectifyBy }, at) => {
      const results = db.itemResults.filter(({ reportId, result }) => reportId === id && result !== '1');
      // Without `rectifyBy`, without a result other than "1", or while one is still "0", the
      // report gets no record here; `flatMap` drops the empty array.
      if (!rectifyBy || !results.length || results.some(({ result }) => result === '0')) return [];
      const isDone = results.every(({ result }) => result === '3');
      // `at` counts skipped reports too, so a rejection falls on positions 0, 4, 8 and so on only
      // where a record is made.
      return { id, state: isDone ? '1' : '2', rejections: at % 4 === 0 ? 1 : 0 };
    }),

  rectifyRecords(db) {
    const chance = random('rectifyRecords');
    // Filtering comes before numbering, so ids have no gaps from other results: `at` 3 gives 9007
    // for the current attempt and 9008 for a rejected one.
    return db.itemResults
      .filter(({ result }) => result === '2' || result === '3')
      .flatMap(({ reportId, itemId, result }, at) => {
        const report = byId(db.inspectionReports, reportId)!;
        const [manager] = managersOf(db, report.storeId);
        const waiting = {
          reportId,
          itemId,
          id: String(9001 + at * 2),
          result: '0',
          text: chance.pick(fixes),
          photos: `DepotDisplay/Original/rectify-${reportId}-${itemId}.svg`,
          videos: '',
          userId: manager.id,
          at: daysAfter(report.date, 1, '11:20:00'),
          checkText: '',
          checkPhotos: '',
          checkVideos: '',
          checkerId: '',
          checkedAt: '',
        };
        const passed = {
          ...waiting,
          result: '1',
          checkText: '整改到位',
          checkerId: report.userId,
          checkedAt: daysAfter(report.date, 2, '15:40:00'),
        };
        // The times tell one story: sent on day 0 at 20:10, rejected on day 1 at 09:30, sent again
        // at 11:20, passed on day 2 at 15:40.
        const rejected = {
          ...passed,
          id: String(9002 + at * 2),
          result: '2',
          text: '已安排处理',
          checkText: '照片看不出整改结果，请重拍',
          at: daysAfter(report.date, 0, '20:10:00'),
          checkedAt: daysAfter(report.date, 1, '09:30:00'),
        };
        // `rejections` belongs to the report, so one rejection there gives each of its items in
        // this list an earlier, rejected attempt.
        const isSecond = Boolean(byId(db.rectifications, reportId)?.rejections);
        return [result === '3' ? passed : waiting, ...(isSecond ? [rejected] : [])];
      });
  },
});
