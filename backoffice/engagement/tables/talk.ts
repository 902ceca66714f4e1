import { feedbackTalk } from '../../forum/feedback/talk';
import { forumTalk } from '../../forum/posts/talk';
import { talkOfAnswers } from '../../forum/questions/talk';
import { earlierReads } from '../../learning/articles/reading';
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
  /** The comment to which this one replies, or "". */
  replyToId: string;
  read: boolean;
}

/** What a user did with a piece of content: 0 read, 1 praise, 2 share, 3 comment, 4 buy. */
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
  '新年陈列大赛',
  '换季清仓',
  '会员生日月',
];
/** A picture on the home tab leads to this activity. */
const featured = { title: '新年陈列大赛', id: '5001' };

const remarks = [
  '已通知店里的老会员',
  '这个力度顾客很喜欢',
  '请问赠品什么时候到店？',
  '陈列照片可以参考杭州店',
  '昨天来了十几位会员',
  '海报能再发一份吗？',
];
const answers = ['收到，谢谢！', '我们店也是这样', '赠品周三到', '可以私信我要海报'];

const body = (title: string) =>
  `<p><b>${title}</b>：活动期间请各店提前备货，并邀约会员到店。</p><h3>活动安排</h3><ul><li>活动前三天完成会员邀约</li><li>每天闭店前上传陈列照片</li></ul>
<table><tr><th>满额</th><th>赠品</th></tr><tr><td>800元</td><td>帆布袋</td></tr><tr><td>1500元</td><td>羊绒围巾</td></tr></table><p>赠品数量有限，赠完即止。</p>`;

const photo = (nth: number) => ({ url: `DepotDisplay/Original/talk${nth}.svg`, media_type: '0', order_index: 0 });

tables({
  // Some activities are running, some have ended, and some are yet to come.
  activities: (db) =>
    titles.map((title, at) => ({
      id: title === featured.title ? featured.id : String(8101 + at),
      title,
      cover: `DepotDisplay/Original/activity${at}.svg`,
      body: body(title),
      begin: day(at * 8 - 40),
      end: day(at * 8 - 20),
      createdAt: `${day(at * 8 - 45)} 10:00:00`,
      userId: db.users[3]!.id,
    })),

  comments(db) {
    const chance = random('comments');
    const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    // The demo clerk and her manager have praised nothing yet, and so can try it anywhere.
    const others = clerks.slice(2);
    const targets: Target[] = [
      ...db.activities.map(({ id }) => ({ targetKind: '0', targetId: id })),
      ...db.contests.map(({ id }) => ({ targetKind: '4', targetId: id })),
    ];
    const ofEvents = targets.flatMap((target, at) => {
      const of = (nth: number) => String(830001 + at * 1000 + nth);
      const common = { files: [], replyToId: '', read: true, text: '' };
      const talk: Comment[] = Array.from({ length: chance.between(8, 30) }, (_, nth) => ({
        ...common,
        ...target,
        id: of(nth),
        kind: '0',
        userId: chance.pick(clerks).id,
        createdAt: `${day(-nth - 1)} ${chance.between(10, 20)}:${chance.between(10, 59)}:00`,
        text: chance.pick(remarks),
        // The newest comment has more photos than the page shows at once, the next one has a video.
        files: Array.from({ length: [12, 1][nth] ?? (nth % 4 ? 0 : chance.between(1, 3)) }, (_, order_index) => ({
          ...photo(at * 20 + nth + order_index),
          order_index,
          ...(nth === 1 && { url: 'Attachment/talk.mp4', media_type: '1' }),
        })),
        read: nth > 3,
      }));
      const praises = others.slice(at, at + chance.between(3, 20)).map(({ id: userId }, nth) => ({
        ...common,
        ...target,
        id: of(100 + nth),
        kind: '1',
        userId,
        createdAt: `${day(-nth)} 09:${chance.between(10, 59)}:00`,
      }));
      const below = talk.slice(0, 6).flatMap((comment, nth) => {
        const about = { ...common, targetKind: '1', targetId: comment.id };
        const replies = Array.from({ length: chance.between(0, 4) }, (_, place) => ({
          ...about,
          id: of(200 + nth * 50 + place),
          kind: '0',
          userId: chance.pick(clerks).id,
          createdAt: `${comment.createdAt.slice(0, 10)} 21:${10 + place}:00`,
          text: chance.pick(answers),
          replyToId: place > 1 ? of(200 + nth * 50) : '',
        }));
        const likes = others.slice(nth, nth + chance.between(0, 8)).map(({ id: userId }, place) => ({
          ...about,
          id: of(220 + nth * 50 + place),
          kind: '1',
          userId,
          createdAt: comment.createdAt,
        }));
        return [...replies, ...likes];
      });
      return [...talk, ...praises, ...below];
    });
    return [...ofEvents, ...forumTalk(db), ...feedbackTalk(db), ...talkOfAnswers(db)];
  },

  // Users who have commented on or praised a piece of content have also read it, and so have some others.
  contentLogs(db) {
    const chance = random('content logs');
    const ofTalk = db.comments.flatMap(({ targetKind, targetId, userId, createdAt: at }) =>
      targetKind === '1'
        ? []
        : [userId, chance.pick(db.users).id].map((reader) => ({ targetKind, targetId, kind: '0', userId: reader, at })),
    );
    return [...ofTalk, ...earlierReads(db)];
  },
});
