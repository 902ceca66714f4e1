import { $, definePage, VekApi, VekApiUI, type ServerRecord } from 'core';
import { text } from 'kit';
import { pickList } from '../../_pick';
import { join } from '../../_record';
import { answerWindow } from '../../_opener';

const { params } = device.page;
const isMulti = String(params.multi) === '1';

/** The users that each tab shows: those of the opener's store, of its company, or of the head office. */
const ranges: Record<string, object> = {
  2: { user_types: '-1', user_range: '0', department_id: params.department_id },
  1: { user_types: '-1', user_range: '1', department_id: params.department_id },
  0: { user_types: '0', user_range: '-1' },
};
const everybody = { user_types: '-1', user_range: '-1' };

/** The user's name with the account behind it, unless the name already contains the account. */
function titleOf(user: ServerRecord): string {
  const [name, code] = [text(user, 'user_name'), text(user, 'user_code')];
  return name.includes(code) ? name : `${name}（${code}）`;
}

/** Asks for a user, or for several. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const hasStore = Boolean(params.department_id);
    $('.common-tab').filter('[val="2"], [val="1"]').toggleClass('dn', !hasStore);
    $(`.common-tab[val="${hasStore ? 2 : ''}"]`).addClass('active');
    pickList({
      service: 'MiraBrelService.Common.QueryUserListService',
      query: ({ page: pageIndex, size: pageSize, search, tab }) => ({
        pageIndex,
        pageSize,
        search,
        user_id: VekApi.getLoginUser().USERID,
        ...(ranges[tab] ?? everybody),
      }),
      pageSize: 15,
      fields: (user) => ({
        title: titleOf(user),
        job: [text(user, 'user_jobno'), text(user, 'department_name')].filter(Boolean).join('/'),
      }),
      id: 'user_id',
      name: 'user_name',
      multi: isMulti,
      chosen: params.choose_users,
      picked: page.tell,
      done: page.answer,
    });
  },

  /** Tells the opener each choice, in case it follows them. Without a footer the choices count as they are made. */
  tell(user: ServerRecord, isChosen: boolean) {
    user.checked = isChosen;
    if (!isMulti) return;
    VekApiUI.sendEvent('onSingleUserChooseChanged', user);
    void VekApiUI.showToast(isChosen ? '选择成功' : '取消选择成功', 1000, 'bottom');
  },

  answer(users: ServerRecord[]) {
    if (!users.length) return void VekApiUI.showToast('请选择用户');
    const user_id = join(users, 'user_id');
    answerWindow(isMulti ? { user_id, user_names: users.map((user) => text(user, 'user_name')), users } : { user_id, users });
  },
});
