import { $, basePage, changePage, VekApi, VekApiUI } from 'core';
import type { page } from './index_my';
import type { figures } from '../_figures';

const service = 'mira-service-mobile/api/mobile/allchannelsperfor/home/quotasum';
let hasAllChannels = false;

/** This edition also sells elsewhere than in its stores, and another service and page know all that together. */
const base = basePage<typeof page & typeof figures & { chooseChannels(_: unknown, choice: HTMLElement): void }>();

changePage<typeof base>({
  ready() {
    base.ready();
    $('.sales-views').append('<div class="vek-op" tap="chooseChannels">全渠道</div>');
  },

  chooseChannels(_, choice) {
    hasAllChannels = choice.classList.toggle('checked');
    base.changeChoice();
  },

  askFigures(roleId, dateType) {
    const { USERID: userId, DEPARTID: depotId } = VekApi.getLoginUser();
    return hasAllChannels ? VekApi.microservice(service, { roleId, depotId, userId, dateType }) : base.askFigures(roleId, dateType);
  },

  openPeriod(period, roleId) {
    const { title, dateType, date } = period;
    const params = { title, content: 'html/channel_performance', date: date(new Date()), roleId, dateType };
    if (hasAllChannels) VekApiUI.openWindow('base', 'channel_performance', params);
    else base.openPeriod(period, roleId);
  },
});
