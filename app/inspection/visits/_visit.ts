import { $, Dates, loadImageUrl, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { storeCard } from '../shared/storeCard';

export const services = 'com.kelo.app.brelservice';
export const { USERID: user_id } = VekApi.getLoginUser();

/** The codes of a store's `state`. */
export const State = { underWay: '0', none: 1 };

export const isUnderWay = (store: ServerRecord): boolean => text(store, 'state') === State.underWay;

/** The store and the group of items, which the pages of a visit hand on. */
export const { depot_info = {}, group_info = {} } = device.page.params;
export const depot_id: string = device.page.params.depot_id || text(depot_info, 'department_id');
export const group_id: string = device.page.params.group_id || text(group_info, 'id');

/** Whether an item takes photos or videos. If it doesn't, the server writes 0, false or nothing. */
export const isSet = (item: ServerRecord, name: string): boolean => !['', '0', 'false'].includes(text(item, name));

export const showStore = (store: ServerRecord): void => loadImageUrl($('.store').html(storeCard(store, { canCall: true })));

/** With a score above 6 a finding is a good one. */
export const isGood = (score: string): boolean => Number(score) > 6;

export const openLog = (store: ServerRecord): void =>
  void VekApiUI.openWindow('base', 'inspection_history', {
    title: '巡店记录',
    content: 'html/depot/inspection_history',
    depot_info: store,
  });

export const openGroups = (store: ServerRecord): void =>
  void VekApiUI.openWindow('base', 'inspection_template', {
    title: '选择模板',
    content: 'html/depot/inspection_template',
    depot_info: store,
  });

/** Loads the list of stores anew, because it shows which of them are being visited. */
export const reloadStores = (): void => void VekApiUI.callFunction('depot_inspect', 'content', 'loadDepots');

/** "上次巡店 03-02 距今5天" */
export function lastVisitText(time: unknown): string {
  const date = Dates.getDate(time);
  if (!date) return '';
  const today = new Date();
  if (Dates.isCurDay(date, today)) return '上次巡店 今天';
  if (!Dates.isCurYear(date, today)) return `上次巡店 ${Dates.format(date, 'yyyy-MM-dd')}`;
  const midnight = (one: Date) => Date.UTC(one.getFullYear(), one.getMonth(), one.getDate());
  const days = (midnight(today) - midnight(date)) / 86_400_000;
  return `上次巡店 ${Dates.format(date, 'MM-dd')}${days <= 15 ? ` 距今${days}天` : ''}`;
}
