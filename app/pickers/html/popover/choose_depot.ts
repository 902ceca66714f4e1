import { $, definePage } from 'core';
import { pickList } from '../../_pick';
import { answer, close, openPopUp } from '../../_opener';

const services = 'MiraBrelService.drp.background.common';
/** Whether only stores are offered over which the user has the right: he may approve cash closings for no others. */
const isLimited = device.page.window === 'depot_zazh';

/** Asks for a store. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.vek-comfirm-title').text(device.page.params.title || '选择店铺');
    pickList({
      service: `${services}.${isLimited ? 'QueryUserPowerDepotService' : 'QueryDeportService'}`,
      query: ({ page, size, search }) => ({ pageIndex: page, pageSize: size, serch_key: search }),
      pageSize: 15,
      id: 'department_id',
      name: 'department_name',
      done: ([store]) => answer(store),
    });
  },

  close,
});
