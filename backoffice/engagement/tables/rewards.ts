import { type Database, tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** Gold that a user has earned or, below 0, spent. */
export interface GoldEntry {
  id: string;
  userId: string;
  /** 1001 sign-in, 1003 learning, 1006 notices, 1009 member tags, 1010 care, 1011 member contact, …; "" when spent. */
  reason: string;
  subReason: string;
  /** The article or member for which the user got the gold, or "". */
  refId: string;
  change: number;
  at: string;
  /** What the gold was for, if the reason doesn't say it. */
  remark?: string;
}

/** A rule by which users earn gold. */
export interface GoldRule {
  reason: string;
  subReason: string;
  name: string;
  /** How many members, days, comments or percent the rule asks for, and up to how many it applies. */
  from: number;
  to: number;
  gold: number;
  note: string;
}

declare module '../../server/database' {
  interface Database {
    gold: GoldEntry[];
    goldRules: GoldRule[];
    signIns: { userId: string; day: string }[];
    /** The member cards that users have bound. Their gold can turn into points on these cards. */
    ownCards: { userId: string; memberId: string }[];
  }
}

export const reasonNames: Record<string, string> = {
  '1001': '每日签到',
  '1002': '经验分享',
  '1003': '完成学习任务',
  '1005': '在线答题',
  '1006': '阅读公告',
  '1007': '会员入会',
  '1008': '会员分配',
  '1009': '维护会员标签',
  '1010': '365会员维护',
  '1011': '联系会员',
  '1012': '推广方案转发',
};

type Rule = [subReason: string, name: string, from: number, gold: number, note?: string, to?: number];

const rules: Rule[] = [
  ['10010001', '每日签到', 1, 2, '每天第一次签到'],
  ['10010002', '连续签到', 7, 10, '连续签到满7天'],
  ['10010002', '连续签到', 15, 25, '连续签到满15天'],
  ['10010002', '连续签到', 30, 60, '连续签到满30天'],
  ['10020001', '论坛发帖', 3, 5],
  ['10020003', '转发帖子', 1, 1],
  ['10020002', '发表评论', 1, 3],
  ['10020004', '评论重要帖', 1, 5],
  ['10020005', '优秀评论', 1, 20],
  ['10020006', '获赞奖励', 10, 10, '帖子和评论获赞满10个'],
  ['10030001', '学习任务', 80, 10],
  ['10050001', '在线答题', 60, 5, '得分率超过60%', 80],
  ['10050001', '在线答题', 80, 10, '得分率超过80%', 100],
  ['10060001', '公告学习', 1, 2, '读完一篇公告'],
  ['10070001', '会员入会', 1, 2, '每办理一位会员入会'],
  ['10070002', '会员入会', 50, 100, '办理入会满50人'],
  ['10080001', '会员分配', 10, 5, '每分配10个会员'],
  ['10090001', '会员标签', 1, 5, '打完整标签'],
  ['10100001', '365会员维护', 1, 5, '完成一次365维护'],
  ['10110001', '生日会员维护', 1, 5, '联系本月生日会员'],
  ['10120001', '推广方案转发', 1, 2, '每转发一个推广方案'],
  ['10120002', '推广方案阅读', 20, 10, '每个方案阅读满20人'],
];

/** All users who can sign in to the app. */
const staff = (db: Database) => db.users.filter((user) => user.passwordHash && user.enabled && !user.hasLeft);
/** The first four users are the demo logins, who haven't signed in today yet. */
const demoLogins = 4;

tables({
  goldRules: () =>
    rules.map(([subReason, name, from, gold, note = '', to = 0]) => ({
      reason: subReason.slice(0, 4),
      subReason,
      name,
      from,
      to,
      gold,
      note: note && `${note}，奖励${gold}个金币`,
    })),

  signIns(db) {
    const chance = random('sign-ins');
    return staff(db).flatMap(({ id: userId }, at) => {
      // The first user has signed in four days in a row. The second is one day short of the extra gold.
      const run = [4, 6][at] ?? -1;
      const isSigned = (ago: number) =>
        ago === 0 ? at >= demoLogins && chance.chance(0.6) : ago <= run || (ago !== run + 1 && chance.chance(0.7));
      return Array.from({ length: 60 }, (_, ago) => ago).flatMap((ago) => (isSigned(ago) ? { userId, day: day(-ago) } : []));
    });
  },

  ownCards(db) {
    // The demo clerk hasn't bound her member card yet.
    const withCard = db.members.filter(({ cardNo }) => cardNo);
    return staff(db)
      .slice(1, 30)
      .map(({ id: userId }, at) => ({ userId, memberId: withCard[at * 7]!.id }));
  },

  gold(db) {
    const chance = random('gold');
    const clerks = staff(db).filter(({ type }) => type === '2');
    const orders = db.prizeOrders.map(({ userId, no, gold, at }) => ({
      userId,
      reason: '',
      subReason: '',
      refId: no,
      change: -gold,
      at,
      remark: '兑换商品',
    }));
    const signIns = db.signIns
      .filter((one) => one.day > day(-12))
      .map((one) => ({
        userId: one.userId,
        reason: '1001',
        subReason: '10010001',
        refId: '',
        change: 2,
        at: `${one.day} 09:${chance.between(10, 59)}:00`,
      }));
    const quizzes = clerks.map(({ id: userId }) => ({
      userId,
      reason: '1005',
      subReason: '10050001',
      refId: '',
      change: chance.between(8, 20) * 20,
      at: `${day(-150)} 18:00:00`,
      remark: '季度知识竞赛',
    }));
    const known = [...quizzes, ...orders, ...signIns];
    const others = Array.from({ length: Math.max(0, 2000 - known.length) }, (_, at) => ({
      userId: chance.pick(clerks).id,
      reason: chance.pick(['1003', '1006', '1010']),
      subReason: '',
      refId: String(at),
      change: chance.between(1, 10),
      at: `${day(-chance.between(1, 140))} ${chance.between(10, 20)}:20:00`,
    }));
    return [...known, ...others].map((entry, at) => ({ id: String(840001 + at), ...entry }));
  },
});
