/*
 * Fills the shared inspector page from two month services, one for the figures and one for the
 * stores. The query names two people: `user_id` is the logged-in user, `checkuser_id` the
 * inspector from the page's parameters.
 */
import { definePage, VekApi } from 'core';
import { text } from 'kit';
import { openCalendar, reportFilter, service } from '../../_monthReport';
import { visitsOf } from '../../_common';
import { showInspector } from '../../_inspector';

const { USERID: user_id } = VekApi.getLoginUser();

/** What one inspector did in the report's month, and where. */
export const page = definePage({
  ready: () =>
    showInspector({
      figures: `${service}.QueryUserCheckDepotListTitleService`,
      stores: `${service}.QueryUserMonCheckDepotListService`,
      query: { ...reportFilter, user_id, checkuser_id: text(device.page.params, 'user_id') },
      did: (store) => visitsOf(store, true),
      open: openCalendar,
    }),
});
