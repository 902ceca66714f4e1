import type { User } from '../../clerks/tables/people';
import { clerkRole, managerRole } from '../../clerks/tables/people';
import { type Database, tables } from '../../server/database';
import { day } from '../../server/days';

/** Something that the message centre tells a user. */
export interface Notification {
  id: string;
  userId: string;
  /** The message centre's code: "10011" a registration, "10012" an article or notice … */
  kind: string;
  subKind: string;
  kindName: string;
  /** The record that the kind names. */
  refId: string;
  title: string;
  text: string;
  /** What the page of its kind needs beside the id. */
  extras?: Record<string, string>;
  at: string;
  read: boolean;
  /** To be shown over the main window until it is read. */
  isUrgent: boolean;
}

declare module '../../server/database' {
  interface Database {
    /** The oldest first. */
    notifications: Notification[];
  }
}

type Told = Partial<Notification> & Pick<Notification, 'kind' | 'kindName' | 'title' | 'at'>;

const managesStore = (user: User, storeId: string) => user.storeId === storeId && user.roleIds.includes(managerRole);

/** What has happened that concerns this user. */
function newsOf(db: Database, user: User): Told[] {
  const isOfStore = user.type === '2';
  const news: Told[] = [
    {
      kind: '10012',
      subKind: '4',
      kindName: '公司公告',
      refId: '6203',
      title: '关于规范收银小票签名的通知',
      at: `${day(-3)} 09:30:00`,
    },
    { kind: '10009', kindName: '系统消息', title: '周三凌晨两点至四点暂停服务', at: `${day(-12)} 18:00:00`, read: true },
    {
      kind: '10012',
      subKind: '4',
      kindName: '公司公告',
      refId: '6201',
      title: '元旦假期营业时间调整',
      text: '各店请按商场要求排班，并在系统中更新',
      at: `${day(-1)} 17:30:00`,
      isUrgent: user.type === '1',
    },
  ];
  const [questionnaire] = db.questionnaires;
  if (questionnaire)
    news.push({
      kind: '10017',
      kindName: '调研问卷',
      refId: questionnaire.id,
      title: questionnaire.title,
      extras: { ref_id: questionnaire.id, end_date: `${questionnaire.end} 23:59:59` },
      at: `${questionnaire.begin} 09:00:00`,
    });
  const [material] = db.materials;
  if (isOfStore && material)
    news.push({
      kind: '10014',
      kindName: '新知识',
      refId: material.id,
      title: material.title,
      extras: { ref_id: material.id },
      at: `${day(-2)} 10:00:00`,
    });
  if (isOfStore && user.roleIds.includes(clerkRole))
    news.push({ kind: '10004', kindName: '会员维护任务', title: '有会员等您联系', at: `${day(-1)} 09:00:00` });
  for (const { id: refId, storeId, name, at, review } of db.applications)
    if (managesStore(user, storeId))
      news.push({ kind: '10011', kindName: '用户注册', refId, title: `${name}申请加入本店`, at, read: Boolean(review) });
  for (const { id: refId, toStoreId, userId, at, decision } of db.storeChanges)
    if (managesStore(user, toStoreId)) {
      const clerk = db.users.find(({ id }) => id === userId)!;
      news.push({ kind: '10010', kindName: '调店申请', refId, title: `${clerk.name}申请调入本店`, at, read: Boolean(decision) });
    }
  return news;
}

const complete = (userId: string, told: Told) => ({
  userId,
  subKind: '',
  refId: '',
  text: '',
  read: false,
  isUrgent: false,
  ...told,
});

tables({
  notifications: (db) =>
    db.users
      .filter(({ hasLeft, roleIds }) => !hasLeft && roleIds.length)
      .flatMap((user) => newsOf(db, user).map((told) => complete(user.id, told)))
      .sort((a, b) => a.at.localeCompare(b.at))
      .map((notification, at) => ({ id: String(860001 + at), ...notification })),
});

export const notify = (db: Database, userId: string, told: Told): void =>
  void db.notifications.push({ id: db.newId(), ...complete(userId, told) });

/** Tells those who manage a store. */
export function notifyManagers(db: Database, storeId: string, told: Told): void {
  for (const user of db.users) if (managesStore(user, storeId) && !user.hasLeft) notify(db, user.id, told);
}
