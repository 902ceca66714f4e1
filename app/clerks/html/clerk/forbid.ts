import { definePage } from 'core';
import { me } from '../../_person';
import { clerk_id, operate, remark, showClerk } from '../../staff/_operation';

/** Disables a clerk's account. It can be enabled again from the list. */
export const page = definePage({
  ready: showClerk,

  clerkForbid: () =>
    operate('0', {
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Update_ClerkState',
      params: { department_id: me().DEPARTID, clerk_id, remark: remark(), opr_name: me().USERNAME, stop: 0 },
      done: '账号停用成功',
      failed: '账号停用失败',
    }),
});
