import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { onDoubt, record, request, rowsOf, save, text, worded } from 'kit';
import { showMallActivity } from '../../../../promotions/shared/mallActivity';
import { checks, discountedBill, flowTypeOf, isRefused, isRunning, mallActivity, stateLook, timeOf, waiting } from '../../_flow';
import { showLines } from '../../_lines';
import { showLog } from '../../_log';
import { forgetUnsent, isUnsent, noteUnsent } from '../../_unsentDecisions';

const { params } = device.page;
const { p0670_id, flow_type, qryType, step_id_current } = params;
const type = Number(flow_type);
/** The cashier bill whose discount has to be approved; "" for other documents. */
const billId = type === discountedBill ? p0670_id : '';

/** The codes of the decisions, as cashier bills need them. */
const agreed = 2;
const refused = 3;

let header: ServerRecord = {};
/** Whether the document waits for the user's decision. */
let isWaiting = qryType === waiting;
/** The code of the final decision, which a cashier bill may still have to receive. */
let outcome = 0;

function storeOf(flow: ServerRecord): string {
  const code = text(flow, 'BILL_DEPARTMENT_USER_ID');
  return (code && `[${code}]`) + text(flow, 'BILL_DEPARTMENT_NAME');
}

function headerFields(flow: ServerRecord): ServerRecord {
  const operation = text(flow, 'OP_TYPE');
  const isDecided = operation && operation !== '提交审批';
  const ofBill = (name: string) => (type === discountedBill ? text(flow, name) : '');
  return {
    look: stateLook(flow),
    // A mall's activity shows its store in another place.
    store: type === mallActivity ? '' : storeOf(flow),
    date: timeOf(text(flow, 'BILL_SETDATE')),
    result: isDecided ? (isRefused(flow) ? '已驳回' : '已通过') : '',
    extraRate: ofBill('BILL_UP_RATE'),
    rate: ofBill('RATE'),
  };
}

/** A document in its approval flow. The user can agree or refuse. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (type === mallActivity) showMallActivity(p0670_id);
    record({
      at: '.flow',
      row: 'flow',
      service: worded(`${checks}.QueryBillFlowService`, '获取指定单据审批流程信息失败'),
      query: { v1: { p0670_id, flow_type } },
      fields: headerFields,
      keepsEntries: true,
      loaded: page.setRetailHtml,
    });
    page.getFlowLog();
    // After a failure somebody else may have decided, or the user's own decision was saved and its answer got lost.
    onDoubt(async () => {
      if (!isWaiting || (await page.isListed())) return;
      isWaiting = false;
      page.offerDecision(false);
      // The log shows what was recorded. Only a bill that has yet to hear of her decision still needs her remark.
      if (!isUnsent(billId)) $('.remark').val('');
    });
  },

  /** Whether the document still waits for the user, at the step for which the page was opened. */
  async isListed(pageIndex = 1): Promise<boolean> {
    const pageSize = 15;
    const v1 = { typeId: flow_type, qryType: waiting, search: '', pageIndex, pageSize };
    const result = await request(`${checks}.PageQueryBIllFlowByUserService`, { v1, pageIndex, pageSize });
    const rows = rowsOf(result);
    const isThis = (row: ServerRecord) =>
      text(row, 'P0670_ID') === String(p0670_id) && text(row, 'STEP_ID_CURRENT') === String(step_id_current);
    return !result.success || rows.some(isThis) || (rows.length === pageSize && page.isListed(pageIndex + 1));
  },

  offerDecision(isOffered: boolean) {
    $('.deciding').toggleClass('dn', !isOffered);
    $('.remark')
      .prop('disabled', !isOffered)
      .attr('placeholder', isOffered ? '选填' : '无');
  },

  setRetailHtml(flow: ServerRecord) {
    header = flow;
    page.offerDecision(isRunning(flow) && isWaiting);
    const needsSending = !isRunning(flow) && isUnsent(billId);
    const recorded = text(flow, 'OP_REMARK', 'BILL_CHECK_REMARK');
    if (recorded && (qryType !== waiting || needsSending)) $('.remark').val(recorded);
    $('.unsent').toggleClass('dn', !needsSending);
    if (type === mallActivity)
      $('.promotion-depot').removeClass('dn').find('[name="BILL_DEPARTMENT_NAME"] b').text(storeOf(flow));
    showLines(flow, params);
    // The approval is still running, so there is no decision to send to a cashier bill yet.
    if (isRunning(flow)) return forgetUnsent(billId);
    outcome = isRefused(flow) ? refused : agreed;
  },

  getFlowLog: () => showLog(params),

  async doDel(_record: unknown, button: HTMLElement) {
    const decision = Number(button.getAttribute('val'));
    // An earlier try without an answer may have been the final decision.
    const mayBeDecided = isUnsent(billId);
    const result = await save({
      // Noted before the request, because the user may leave the page before the answer comes.
      async service(params) {
        if (billId) noteUnsent(billId);
        const answer = await request('BBJ6', params);
        if (!answer.success && answer.unanswered !== true && !mayBeDecided) forgetUnsent(billId);
        return answer;
      },
      params: {
        p0670_id: text(header, 'P0670_ID'),
        FLOW_STEP_APPROVED: decision === agreed ? 1 : -1,
        FLOW_STEP_COMMENT: $('.remark').val(),
        FLOW_TYPE: flowTypeOf(Number(text(header, 'TYPE_ID'))),
        FLOW_STEP_ID: step_id_current,
      },
      confirm: decision === agreed ? '您确定要同意吗?' : '您确定要驳回吗?',
      failed: () => '单据审批失败',
    });
    if (result) await page.leave(decision, decision === refused || text(result.data, 'flow_finished') === '1');
  },

  /** Ends the decision. The user can't decide again, even if the cashier bill has yet to receive the decision. */
  async leave(decision: number, isFinished: boolean) {
    page.offerDecision(false);
    VekApiUI.sendEvent('refresh');
    if (!isFinished) forgetUnsent(billId);
    else if (!(await page.onFlowBillFinished(decision))) return;
    await VekApiUI.showToast(decision === agreed ? '同意成功' : '驳回成功', 1000);
    device.windows.close();
  },

  /** Sends the decision to the cashier bill. Answers false if that fails. */
  async onFlowBillFinished(decision: number): Promise<boolean> {
    if (!billId) return true;
    const v1 = { bill_id: text(header, 'P0670_ID'), bill_uprate_check: decision, bill_check_remark: $('.remark').val() };
    outcome = decision;
    const service = `${checks}.UpdateBillUprateCheckService`;
    const isSent = Boolean(await save({ service, params: { v1 }, failed: '发送失败', repeatable: true }));
    if (isSent) forgetUnsent(billId);
    $('.unsent').toggleClass('dn', isSent);
    return isSent;
  },

  sendAgain: () => page.leave(outcome, true),
});
