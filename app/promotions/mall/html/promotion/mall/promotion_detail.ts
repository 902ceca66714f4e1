import { definePage, VekApiUI } from 'core';
import { request } from 'kit';
import { showMallActivity } from '../../../../shared/mallActivity';

const { p0320_id } = device.page.params;

/** An activity of the mall that concerns the user's store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMallActivity(p0320_id);
    void page.addUserRead();
  },

  /** Notes that the activity was read, so that the list shows no dot. */
  addUserRead: () =>
    request(`mira-service-bills/api/bills/mall/promotion/mall-promotion/insert/read-record/${p0320_id}`, {
      method_type: 'GET',
      p0320_id,
    }),
});
