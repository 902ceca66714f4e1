import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { amountOf } from '../../../_amounts';
import { me } from '../../../_me';

let records: List<ServerRecord>;

const chosen = (filter: string) => $(`${filter} .checked`).attr('val') ?? '';

function choose(_: unknown, option: HTMLElement): void {
  $(option).addClass('checked').siblings().removeClass('checked');
  records.reload();
}

/** What the user has withdrawn. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    records = list({
      service: 'MiraBrelService.drp.withdraw.QueryWithdrawRecord',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({
        pageindex,
        pagesize,
        role_code: chosen('.roles'),
        state: chosen('.states'),
        ...me(),
      }),
      fields(record) {
        const isCredited = text(record, 'STATE') === '1';
        return {
          WITHDRAW_FSUMS: amountOf(record, 'WITHDRAW_FSUMS'),
          STATE: isCredited ? '已到账' : '处理中',
          look: isCredited ? 'success' : 'waiting',
          ACCOUNT_NUMBER: text(record, 'ACCOUNT_NUMBER').slice(-4),
          APPROVE_DATE: text(record, 'APPROVE_DATE') || '-',
        };
      },
    });
  },

  onTypeItemClick: choose,
  onStateItemClick: choose,

  onRecordDetailClick: (record: ServerRecord) =>
    VekApiUI.openWindow('base', 'record_detail', {
      title: '申请记录详情',
      content: 'html/kqf/record_detail',
      withdraw_id: text(record, 'withdraw_id'),
      drp_role_code: text(record, 'drp_role_code'),
      withdraw_fsums: amountOf(record, 'WITHDRAW_FSUMS'),
    }),
});
