import { basePage, changePage, VekApiUI } from 'core';
import type { page } from './choose_sms_template';

const { vips, vip_ps } = device.page.params;
const isOne = (list: unknown) => !String(list ?? '').includes(',');

/** In this edition the header's button shows what was done so far for the member, if there is only one. */
const base = basePage<typeof page>();

changePage<typeof base>({
  showHistoryButton: () => isOne(vip_ps) && base.showHistoryButton(),

  onRightBtnClick() {
    if (!vips || !isOne(vips)) return base.onRightBtnClick();
    VekApiUI.openWindow('base', 'vip_wh_history', { title: '会员维护记录', content: 'html/vip/vip_wh_history', vip_id: vips });
  },
});
