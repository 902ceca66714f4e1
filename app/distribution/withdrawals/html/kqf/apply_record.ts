/*
 * Lists the user's withdrawals, filtered by role and state. The filters aren't kept in variables:
 * the query reads them from the marked elements at each load, so a tap only has to see to the mark
 * and reload. A tap on a record hands its id, role and sum to record_detail.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, stateLook, text } from 'kit';
import { amountOf } from '../../../_amounts';
import { me } from '../../../_me';

let records: List<ServerRecord>;

/** The user's withdrawals. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    records = list({
      service: 'MiraBrelService.drp.withdraw.QueryWithdrawRecord',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({
        pageindex,
        pagesize,
        role_code: $('.roles > .checked').attr('val') ?? '',
        state: $('.states > .active').attr('val'),
        ...me(),
      }),
      // Only state 1 counts as paid out; any other value shows as in progress. An empty date
      // becomes '-'.
      fields(record) {
        const state = text(record, 'STATE') === '1' ? '已到账' : '处理中';
        return {
          WITHDRAW_FSUMS: amountOf(record, 'WITHDRAW_FSUMS'),
          STATE: state,
          look: stateLook(state),
          ACCOUNT_NUMBER: text(record, 'ACCOUNT_NUMBER').slice(-4),
          APPROVE_DATE: text(record, 'APPROVE_DATE') || '-',
        };
      },
    });
  },

  // The mark must move before the reload, because the query reads the role from it.
  onTypeItemClick(_: unknown, option: HTMLElement) {
    $(option).addClass('checked').siblings().removeClass('checked');
    records.reload();
  },

  onStateItemClick: () => records.reload(),

  onRecordDetailClick: (record: ServerRecord) =>
    VekApiUI.openWindow('base', 'record_detail', {
      title: '申请记录详情',
      content: 'html/kqf/record_detail',
      withdraw_id: text(record, 'withdraw_id'),
      drp_role_code: text(record, 'drp_role_code'),
      withdraw_fsums: amountOf(record, 'WITHDRAW_FSUMS'),
    }),
});
