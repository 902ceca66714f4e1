import { basePage, changePage, VekApi } from 'core';
import { drawSideFilter, sourceOfYears } from '../../_ofYears';
import type { page } from './vip_fenpei';

const base = basePage<typeof page>();

const services = {
  assigned: { path: 'allocated/num', pageSize: 15 },
  applying: { path: 'examine/num', pageSize: 10 },
};

changePage<typeof page>({
  getVipTabs: () => [{ name: '未分配会员' }, { name: '已分配会员' }, { name: '审批申请' }],

  getExtras: () => ({}),

  // A change of the filter clears the choice, because members who are no longer listed must not be given away.
  drawFilter: () => drawSideFilter(() => base.doSearch()),

  getSource: () => sourceOfYears('pool', VekApi.getLoginUser().USERID!),

  getClerks: (kind) => ({
    service: `mira-service-mobile/api/mobile/vipcommon/${services[kind].path}`,
    pageSize: services[kind].pageSize,
    query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, depotId: VekApi.getLoginUser().DEPARTID }),
  }),

  /** The shown rows have their ticks already, so there is nothing to load. */
  onAllChosen: () => {},
});
