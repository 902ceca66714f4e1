import { definePage, type ServerRecord } from 'core';
import { dayOf, text } from 'kit';
import { me } from '../../_person';
import { isWaiting, services } from '../../applications/_registration';
import { listApplications, openApplication } from '../../applications/_tabs';

/** The registrations for this store. */
export const page = definePage({
  ready: () =>
    listApplications({
      service: `${services}/page/user`,
      tabs: ['待审核', '已审核'],
      pageSize: 15,
      query: { departmentId: me().DEPARTID },
      fields: (application) => ({ day: dayOf(text(application, 'APLDATE')) }),
    }),

  onClickDetail(application: ServerRecord) {
    const id = text(application, 'aplId', 'APL_ID', 'ID');
    if (isWaiting(application)) openApplication('user_register_check', '用户注册审核', id);
    else openApplication('user_apply_detail', '用户申请详情', id);
  },
});
