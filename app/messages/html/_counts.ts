/*
 * Describes for each message type how its number of open items is requested, and turns a type's id
 * into that number. countOf first decides whether the user needs a request at all, then calls load
 * and passes the data of a successful reply through read. Some services answer with the bare
 * number, others with a record, for which read picks a field. Nothing is cached here, so each call
 * for a user concerned asks again.
 */
import { Brel, byRole, isStoreUser, recordOf, type RequestResult, VekApi } from 'core';
import { request, text } from 'kit';

interface Counter {
  /** Whether the current user has such to-dos. For other users the number is 0, without a request. */
  isFor?: () => boolean;
  load: () => Promise<RequestResult>;
  /** Takes the number out of the reply. */
  read?: (data: unknown) => unknown;
}

/**
 * A function and not a constant, so that requests after a change of user carry the new ids.
 */
const user = () => VekApi.getLoginUser();
export const who = () => ({ depot_id: user().DEPARTID, user_id: user().USERID });

const field = (name: string) => (data: unknown) => text(recordOf(data), name);
const mobile = 'mira-service-mobile/api/mobile';
const ofUser = (service: string) => () => request(service, { user_id: who().user_id });
const unconfirmed = (task_type: string) => () => Brel.task.getUnConfirmTaskCount({ ...who(), task_type });

/** The requests for the number of open items, by type. Types that aren't listed here have no number. */
export const counters: Record<string, Counter> = {
  '1006': {
    isFor: isStoreUser,
    load: () => request('keloBrelService.service.service365.Check365VipNumsService', { ...who(), index: 0 }),
  },
  '1010': { isFor: isStoreUser, load: unconfirmed('0') },
  '1011': { load: () => byRole(async (isManager) => (isManager ? unconfirmed('1')() : { success: true, msg: '', data: 0 })) },
  '1012': {
    load: () => request('MiraBrelService.background.learning.QueryLearningPendingTaskNumService', { ...who(), learn_type: 0 }),
    read: field('PENDING'),
  },
  '1013': {
    isFor: isStoreUser,
    load: () => request('MiraBrelService.checkDepot.QueryUnCommitTaskNumService', { depot_id: who().depot_id }),
  },
  '1014': { isFor: () => !isStoreUser(), load: ofUser('MiraBrelService.checkDepot.QueryUnCheckTaskNumService') },
  '1015': { load: ofUser('MiraBrelService.patrol.QueryQuestionCountByProcUserService') },
  '1016': { load: ofUser('MiraBrelService.patrol.QueryQuestionCountBySendUserService') },
  '1018': { load: () => request(`${mobile}/usertask/app/query/unfinishedtask`) },
  '1019': {
    // Asks for the first page only and takes the number from total, so more than ten unread
    // entries are still counted in full.
    load: () =>
      request('mira-service-bills/api/bills/mall/promotion/mall-promotion/used/page/getData', {
        method_type: 'GET',
        depotId: who().depot_id,
        readState: 0,
        pageIndex: 1,
        pageSize: 10,
      }),
    read: field('total'),
  },
  '1020': {
    load: () => request(`${mobile}/examscheme/app/query/count`, { userId: who().user_id, type: 1 }),
    read: field('count'),
  },
};

/** The number of open items; undefined when the request failed. */
export async function countOf(id: string): Promise<number | undefined> {
  // The id must be a key of counters, otherwise this throws. The task page filters its types by
  // that before it asks.
  const { isFor, load, read = (data) => data } = counters[id]!;
  if (!user().SESSIONKEY || (isFor && !isFor())) return 0;
  const { success, data } = await load();
  // A failure must not become 0: for 0 the task page shows no number, while for undefined it keeps
  // the last known one, or shows a dash if there is none.
  const count = success ? read(data) : '';
  return VekApi.isNumber(count) ? VekApi.getFloatValue(count) : undefined;
}
