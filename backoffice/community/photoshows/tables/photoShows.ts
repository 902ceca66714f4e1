/*
 * Defines photo shows and their log, and fills both tables with demo data. Shows come from two
 * sources: those named by deals, whose goods are taken from the bill, and 36 made-up ones. The log
 * is then derived from the finished shows, with demoShares adding what clerks sent to customers,
 * so the shows, deals, bills and users must be available before it.
 */
import { managerRole } from '../../../clerks/tables/people';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { random } from '../../../server/random';
import { demoShares } from '../../readings/shares';

/** Photos of an outfit, which a clerk shares with customers. */
export interface PhotoShow {
  id: string;
  userId: string;
  text: string;
  /**
   * Date, space and time as text with fixed widths, so that comparing the strings compares the
   * moments.
   */
  createdAt: string;
  photos: string[];
  /**
   * Empty when no goods are linked to the show.
   */
  styleColorIds: string[];
  official: boolean;
}

/** Records that a user has read or shared a photo show. */
export interface PhotoShowLog {
  photoShowId: string;
  /** "2" read, "3" shared. */
  kind: string;
  userId: string;
  at: string;
}

declare module '../../../server/database' {
  interface Database {
    photoShows: PhotoShow[];
    photoShowLogs: PhotoShowLog[];
  }
}

const texts = [
  '今天刚到的新款，上身很显气质，通勤约会都合适。',
  '这一身顾客试了都说好，尺码不多了，喜欢的抓紧。',
  '本周主推搭配，面料亲肤，怎么穿都不出错。',
  '换季第一件就它了！\n里搭打底衫，外出直接穿走。',
  '橱窗同款到店，欢迎来试。',
  '给老会员留了几件，微信找我就行。',
  '小个子也能穿的长款，拍照很上镜。',
];

/** The photo shows through which something was sold. */
const sold = (db: Database): PhotoShow[] =>
  db.deals
    .filter(({ photoShowId }) => photoShowId)
    .map(({ id, photoShowId, clerkId }, at) => {
      // A deal has the same id as its bill. A deal without a bill would throw here.
      const { lines, soldAt } = byId(db.bills, id)!;
      const styleIds = lines.map(({ skuId }) => byId(db.skus, skuId)!.styleId);
      const shown = db.styleColors.filter(({ styleId }) => styleIds.includes(styleId));
      // The show is dated 09:35 on the day of the sale, five minutes before demoShares has the
      // clerk send it at 09:40.
      return {
        id: photoShowId,
        userId: clerkId,
        text: texts[at % 3]!,
        createdAt: `${soldAt.slice(0, 10)} 09:35:00`,
        photos: shown.map(({ picture }) => picture),
        styleColorIds: shown.map((styleColor) => styleColor.id),
        official: at % 3 === 2,
      };
    });

/** Further photo shows by clerks and head office, some without goods to buy. */
function posted(db: Database): PhotoShow[] {
  const chance = random('photo shows');
  const ofStore = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
  // Taken by position: the first two active store users play clerk and manager, so the order of
  // the users table matters.
  const [clerk, manager] = ofStore;
  const office = db.users.find(({ code }) => code === 'office')!;
  const others = ofStore.filter(({ storeId, roleIds }) => storeId !== '101' || !roleIds.includes(managerRole));
  return Array.from({ length: 36 }, (_, at) => {
    // In each six shows the first three go to manager, office and clerk. Remainders 3 to 5 have no
    // entry, so the author is picked from the others.
    const author = { 0: manager, 1: office, 2: clerk }[at % 6] ?? chance.pick(others);
    // Stopping ten short of the end leaves room for the longest slice, nine style colours.
    const first = chance.between(0, db.styleColors.length - 10);
    const shown = db.styleColors.slice(first, first + [3, 9, 1, 4, 2, 6][at % 6]!);
    // Three shows fall on each day, at 19, 16 and 13 o'clock, going back from yesterday. Show 5,
    // for example, is two days old, as 1 + floor(5 / 3) = 2, and from 19 - 2 * 3 = 13 o'clock.
    return {
      id: String(850001 + at),
      userId: author!.id,
      text: texts[at % texts.length]!,
      createdAt: `${day(-1 - Math.floor(at / 3))} ${19 - (at % 3) * 3}:${chance.between(10, 59)}:00`,
      photos: shown.map(({ picture }) => picture),
      styleColorIds: at % 4 === 3 ? [] : shown.slice(0, 3).map(({ id }) => id),
      official: author === office,
    };
  });
}

tables({
  photoShows: (db) => [...posted(db), ...sold(db)],

  photoShowLogs(db) {
    const chance = random('photo show logs');
    const staff = db.users.filter(({ type }) => type === '2');
    const logs = db.photoShows.flatMap(({ id: photoShowId, createdAt, userId }) => {
      const readers = Array.from({ length: chance.between(2, 25) }, () => chance.pick(staff).id);
      const log = (kind: string) => (reader: string) => ({ photoShowId, kind, userId: reader, at: createdAt });
      // The author stands first among the sharers: a draw of 2 logs a share by the author and one
      // by the first reader. The same person can be drawn as a reader more than once.
      return [...readers.map(log('2')), ...[userId, ...readers].slice(0, chance.between(0, 4)).map(log('3'))];
    });
    return [...logs, ...demoShares(db)];
  },
});
