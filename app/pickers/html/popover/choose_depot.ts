import { definePage, list, type ServerRecord, VekApiUI } from 'core';

const services = 'MiraBrelService.drp.background.common';
/** Cash closings are approved only for stores over which the user has the right. */
const isLimited = device.page.window === 'depot_zazh';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: `${services}.${isLimited ? 'QueryUserPowerDepotService' : 'QueryDeportService'}`,
      search: 'serch_key',
      pageSize: 15,
    });
  },

  choose(store: ServerRecord) {
    VekApiUI.answer(store);
    page.close();
  },

  close() {
    device.windows.closeFrame();
  },
});
