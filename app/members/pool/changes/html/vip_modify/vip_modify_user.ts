/*
 * Lists possible approvers for the logged-in user's department and hands the tapped one to the
 * window named in preWin. A search trims the box and then reloads that list.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { topic } from '../../_states';

/**
 * Serves both the row and the choice handed back, so the caller receives the name that was shown.
 */
const nameOf = (user: ServerRecord) => text(user, 'user_name', 'clerk_name');

let approvers: List<ServerRecord>;

/** Asks who shall decide a request. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id, DEPARTID: department_id } = VekApi.getLoginUser();
    approvers = list({
      service: `${topic}.PageQueryVipArchivesAuditConfigService`,
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize, search }) => ({ user_id, department_id, search, state: 1, pageindex, pageSize }),
      fields: (user) => ({ name: nameOf(user), store: text(user, 'DEPOT_NAME').replace(/^-$/, '') }),
    });
  },

  doSearch() {
    const box = $('.input-con .ipt');
    box.val(String(box.val()).trim());
    approvers.reload();
  },

  doAdd(user: ServerRecord) {
    const chosen = { id: text(user, 'user_id', 'clerk_id'), name: nameOf(user) };
    // The choice goes out before this window closes.
    void VekApiUI.callFunction(device.page.params.preWin, 'content', 'getPerson', chosen);
    device.windows.close();
  },
});
