import { $, definePage, html, VekApiUI } from 'core';
import { save } from 'kit';
import { finish, showRequest } from '../../_request';
import { topic } from '../../_states';

const { id: apply_id, state } = device.page.params;
const buttons = html`<button type="button" class="btn danger" tap="refuse">拒绝</button
  ><button type="button" class="btn primary" tap="agree">同意</button>`;

/** The member's data has its new values; only the request doesn't say so yet. */
let isApplied = false;

function tellFault(reason: string): string {
  void VekApiUI.alertPop(reason || '会员资料更新失败');
  return '';
}

/** What may have been applied can't be refused any more. */
const dropRefusal = () => void $('[tap="refuse"]').remove();

/** A request as its approver sees it. */
export const page = definePage({
  ready: () => showRequest(String(state) === '1' ? undefined : buttons),

  async agree() {
    isApplied ||= Boolean(
      await save({
        service: `${topic}.UpdateVipDataService`,
        params: { apply_id },
        confirm: '是否确定同意？',
        failed: tellFault,
        unanswered: dropRefusal,
      }),
    );
    if (!isApplied) return;
    dropRefusal();
    $('[tap="agree"]').text('重新提交审批结果');
    await finish('1', { done: '审批成功' });
  },

  refuse: () => finish('2', { confirm: '是否确定拒绝？', done: '已拒绝' }),
});
