// Says whose the records are that the keys of inspections name. Each service takes the keys that it needs.
import { isOwnOffice } from '../attendance/offices';
import { byId } from '../server/lookup';
import { type Caller, keysWith, worksFor } from '../server/rights';

/** A problem is for the users of its store, and for all users whom it names. */
function isQuestionFor(caller: Caller, id: string): boolean {
  const question = byId(caller.db.patrolQuestions, id);
  if (!question) return true;
  const { createdBy, handlerId, copyIds, fixSentToIds, storeId } = question;
  return [createdBy, handlerId, ...copyIds, ...fixSentToIds].includes(caller.user.id) || worksFor(caller, storeId);
}

function isOwnEvaluation({ db, user }: Caller, id: string): boolean {
  const visit = byId(db.markedVisits, byId(db.visitEvaluations, id)?.visitId ?? '');
  return !visit || visit.userId === user.id;
}

const toAll = 'anybody: all stores are inspected by the same plans and items';
const ofTeam = 'anybody: a problem goes to whoever can mend it, and to whoever has to know';
export const ofInspector = 'anybody: of his visits only those to the caller’s stores are shown';

export const keysOf = keysWith({
  plan_id: toAll,
  plan_detail_id: toAll,
  ch_item_id: toAll,
  item_id: toAll,
  detail_id: toAll,
  group_id: toAll,
  groupInfo_id: toAll,
  report_id: 'inspectionReports',
  re_report_id: 'anybody: it belongs to the report that is named beside it',
  log_id: 'evaluationLogs',
  evaluate_id: isOwnEvaluation,
  question_id: isQuestionFor,
  question_ids: isQuestionFor,
  proc_user_id: ofTeam,
  send_user_id: ofTeam,
  rect_user_id: ofTeam,
  create_user_id: ofTeam,
  check_user_id: ofInspector,
  checkuser_id: ofInspector,
  check_user: ofInspector,
  dealer_id: 'anybody: it narrows the caller’s own stores',
  office_id: isOwnOffice,
});
