/*
 * Offers a searchable list of possible approvers and passes the chosen one back to the page that
 * opened it.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { takeSearch } from '../../_applications';
import { specialService } from '../../_services';
import { depotId, userId } from '../../_user';

let searchStr = '';
let people: List<ServerRecord>;

/** Here a store manager chooses who decides on her application. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    people = list({
      service: `${specialService}.QueryAppointUserListService`,
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize }) => ({ user_id: userId, depotId, searchStr, pageindex, pageSize }),
      // A department that is just "-" is shown as blank; a hyphen inside a name stays.
      fields: (person) => ({ department: text(person, 'USER_DEPT').replace(/^-$/, '') }),
    });
  },

  doSearch() {
    searchStr = takeSearch();
    people.reload();
  },

  choose(person: ServerRecord) {
    const chosen = { id: text(person, 'user_id'), name: text(person, 'user_name') };
    // Calls getPerson in the window named by preWin, and does so before this window closes.
    void VekApiUI.callFunction(device.page.params.preWin, 'content', 'getPerson', chosen);
    device.windows.close();
  },
});
