// What make-up clocks and special attendance have in common: who may apply, decide and withdraw.
import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { now } from '../server/days';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import { isManager } from '../stores/staff';
import type { Application } from './tables/shiftWork';

/** The reason that services give in `whose` for letting callers name any approver. */
export const ofApprover = 'anybody: those who approve at head office are the same for all';

/** The users of head office whom a store manager may appoint as approvers. */
export const approvers = (db: Database): User[] =>
  db.users.filter((user) => user.type === '0' && user.roleIds.length > 0 && user.enabled && !user.hasLeft);

/** The appointed approver decides, otherwise a manager of the applicant's store. Nobody decides about their own application. */
const isUpTo = (user: User, { approverId, storeId, userId }: Application): boolean =>
  user.id !== userId && (approverId ? approverId === user.id : isManager(user) && user.storeId === storeId);

export function newApplication({ db, user, store, text }: Ask): Application {
  const approverId = text('appoint_user_id');
  if (isManager(user) && !approverId) throw new Refusal('请选择审批人');
  if (approverId && !approvers(db).some(({ id }) => id === approverId && id !== user.id)) throw new Refusal('该审批人不能指定');
  const pending = { state: '0', decidedBy: '', decidedAt: '' };
  return {
    id: db.newId(),
    userId: user.id,
    storeId: store?.id ?? user.storeId,
    reason: text('reason'),
    appliedAt: now(),
    approverId,
    ...pending,
  };
}

export function askedApplication<T extends Application>(ask: Ask, all: T[]): T {
  const found = byId(all, ask.text('id'));
  if (!found) throw new Refusal('申请不存在');
  return found;
}

/** The approver agrees ("1") or refuses ("2"), or the applicant withdraws ("-1"). */
export function settle({ user }: Ask, application: Application, state: string): void {
  if (!['1', '2', '-1'].includes(state)) throw new Refusal('未知状态');
  if (application.state !== '0') throw new Refusal('该申请已处理');
  if (state === '-1' && application.userId !== user.id) throw new Refusal('只有申请人可以撤回');
  if (state !== '-1' && !isUpTo(user, application)) throw new Refusal('您不是该申请的审批人');
  application.state = state;
  if (state !== '-1') Object.assign(application, { decidedBy: user.id, decidedAt: now() });
}

/** The applications in these states, the newest first. Without states: all applications. */
export const inStates = <T extends Application>(all: T[], states: string[]): T[] =>
  all
    .filter(({ state }) => !states.length || states.includes(state))
    .reverse()
    .sort((one, other) => other.appliedAt.localeCompare(one.appliedAt));

/** The applications that the caller has to decide or has decided, if the search finds the applicant. */
export const toDecide = <T extends Application>(ask: Ask, all: T[]): T[] =>
  all.filter((one) => {
    const applicant = byId(ask.db.users, one.userId);
    return isUpTo(ask.user, one) && ask.matches(applicant?.name, applicant?.jobNo, byId(ask.db.stores, one.storeId)?.name);
  });

export function applicantRow(db: Database, { id, userId, storeId, reason, appliedAt }: Application) {
  const { name = '', photo = '' } = byId(db.users, userId) ?? {};
  const depotName = byId(db.stores, storeId)?.name ?? '';
  return { id, userId, applicationName: name, user_img: photo, depotName, reason, applicationTime: appliedAt };
}
