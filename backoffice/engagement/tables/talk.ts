import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/**
 * What a comment or log is about: 0 store activity, 1 comment, 2 article, 3 forum post, 4 sales contest, 5 live stream,
 * 6 learning material or answer, 8 feedback.
 */
export interface Target {
  targetKind: string;
  targetId: string;
}

export interface Comment extends Target {
  id: string;
  /** "0" comment, "1" praise, "2" share. */
  kind: string;
  userId: string;
  createdAt: string;
  text: string;
  files: object[];
  /** The comment that this one answers, or "". */
  replyToId: string;
  read: boolean;
}

/** What somebody did with a piece of content: 0 read, 1 praise, 2 share, 3 comment, 4 buy. */
export interface ContentLog extends Target {
  kind: string;
  userId: string;
  at: string;
}

export interface Activity {
  id: string;
  title: string;
  cover: string;
  body: string;
  begin: string;
  end: string;
  createdAt: string;
  userId: string;
}

declare module '../../server/database' {
  interface Database {
    activities: Activity[];
    comments: Comment[];
    contentLogs: ContentLog[];
  }
}

const titles = [
  '春日焕新会员专场',
  '周年庆满减',
  '新品品鉴会',
  '老客回店礼',
  '周末穿搭课堂',
  '社群秒杀夜',
  '换季清仓',
  '会员生日月',
];
const remarks = [
  '已通知店里的老会员',
  '这个力度顾客很喜欢',
  '请问赠品什么时候到店？',
  '陈列照片可以参考杭州店',
  '昨天来了十几位会员',
  '海报能再发一份吗？',
];

tables({
  // Running, ended and yet to come.
  activities: (db) =>
    titles.map((title, at) => ({
      id: String(8101 + at),
      title,
      cover: db.styleColors[at * 9]!.picture,
      body: `<p>${title}：活动期间请各店提前备货，并邀约会员到店。</p>`,
      begin: day(at * 8 - 40),
      end: day(at * 8 - 20),
      createdAt: `${day(at * 8 - 45)} 10:00:00`,
      userId: db.users[3]!.id,
    })),

  comments(db) {
    const chance = random('comments');
    const clerks = db.users.filter(({ type }) => type === '2');
    return db.activities.flatMap(({ id: targetId }, at) =>
      Array.from({ length: chance.between(4, 30) }, (_, nth) => ({
        id: String(830001 + at * 100 + nth),
        targetKind: '0',
        targetId,
        kind: chance.pick(['0', '0', '1', '2']),
        userId: chance.pick(clerks).id,
        createdAt: `${day(-nth)} ${chance.between(10, 20)}:${chance.between(10, 59)}:00`,
        text: chance.pick(remarks),
        files: [],
        replyToId: '',
        read: nth > 3,
      })),
    );
  },

  contentLogs: () => [],
});
