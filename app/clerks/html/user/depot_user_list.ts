import { $, Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, text } from 'kit';
import { me } from '../../_person';

function fields(user: ServerRecord): ServerRecord {
  const [name, code, jobNo] = ['user_name', 'user_code', 'user_jobno'].map((field) => text(user, field));
  return { name: name.includes(code) ? name : `${name}（${code}）`, jobNo: jobNo && `${jobNo}/` };
}

/** The users of the store. A manager chooses the one whose password she wants to reset. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.list').attr('aria-multiselectable', String(String(device.page.params.multi) === '1'));
    list({
      service: (query) => Brel.user.queryUserList(query),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({
        pageIndex,
        pageSize,
        user_id: me().USERID,
        department_id: me().DEPARTID,
      }),
      fields,
    });
  },

  openUser(user: ServerRecord) {
    VekApiUI.openWindow('base', `reset_pass_${text(user, 'user_id')}`, {
      title: '店铺用户',
      content: 'html/user/reset_pass',
      user,
    });
  },
});
