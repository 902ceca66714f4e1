import { $, type ServerRecord, Vek, VekApi } from 'core';
import { failureBlock, request, text } from 'kit';
import { ownStore } from './_asking';

/** The names of the areas around the store. A name is empty if there is no such area, or if the store may not see it. */
export interface Areas {
  city: string;
  region: string;
  nation: string;
}

/** In these editions stores may not see what the whole country sells. */
const withoutNation = ['tandrovel', 'quoravel', 'vuq'];

type AreaTab = [name: string, code: string];

/**
 * Asks for the areas and draws a tab for each that has a name. `onTap` is called at every tap, also on the chosen tab. After a
 * failure only those tabs are drawn that need no name from the server.
 */
export async function drawAreaTabs(tabsOf: (areas: Areas) => AreaTab[], onTap: () => void): Promise<void> {
  $('.areas-failed').remove();
  const { success, data } = await request('keloBrelService.depotsale.QueryCityDownService', { depot_id: ownStore() });
  const areas = {
    city: text(data, 'area_name'),
    region: text(data, 'belong_name'),
    nation: withoutNation.includes(VekApi.appConfig().channel ?? '') ? '' : '全国',
  };
  const chosen = $('.vektab.active').attr('val');
  const tabs = tabsOf(areas)
    .filter(([name]) => name)
    .map(([name, val]) => ({ name, attr: { val }, isActive: val === chosen }));
  $('.tabs').createVekTab({ borderBottom: true, tabs, onTabClick: onTap });
  if (!success)
    failureBlock('load-more areas-failed', { msg: '获取区域失败' }, () => drawAreaTabs(tabsOf, onTap)).insertBefore('.list');
}

/** A row's place in the ranking, and its medal. The server counts the places from 0. */
export function placeOf(goods: ServerRecord, index: number): ServerRecord {
  const place: unknown = Vek.getVal(goods, 'RID', '1');
  if (typeof place !== 'number') return { place: index + 1, ridColor: '' };
  return { place: place + 1, ridColor: ['first', 'second', 'third'][place] ?? '' };
}
