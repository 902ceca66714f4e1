import { tables } from '../../server/database';
import { day } from '../../server/days';

/** An SMS to many members. A user has only one unsent message at a time. */
export interface GroupMessage {
  id: string;
  userId: string;
  memberIds: string[];
  /** `text` and `sentAt` are empty until the message is sent. */
  text: string;
  sentAt: string;
}

declare module '../../server/database' {
  interface Database {
    groupMessages: GroupMessage[];
  }
}

const sent: [daysAgo: number, members: number, text: string][] = [
  [46, 23, '换季清仓最后三天，全场低至5折，期待您的光临。'],
  [19, 8, '您好，您常穿的品牌本周上新，到店试穿即送洗护小样一份。'],
  [4, 12, '本周六、周日会员双倍积分，生日当月的会员另有礼遇，欢迎到店。'],
];

tables({
  groupMessages: (db) =>
    db.users
      .filter(({ type, hasLeft }) => type === '2' && !hasLeft)
      .flatMap(({ id: userId, storeId }) => {
        const members = db.members.filter((member) => member.storeId === storeId && member.clerkId === userId);
        return sent.map(([daysAgo, count, text], at) => ({
          id: `${userId}${at + 1}`,
          userId,
          memberIds: members.slice(at * 5, at * 5 + count).map(({ id }) => id),
          text,
          sentAt: `${day(-daysAgo)} 1${at}:24:00`,
        }));
      })
      .filter(({ memberIds }) => memberIds.length),
});
