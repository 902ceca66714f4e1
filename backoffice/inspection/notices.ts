import { byId } from '../server/lookup';
import type { Database } from '../server/database';
import type { Told } from '../messages/tables/notifications';
import type { PatrolQuestion } from './questions/tables/questions';
import type { InspectionReport } from './tables/inspections';

/** A visit has left the store something to mend, or what was mended did not pass. */
export const taskNotice = ({ id, rectifyBy }: InspectionReport, at: string): Told => ({
  kind: '10006',
  kindName: '计划巡店整改任务',
  refId: id,
  title: '巡店发现的问题需要整改',
  text: `请在${rectifyBy.slice(0, 10)}前完成`,
  at,
});

const about = (db: Database, { id, itemId, text }: PatrolQuestion) => ({
  refId: id,
  title: byId(db.patrolItems, itemId)?.name ?? '',
  text,
});

/** To who has to mend a problem. */
export const problemNotice = (db: Database, question: PatrolQuestion): Told => ({
  ...about(db, question),
  kind: '10007',
  kindName: '自由巡店整改任务',
  at: question.createdAt,
});

/** To those who are told of a problem, and to those who are told how it was mended. */
export const copyNotice = (db: Database, question: PatrolQuestion): Told => ({
  ...about(db, question),
  ...(question.fixedAt && { text: question.fixText }),
  kind: '10008',
  kindName: '自由巡店消息',
  at: question.fixedAt || question.createdAt,
});
