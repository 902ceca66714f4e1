/*
 * Gives the application page other tabs, sources and a side filter. The rows get no extras, and
 * showTools does nothing, so the search box stays on both tabs.
 */
import { basePage, changePage, VekApi } from 'core';
import { drawSideFilter, sourceOfYears } from '../../_ofYears';
import type { page } from './vip_sq';

const base = basePage<typeof page>();
const paths = { pool: 'apply/pool', applied: 'apply/record' };

/** In this edition both lists can be searched. */
changePage<typeof page>({
  getTabs: () => [{ name: '未分配会员' }, { name: '申请记录' }],
  drawFilter: () => drawSideFilter(() => base.doSearch()),
  getSource: (tab) => sourceOfYears(paths[tab], VekApi.getLoginUser().USERID!),
  getExtras: () => ({}),
  showTools: () => {},
});
