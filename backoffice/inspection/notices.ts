import { byId } from '../server/lookup';
import type { Database } from '../server/database';
import type { Told } from '../messages/tables/notifications';
import type { PatrolQuestion } from './questions/tables/questions';
import type { InspectionReport } from './tables/inspections';

/** Tells a store that a visit found something to mend, or that the auditor rejected what the store had mended. */
export const taskNotice = ({ id, rectifyBy }: InspectionReport, at: string): Told => ({
  kind: '10006',
  kindName: '计划巡店整改任务',
  refId: id,
  title: '巡店发现的问题需要整改',
  text: `请在${rectifyBy.slice(0, 10)}前完成`,
  at,
});

const about = (db: Database, { id, itemId }: PatrolQuestion) => ({ refId: id, title: byId(db.patrolItems, itemId)?.name ?? '' });

/**
 * The notices about a problem: to the handler who has to mend it, and to the users who get a copy. Each user gets only one, and
 * the inspector who reported the problem gets none.
 */
export function problemNotices(db: Database, question: PatrolQuestion): [userId: string, Told][] {
  const { handlerId, copyIds, createdBy, createdAt: at, text, state, readBy } = question;
  const matter = { ...about(db, question), text, at };
  const copies = copyIds.filter((userId) => userId !== handlerId);
  return [
    [handlerId, { ...matter, kind: '10007', kindName: '自由巡店整改任务', read: state === '1' }] as [string, Told],
    ...copies.map((userId): [string, Told] => [
      userId,
      { ...matter, kind: '10008', kindName: '自由巡店消息', read: readBy.includes(userId) },
    ]),
  ].filter(([userId]) => userId !== createdBy);
}

/** The notices to the users who are told how a problem was mended. */
export const mendingNotices = (db: Database, question: PatrolQuestion): [userId: string, Told][] =>
  question.fixSentToIds
    .filter((userId) => userId !== question.handlerId)
    .map((userId) => [
      userId,
      {
        ...about(db, question),
        kind: '10008',
        kindName: '自由巡店消息',
        text: question.fixText,
        at: question.fixedAt,
        read: question.fixReadBy.includes(userId),
      },
    ]);
