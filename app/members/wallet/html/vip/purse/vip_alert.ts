import { definePage } from 'core';
import { PopUp, record } from 'kit';

/** The text of a top-up scheme. A tap anywhere closes it. */
export const page = definePage({
  ready() {
    PopUp.open(() => PopUp.answer(-1));
    record({
      service: 'MiraBrelService.vip_purse.QueryVipChargeSchemeRemarkService',
      query: { scheme_id: device.page.params.scheme_id },
      empty: '暂无数据',
    });
  },

  close(_: unknown, _mask: HTMLElement, { target }: Event) {
    // A tap on the button that tries again must not close the page.
    if (!(target as Element).matches('.btn')) PopUp.answer(-1);
  },
});
