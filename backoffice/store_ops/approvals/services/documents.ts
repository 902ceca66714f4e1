/*
 * Serves the approval of store documents to the phone: the lists, the details, the log and the
 * decision itself. Where a document stands is worked out anew by `flows` from the records and
 * `db.decisions`, so no current step is stored that could go stale. A decision is appended to
 * `db.decisions`, and the one that ends the flow is passed to the record through `finish`. A
 * discount request has no `finish`; its outcome reaches the bill in a further call, which must
 * come after the last decision.
 */
import type { Database } from '../../../server/database';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { priceWith } from '../discounts';
import { documentTypes } from '../documents';
import { type Flow, flowAsked, flows, flowTypeOf, stepIds, waitsFor } from '../flow';

const checks = 'miraBillsCheckService.flow';
const form = 'invokeV3Java';

const tooLate = '顾客正在付款或已付款，不能再打折';

const nameOf = (db: Database, userId: string) => byId(db.users, userId)?.name ?? '';

function flowRow(db: Database, { decisions, next, ...flow }: Flow) {
  const store = byId(db.stores, flow.storeId)!;
  // The last decision settles a finished flow: a refusal ends it at once, and without one the last
  // step has agreed.
  const last = decisions.at(-1);
  return {
    P0670_ID: flow.id,
    TYPE_ID: flow.type,
    TYPE_NAME: flow.typeName,
    STEP_ID_CURRENT: next ? stepIds[next] : '',
    FLOW_FINISHED: next ? '0' : '1',
    FLOW_FINISHED_NAME: next ? '审批中' : last?.isAgreed ? '已通过' : '已驳回',
    BILL_ID: flow.code,
    BILL_DEPARTMENT_NAME: store.name,
    BILL_DEPARTMENT_USER_ID: store.code,
    BILL_CREATE_NAME: nameOf(db, flow.createdBy),
    BILL_SETDATE: flow.createdAt,
    BILL_REMARK: flow.remark,
    BILL_UP_RATE: flow.extraRate ?? '',
    OP_TYPE: logOf(db, { decisions, next, ...flow }).at(-1)!.OP_TYPE,
    OP_REMARK: last?.remark ?? '',
  };
}

/**
 * The submission is always the first entry, so the log is never empty and `flowRow` can read its
 * last entry without a check.
 */
function logOf(db: Database, { createdBy, createdAt, remark, decisions, next }: Flow) {
  const entry = (userId: string, OP_TYPE: string, OP_DATE: string, OP_REMARK: string) => {
    const { name = '', photo = '' } = byId(db.users, userId) ?? {};
    return { OP_TYPE, OP_DATE, OP_REMARK, OP_USER_NAME: name, USER_IMG: photo };
  };
  return [
    entry(createdBy, '提交审批', createdAt, remark),
    ...decisions.map(({ userId, isAgreed, at, remark: words }, nth) => {
      // With two steps, the first agreement reads "通过" and only the second "通过[完成]".
      const isLast = !next && nth === decisions.length - 1;
      return entry(userId, isAgreed ? (isLast ? '通过[完成]' : '通过') : '撤回', at, words);
    }),
  ];
}

const listKeys = 'typeId qryType search pageIndex pageSize=15';
service(
  `${checks}.PageQueryBIllFlowByUserService`,
  {
    form,
    keys: [listKeys, `${listKeys} begDate endDate`].map((keys) => `pageIndex pageSize=15 v1{ ${keys} }`),
    whose: { typeId: 'anybody: all stores have the same types' },
  },
  (ask) => {
    const { db, user } = ask;
    // "-2" turns the filter by type off.
    const types = ask.text('typeId') === '-2' ? undefined : ask.list('typeId');
    const isDone = ask.text('qryType') === '1';
    const found = flows(db)
      .filter((flow) => (isDone ? flow.decisions.some(({ userId }) => userId === user.id) : waitsFor(ask, flow)))
      .filter(({ type, createdAt }) => (!types || types.includes(String(type))) && ask.during(createdAt))
      .filter(({ code, remark, storeId, createdBy }) =>
        ask.matches(code, remark, byId(db.stores, storeId)!.name, nameOf(db, createdBy)),
      );
    // The list of finished work is ordered by when the user decided, not by when the document was
    // made. The filter above has kept only flows with a decision of this user, so `find` succeeds.
    const timeOf = ({ decisions, createdAt }: Flow) =>
      isDone ? decisions.find(({ userId }) => userId === user.id)!.at : createdAt;
    return pageOf(
      ask,
      found.sort((one, other) => timeOf(other).localeCompare(timeOf(one))),
      (flow) => flowRow(db, flow),
    );
  },
);

service(`${checks}.ListQueryFlowTypeService`, { form: 'invoke', keys: '' }, () =>
  documentTypes.map(({ id, name }) => ({ TYPE_ID: id, TYPE_NAME: name, SELECTED: '0' })),
);

const documentKeys = 'v1{ p0670_id flow_type }';
const isAsked = (ask: Ask) => (type: number) => type === ask.number('flow_type');

service(`${checks}.QueryBillFlowService`, { form, keys: documentKeys }, (ask) => flowRow(ask.db, flowAsked(ask, isAsked(ask))));

service(`${checks}.QueryBillSubService`, { form, keys: documentKeys }, (ask) => {
  const { type, id } = flowAsked(ask, isAsked(ask));
  return documentTypes.find((one) => one.id === type)!.lines?.(ask, id) ?? [];
});

/**
 * Here the phone sends the flow type, not the document type: a stocktake, type 20, is asked for
 * with 0, a discount with 160.
 */
const ofFlow = (ask: Ask) => (type: number) => flowTypeOf(type) === ask.number('flow_type');

service('BBJ0', { form: 'invokeOld', keys: 'p0670_id flow_type start end' }, (ask) =>
  ask.page(logOf(ask.db, flowAsked(ask, ofFlow(ask)))),
);

service(
  'BBJ6',
  {
    form: 'invokeOld',
    keys: 'p0670_id FLOW_STEP_APPROVED FLOW_STEP_COMMENT FLOW_TYPE FLOW_STEP_ID',
    whose: { FLOW_STEP_ID: 'anybody: whose turn it is decides' },
  },
  (ask) => {
    const { db, user, text } = ask;
    const flow = flowAsked(ask, ofFlow(ask));
    // The phone names the step that it showed. If the manager has agreed in the meantime, a
    // repeated call with 7101 no longer fits the next step and is refused, instead of counting for
    // that step.
    if (!flow.next || stepIds[flow.next] !== text('FLOW_STEP_ID')) throw new Refusal('该单据已审批');
    if (flow.isTooLate) throw new Refusal(tooLate);
    if (!waitsFor(ask, flow)) throw new Refusal('您不是该单据的审批人');
    const approved = text('FLOW_STEP_APPROVED');
    if (approved !== '1' && approved !== '-1') throw new Refusal('未知的审批结果');
    const [isAgreed, remark] = [approved === '1', text('FLOW_STEP_COMMENT')];
    db.decisions.push({ type: flow.type, documentId: flow.id, userId: user.id, isAgreed, remark, at: now() });
    // `flow` was worked out before the push, so the new decision has to be added: with two steps
    // and one earlier decision, 1 + 1 ends the flow. A refusal ends it at any step.
    const isFinished = !isAgreed || flow.decisions.length + 1 === flow.steps.length;
    if (isFinished) documentTypes.find(({ id }) => id === flow.type)!.finish?.(db, flow.id, isAgreed, remark);
    return { flow_finished: isFinished ? '1' : '0' };
  },
);

/** Writes the outcome of a discount request to its bill. If the discount was agreed, this lowers the prices on the bill. */
service(`${checks}.UpdateBillUprateCheckService`, { form, keys: 'v1{ bill_id bill_uprate_check bill_check_remark }' }, (ask) => {
  const { db, text } = ask;
  const flow = flowAsked(ask, (type) => type === 160, text('bill_id'));
  const discount = db.extraDiscounts.find(({ billId }) => billId === flow.id)!;
  const outcome = ({ 2: 'agreed', 3: 'refused' } as const)[text('bill_uprate_check')];
  const isAgreed = flow.decisions.at(-1)?.isAgreed;
  // The bill may only take the outcome that the approval reached: an open flow, an unknown code,
  // or "agreed" after a refusal is turned away.
  if (flow.next || !outcome || isAgreed !== (outcome === 'agreed')) throw new Refusal('与审批结果不一致');
  // After a lost answer the phone sends the outcome again.
  if (discount.outcome) return;
  // The customer may have begun to pay between the last decision and this call, so it is checked
  // again.
  if (isAgreed && flow.isTooLate) throw new Refusal(tooLate);
  // This must run once and before the outcome is stored. A second run at a rate of 0.9 would take
  // 100 to 90 and then to 81, and once the outcome is "agreed", `priceWith` returns the price
  // unchanged.
  if (isAgreed) for (const line of byId(db.bills, flow.id)!.lines) line.price = priceWith(discount, line.price);
  Object.assign(discount, { outcome, opinion: text('bill_check_remark') });
});
