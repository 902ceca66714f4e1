/*
 * Shows one request and offers to withdraw it if its user_id is the login's USERID; String makes 7
 * and "7" equal.
 */
import { definePage, html, VekApi } from 'core';
import { finish, showRequest } from '../../_request';

const withdraw = html`<button type="button" class="btn" tap="doDel">撤回</button>`;

/** A request as its applicant sees it. */
export const page = definePage({
  ready: () => showRequest(String(device.page.params.user_id) === String(VekApi.getLoginUser().USERID) ? withdraw : undefined),

  doDel: () => finish('3', { confirm: '您确定要撤回吗?', done: '撤回成功' }),
});
