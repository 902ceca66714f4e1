import { definePage, VekApiUI } from 'core';
import { request } from 'kit';
import { showMallActivity } from '../../../../shared/mallActivity';

const { p0320_id } = device.page.params;

/** A mall's activity that the store is told of. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMallActivity(p0320_id);
    void page.addUserRead();
  },

  /** The notice loses its dot. */
  addUserRead: () =>
    request(`mira-service-bills/api/bills/mall/promotion/mall-promotion/insert/read-record/${p0320_id}`, {
      method_type: 'GET',
      p0320_id,
    }),
});
