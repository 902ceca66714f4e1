import { definePage, VekApiUI } from 'core';

const open = (name: string, page: string) =>
  VekApiUI.openWindow('base', name, { title: '巡店管理', content: `html/check_depot/${page}` });

/** Asks whether to inspect by a plan or freely. */
export const page = definePage({
  ready: () => VekApiUI.initLayout(),
  openPlanned: () => open('check_depot_index', 'index'),
  openFree: () => open('check_depot_inspect', 'inspect'),
});
