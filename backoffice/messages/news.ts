/*
 * Derives the demo messages of one user from the other tables. Five functions each take the
 * database and the user and return unfinished messages, without an id or an owner; `newsOf` joins
 * their lists. The notifications table then fills in the defaults, sorts by `at` and numbers the
 * result, so the order in which messages are produced here matters only between equal times.
 * `read` is worked out from the records where they tell whether the user has already acted.
 */
import { clerkRole, managerRole, type User } from '../clerks/tables/people';
import { mendingNotices, problemNotices, taskNotice } from '../inspection/notices';
import { hasTask } from '../inspection/rectification/state';
import type { Database } from '../server/database';
import { day } from '../server/days';
import { byId } from '../server/lookup';
import { type CareTask, reassignment } from '../tasks/tables/careTasks';
import type { Told } from './tables/notifications';

/**
 * Both conditions count: the manager role alone gives no say over another store. `notifyManagers`
 * uses the same test, so a change here also alters who receives new notifications.
 */
export const managesStore = (user: User, storeId: string): boolean =>
  user.storeId === storeId && user.roleIds.includes(managerRole);

/** Head office's announcements. For branches the one about opening hours is urgent. */
const announcements = (_: Database, { type }: User): Told[] => [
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
    isUrgent: type === '1',
  },
];

/** Messages about things to learn and questions to answer. */
function lessons(db: Database, user: User): Told[] {
  // Materials and the open growth path below go only to users of this type.
  const isOfStore = user.type === '2';
  // The first entry of the table, or undefined when the table is empty, in which case its message
  // drops out below.
  const [questionnaire] = db.questionnaires;
  const [material] = db.materials;
  const task = db.learningTasks.find(({ userTypes }) => userTypes.includes(user.type));
  // Days are compared as text. Both ends count, so a card that begins or ends today is still
  // found.
  const card = db.taskCards.find(({ begin, end }) => begin <= day() && end >= day());
  // `own` is a path that names this user, `other` one that names nobody. A user of a store can get
  // a message about each.
  const own = db.growthPaths.find(({ userIds }) => userIds.includes(user.id));
  const other = db.growthPaths.find(({ userIds }) => !userIds.length);
  // The end is compared strictly here, unlike for the task card: an exam whose `end` equals today
  // is no longer announced.
  const exam = db.exams.find(({ begin, end }) => begin <= day() && end > day());
  // An exam is announced only to a user it was sent to. Only the first running exam is considered,
  // so if that one wasn't sent to the user, a later one isn't tried. An empty `submittedAt` in the
  // sending means that the message is still unread.
  const sending = db.examSendings.find(({ examId, userId }) => examId === exam?.id && userId === user.id);
  // Each entry is a message or, where `&&` stopped at a missing record or the wrong user type,
  // undefined or false.
  const found: (Told | undefined | false)[] = [
    questionnaire && {
      kind: '10017',
      kindName: '调研问卷',
      refId: questionnaire.id,
      title: questionnaire.title,
      extras: { ref_id: questionnaire.id, end_date: `${questionnaire.end} 23:59:59` },
      at: `${questionnaire.begin} 09:00:00`,
    },
    isOfStore &&
      material && {
        kind: '10014',
        kindName: '新知识',
        refId: material.id,
        title: material.title,
        extras: {
          ref_id: material.id,
          group_id: material.groupId,
          group_name: byId(db.materialGroups, material.groupId)?.name ?? '',
          is_set_top: material.pinned ? '1' : '0',
        },
        at: `${day(-2)} 10:00:00`,
      },
    task && { kind: '10003', kindName: '学习任务', refId: task.id, title: task.name, at: `${day(-9)} 09:00:00`, read: true },
    card && {
      kind: '10016',
      kindName: '1分钟任务卡',
      refId: card.id,
      title: card.title,
      extras: { ref_id: card.id, beg_date: card.begin, end_date: card.end },
      at: `${card.begin} 08:30:00`,
      read: db.taskReports.some(({ cardId, userId }) => cardId === card.id && userId === user.id),
    },
    exam &&
      sending && {
        kind: '10015',
        kindName: '线上测试',
        refId: exam.id,
        title: exam.name,
        extras: { ref_id: exam.id, send_id: sending.id },
        at: `${exam.begin} 09:00:00`,
        read: sending.submittedAt !== '',
      },
    own && { kind: '10018', kindName: '我的成长路径', refId: own.id, title: own.name, at: `${day(-30)} 09:00:00`, read: true },
    isOfStore &&
      other && {
        kind: '10000',
        kindName: '成长路径',
        refId: other.id,
        title: other.name,
        at: `${day(-16)} 09:00:00`,
        read: true,
      },
  ];
  // Removes the entries that came to nothing, so callers get messages only.
  return found.filter((told) => !!told);
}

/** Messages about care tasks: the latest one for clerks, and members who need another clerk for managers. */
function careTasks({ careTasks: tasks }: Database, { roleIds }: User): Told[] {
  // Tasks that run today, with the first and last day included.
  const running = tasks.filter(({ begin, end }) => begin <= day() && end >= day());
  // Picks the task with the latest `begin` among those that `isMeant` accepts, or undefined if
  // there are none. On a tie the earlier one in the table stays: with tasks that begin on the 1st,
  // the 3rd and the 3rd, the second is taken.
  const latest = (isMeant: (task: CareTask) => boolean) =>
    running
      .filter(isMeant)
      .reduce<CareTask | undefined>((last, one) => (last && last.begin >= one.begin ? last : one), undefined);
  // Returns a list of one or none, so that the spreads below need no check for a missing task.
  const told = (kind: string, kindName: string, task?: CareTask): Told[] =>
    task ? [{ kind, kindName, refId: task.id, title: task.title, at: `${task.begin} 09:00:00` }] : [];
  // The roles are tested independently: a user who is both clerk and manager can get both
  // messages, and one with neither role gets an empty list. Reassignment tasks are kept out of the
  // clerk's message and are the only ones in the manager's.
  return [
    ...(roleIds.includes(clerkRole)
      ? told(
          '10004',
          '会员维护任务',
          latest(({ kind }) => kind !== reassignment),
        )
      : []),
    ...(roleIds.includes(managerRole)
      ? told(
          '10005',
          '会员归属修改',
          latest(({ kind }) => kind === reassignment),
        )
      : []),
  ];
}

/** Messages to a store's manager about users who want to work in the store. */
const applicants = (db: Database, user: User): Told[] => [
  ...db.applications
    .filter(({ storeId }) => managesStore(user, storeId))
    .map(({ id: refId, name, at, review }) => ({
      kind: '10011',
      kindName: '用户注册',
      refId,
      title: `${name}申请加入本店`,
      at,
      read: Boolean(review),
    })),
  ...db.storeChanges
    .filter(({ toStoreId }) => managesStore(user, toStoreId))
    .map(({ id: refId, userId, at, decision }) => ({
      kind: '10010',
      kindName: '调店申请',
      refId,
      title: `${byId(db.users, userId)!.name}申请调入本店`,
      at,
      read: Boolean(decision),
    })),
];

/** Messages to a store's manager about the latest inspections. */
const inspections = (db: Database, user: User): Told[] => [
  ...db.inspectionReports
    .filter(
      (report) => managesStore(user, report.storeId) && report.userId !== user.id && hasTask(report) && report.date >= day(-10),
    )
    .map((report) => ({
      ...taskNotice(report, report.date),
      read: !['0', undefined].includes(byId(db.rectifications, report.id)?.state),
    })),
  ...db.patrolQuestions
    .filter(({ createdAt }) => createdAt >= day(-10))
    .flatMap((question) => [...problemNotices(db, question), ...(question.fixedAt ? mendingNotices(db, question) : [])])
    .flatMap(([userId, told]) => (userId === user.id ? told : [])),
];

/** All demo messages for a user. */
export const newsOf = (db: Database, user: User): Told[] =>
  [announcements, lessons, careTasks, applicants, inspections].flatMap((about) => about(db, user));
