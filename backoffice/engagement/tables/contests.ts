import { tables } from '../../server/database';
import { day } from '../../server/days';

/** A contest on sales figures. */
export interface Contest {
  id: string;
  title: string;
  cover: string;
  /** HTML. */
  body: string;
  begin: string;
  end: string;
  /** Clerks can sign up until this time. Stores and companies take part without signing up. */
  joinUntil: string;
  /** The competitors: "0" clerks, "1" stores, "2" companies. */
  between: string;
  /** Numbers of the `measures` in `ranking.ts`, joined by ",". */
  measures: string;
  joinedIds: string[];
  pinned: boolean;
}

declare module '../../server/database' {
  interface Database {
    contests: Contest[];
  }
}

/** `begin`, `end` and `joinUntil` are days from today. */
type Row = [title: string, between: string, measures: string, begin: number, end: number, joinUntil: number];

const rows: Row[] = [
  ['本月销售之星', '0', '0,1,2,3,7', -12, 9, 5],
  ['连带率挑战赛', '0', '8,1,0', -20, 3, -15],
  ['门店龙虎榜', '1', '0,1,2,3,4,5,6,7,8', -15, 15, 0],
  ['区域公司对抗赛', '2', '0,3,4', -45, -16, 0],
  ['周末冲刺赛', '0', '0,7,5,6', 2, 5, 1],
];

tables({
  contests(db) {
    const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    return rows.map(([title, between, measures, begin, end, joinUntil], at) => ({
      id: String(8601 + at),
      title,
      cover: `DepotDisplay/Original/contest${at}.svg`,
      body: `<p>${title}开始啦！按活动期间的实际业绩排名，前三名获得金币和奖杯。</p><ol><li>第一名：500金币</li><li>第二名：300金币</li><li>第三名：200金币</li></ol>`,
      begin: `${day(begin)} 00:00:00`,
      end: `${day(end)} 23:59:59`,
      joinUntil: between === '0' ? `${day(joinUntil)} 18:00:00` : '',
      between,
      measures,
      // The demo clerk has joined only the second contest.
      joinedIds: between === '0' ? clerks.slice(at === 1 ? 0 : 1, 26 - at * 5).map(({ id }) => id) : [],
      pinned: at === 0,
    }));
  },
});
