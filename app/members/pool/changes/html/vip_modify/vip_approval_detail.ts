import { $, definePage, html, VekApi, VekApiUI } from 'core';
import { save } from 'kit';
import { finish, showRequest } from '../../_request';
import { topic } from '../../_states';

const { id: apply_id, state } = device.page.params;
const buttons = html`<button type="button" class="btn danger" tap="refuse">拒绝</button
  ><button type="button" class="btn primary" tap="agree">同意</button>`;

/**
 * What this phone knows of the member's data while the request still waits: "applied" when the data has its new values, "unsure"
 * when it may have them. Such a request can't be refused any more, so the phone keeps this after the page has closed.
 */
const storeKey = `vip_modify_${apply_id}`;
const known = () => VekApi.storage(storeKey);

function note(now: 'applied' | 'unsure' | ''): void {
  VekApi.storage(storeKey, now);
  $('[tap="refuse"]').toggleClass('dn', Boolean(now));
  if (now === 'applied') $('[tap="agree"]').text('重新提交审批结果');
}

/**
 * If the server refuses the change, it has changed nothing, and the request can still be refused. Without a connection the server
 * has said nothing.
 */
function tellFault(reason: string): string {
  if (device.facts.connection() !== 'none') note('');
  void VekApiUI.alertPop(reason || '会员资料更新失败');
  return '';
}

/** A request as its approver sees it. */
export const page = definePage({
  ready() {
    showRequest(String(state) === '1' ? undefined : buttons);
    const former = known();
    if (former === 'applied' || former === 'unsure') note(former);
  },

  async agree() {
    if (known() !== 'applied') {
      const applied = await save({
        service: `${topic}.UpdateVipDataService`,
        params: { apply_id },
        confirm: '是否确定同意？',
        failed: tellFault,
        repeatable: true,
        unsure(words) {
          note('unsure');
          void VekApiUI.showToast(words);
        },
      });
      if (!applied) return;
      note('applied');
    }
    if (await finish('1', { done: '审批成功' })) VekApi.storage(storeKey, '');
  },

  refuse: () => finish('2', { confirm: '是否确定拒绝？', done: '已拒绝' }),
});
