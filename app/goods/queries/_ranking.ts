import { $, type ServerRecord, Vek, VekApi } from 'core';
import { request, text } from 'kit';
import { ownStore } from './_asking';

/** What the places around the store are called. A name is empty where there is none, or none may be shown. */
export interface Areas {
  city: string;
  region: string;
  nation: string;
}

/** Stores of these editions don't get to see what the whole country sells. */
const withoutNation = ['tandrovel', 'quoravel', 'vuq'];

export async function getDepotArea(): Promise<Areas> {
  const { data } = await request('keloBrelService.depotsale.QueryCityDownService', { depot_id: ownStore() });
  return {
    city: text(data, 'area_name'),
    region: text(data, 'belong_name'),
    nation: withoutNation.includes(VekApi.appConfig().channel ?? '') ? '' : '全国',
  };
}

export type AreaTab = [name: string, code: string];

/** Draws a tab for each area that has a name. `onTap` is told every tap, also one on the chosen tab. */
export function drawAreaTabs(areas: AreaTab[], onTap: () => void): void {
  const tabs = areas.filter(([name]) => name).map(([name, val]) => ({ name, attr: { val } }));
  $('.tabs').createVekTab({ borderBottom: true, tabs, onTabClick: onTap });
}

/** The place of a row, which the server counts from 0, and its medal. */
export function placeOf(goods: ServerRecord, index: number): ServerRecord {
  const place: unknown = Vek.getVal(goods, 'RID', '1');
  if (typeof place !== 'number') return { place: index + 1, ridColor: '' };
  return { place: place + 1, ridColor: ['first', 'second', 'third'][place] ?? '' };
}
