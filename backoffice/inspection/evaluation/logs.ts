import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import { storeRow } from '../../stores/rows';
import type { Evaluation, EvaluationLog } from './tables/evaluations';

/** Inspectors can only make calls in their own name. */
export function checkCaller({ user, text }: Ask): void {
  if (text('user_id') !== user.id) throw new Refusal('只能以自己的名义巡店');
}

/** The logs that were handed in, the latest first. */
export const reportsOf = (db: Database, isWanted: (log: EvaluationLog) => boolean = () => true): EvaluationLog[] =>
  db.evaluationLogs
    .filter((log) => log.committedAt && isWanted(log))
    .sort((one, other) => other.committedAt.localeCompare(one.committedAt));

export const evaluationsOf = (db: Database, logId: string): Evaluation[] => db.evaluations.filter((one) => one.logId === logId);

/** The times at which the inspector clocked in and out at the store on the day of the log. */
export const clocksOf = (db: Database, { userId, storeId, startedAt }: EvaluationLog) =>
  db.storeVisits.find((one) => one.userId === userId && one.storeId === storeId && one.date === startedAt.slice(0, 10));

/** A report as calendars and lists show it. */
export function reportRow(db: Database, log: EvaluationLog) {
  const { name = '', photo = '' } = byId(db.users, log.userId) ?? {};
  const clocks = clocksOf(db, log);
  return {
    ...storeRow(db, byId(db.stores, log.storeId)!),
    id: log.id,
    user_id: log.userId,
    user_name: name,
    user_img: photo,
    start_date: log.startedAt,
    end_date: log.committedAt,
    in_date: clocks?.arrivedAt ?? '',
    out_date: clocks?.leftAt ?? '',
  };
}

/** An item with its evaluation, if there is one. Photos and videos are sent as lists. */
export function evaluationRow(db: Database, itemId: string, found?: Evaluation) {
  const item = byId(db.evaluationItems, itemId)!;
  return {
    id: item.id,
    name: item.name,
    isPicture: item.takesPhoto ? '1' : '0',
    isVideo: item.takesVideo ? '1' : '0',
    isWrite: found ? '已填写' : '未填写',
    score: found?.score ?? '',
    content: found?.text ?? '',
    picPath_Array: found?.photos ? found.photos.split(',') : [],
    videoPath_Array: found?.videos ? found.videos.split(',') : [],
  };
}

/** The report that a call names: a log that was handed in. */
export function askedReport(ask: Ask): EvaluationLog {
  const log = byId(ask.db.evaluationLogs, ask.text('id'));
  if (!log?.committedAt) throw new Refusal('巡店报告不存在');
  return log;
}

/** The inspector's log for a store: the one under way, else the one that was handed in today, else a new one. */
export function logAt({ db, user }: Ask, storeId: string): EvaluationLog {
  const own = db.evaluationLogs.filter((log) => log.userId === user.id && log.storeId === storeId);
  const found = own.find(({ committedAt }) => !committedAt) ?? own.find(({ committedAt }) => committedAt.startsWith(day()));
  if (found) return found;
  const log = { id: db.newId(), storeId, userId: user.id, startedAt: now(), committedAt: '' };
  db.evaluationLogs.push(log);
  return log;
}
