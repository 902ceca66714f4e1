/*
 * Shows one store's closings of one day, as a summary by payment type and as a card for each
 * cashier, and approves them one at a time. Both lists use the same fixed query and are reloaded
 * together after an approval. On the way back the page tells the list of days to refresh.
 */
import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, flag, list, number, rowsOf, save, text, today, worded } from 'kit';

const { params } = device.page;
const query = {
  depot_id: text(params, 'depot_id') || VekApi.getLoginUser().DEPARTID,
  query_date: text(params, 'query_date') || today(),
};
const records = 'keloBrelService.cashierRecord';
/** The typed remarks by closing, in case an approval fails and has to be tried again. */
const unsent = new Map<string, string>();
let lists: { reload(): void }[] = [];

const linesOf = (closing: ServerRecord): ServerRecord[] => rowsOf(Vek.getVal(closing, 'list', '1'));

/** Adds a line with the totals, which the server sends in the first line. */
function withTotal(lines: ServerRecord[]): ServerRecord[] {
  // A closing without lines gets no total either, so an empty table stays empty.
  const [first] = lines;
  if (!first) return [];
  const total = {
    pay_type_name: '合计',
    sell_sums: text(first, 'sell_total_sums'),
    cashier_sums: text(first, 'cashier_total_sums'),
    diff_sums: text(first, 'diff_total_sums'),
    look: 'sum-table-sumrow',
  };
  return [...lines, total];
}

/**
 * Decides both the red colour and whether a remark is required. Shortages and surpluses count
 * alike: -0.5 and 0.5 are differences, 0 is none.
 */
const hasDifference = (line: ServerRecord): boolean => number(line, 'diff_sums') !== 0;
const lineFields = (line: ServerRecord) => ({ diffLook: hasDifference(line) ? 'text-danger' : '' });

/** The closings of a store's cashiers on one day. Each closing is approved on its own. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.form-title').text(query.query_date);
    const summary = list({
      at: '.summary',
      row: 'pay-line',
      service: worded(`${records}.QueryCashierDetailService`, '获取扎帐收款方式汇总失败'),
      query,
      rows: ({ data }) => withTotal(rowsOf(data)),
      fields: lineFields,
    });
    const closings = list({
      at: '.closings',
      row: 'closing',
      service: worded(`${records}.QueryCashierUserInfoService`, '获取单个营业员收款方式汇总失败'),
      query,
      fields(closing) {
        const isApproved = flag(closing, 'check_state');
        return { state: isApproved ? '已审批' : '待审批', look: isApproved ? 'success' : 'waiting', isWaiting: !isApproved };
      },
      // Tables and rows are paired by position, so the cards must be drawn in the order of the
      // rows.
      loaded: ({ rows, list: drawn }) =>
        $(drawn)
          .find('.pay-lines')
          .each((at, place) => void draw(place, 'pay-line', withTotal(linesOf(rows[at])), lineFields)),
    });
    lists = [summary, closings];
  },

  doSearch: () => lists.forEach(({ reload }) => reload()),

  async onVekBtnClick(closing: ServerRecord) {
    const record_id = text(closing, 'record_id');
    const isRemarkNeeded = linesOf(closing).some(hasDifference);
    const answer = await VekApiUI.showInputDialog({
      textTitle: '请输入备注',
      textHolder: '请输入备注',
      textDefault: unsent.get(record_id) ?? '',
      rows: 3,
      textSize: 16,
      focus: isRemarkNeeded,
    });
    if (answer?.index !== 1) return;
    const dzcheck_remark = String(answer.value ?? '').trim();
    if (!dzcheck_remark && isRemarkNeeded) return void VekApiUI.showToast('存在收款方式差异金额不等于0，备注不能为空');
    // Stored before the request, so that a failed approval can offer the text again. It lasts only
    // as long as the page.
    unsent.set(record_id, dzcheck_remark);
    const isDone = await save({
      service: `${records}.UpdateCashierRecordStateService`,
      params: { check_state: 1, record_id, dzcheck_remark },
      done: '审批成功',
      failed: '审批失败',
    });
    if (isDone) page.doSearch();
  },

  // The event is sent even if nothing was approved, to the window and frame named in the page's
  // parameters.
  onKeyBackCall(): boolean {
    VekApiUI.sendEvent('onRefreshDepotZzSp', {}, params.preWin, params.preFrame);
    return true;
  },
});
