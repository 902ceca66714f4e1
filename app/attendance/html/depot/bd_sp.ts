/*
 * Lists the make-up applications under the approver's tabs and opens the tapped one in a window.
 * ready() has to run first, because it sets the reload function that refresh() and doSearch()
 * call.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { approver, approverTabs, listApplications, takeSearch } from '../../_applications';
import { signService } from '../../_services';

let searchStr = '';
let reload: () => void;

/** The make-up applications that the user has to decide. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reload = listApplications({
      tabs: approverTabs,
      service: `${signService}.QueryAllFillClockApplicationService`,
      countService: `${signService}.QueryPendingFillClockNumService`,
      // A function, so that a search is seen: doSearch() first stores the new text and then
      // reloads. A plain object would keep the text from the moment ready() ran.
      query: () => ({ ...approver, searchStr }),
      stateField: 'APPROVESTATE',
    });
  },

  refresh: (): void => reload(),

  doSearch() {
    searchStr = takeSearch();
    page.refresh();
  },

  onItemClick(application: ServerRecord) {
    const detail = { title: '补打记录', content: 'html/OA/attendance_application_info' };
    VekApiUI.openWindow('base', { ...detail, id: text(application, 'id'), state: -1 });
  },
});
