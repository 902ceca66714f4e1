/*
 * Lets the user pick a province, city and district in a bottom sheet with three columns. The lists
 * are built once from the area data. A choice in one column refills those below it, and the three
 * regions are kept in an array that the confirm button reads. Closing without a choice gives a
 * cancelled result.
 */
import { areaList } from '@vant/area-data';
import type { Region, Regions } from '../contract';
import { h, later } from '../dom';
import { ask } from '../layers';
import { button, cancelled } from './simulated';

type Choice = { province: Region; city: Region; district: Region | null };

const all = (list: Record<string, string>) => Object.entries(list).map(([code, name]) => ({ code, name }));
const [provinces, cities, districts] = [areaList.province_list, areaList.city_list, areaList.county_list].map(all);

/** What lies in a region: the first digits of a code name the region above. */
const within = (list: Region[], above: Region | null, digits: number) =>
  above ? list.filter(({ code }) => code.slice(0, digits) === above.code.slice(0, digits)) : [];

export const regions: Regions = {
  async choose({ title = '选择地区', selected = [] }) {
    const choice = await ask<Choice | null>('sheet', null, (answer) => {
      const chosen: (Region | null)[] = [null, null, null];
      const columns = [0, 1, 2].map(() => h('div', { className: 'column', role: 'listbox' }));
      // A city shares two digits with its province, a district four with its city: 110000 leads to
      // 110100, and that to 110101.
      const listAt = (level: number) =>
        level === 0 ? provinces : within(level === 1 ? cities : districts, chosen[level - 1], level * 2);

      // Sets one level, redraws its column and calls itself for the next level, so the levels
      // below never keep a region of the former parent. An empty list gives undefined, stored as
      // null.
      const choose = (level: number, region: Region | undefined) => {
        chosen[level] = region ?? null;
        columns[level].replaceChildren(...listAt(level).map((one) =>
          h('button', {
            type: 'button', role: 'option', 'aria-selected': one === region, onclick: () => choose(level, one),
          }, one.name)));
        // In a turn of its own: the first time the columns are not on the screen yet.
        later(() => columns[level].querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'center' }));
        if (level === 2) return;
        const below = listAt(level + 1);
        // Prefers a region the caller named by code or name, otherwise takes the first.
        choose(level + 1, below.find(({ code, name }) => selected.includes(code) || selected.includes(name)) ?? below[0]);
      };
      const sheet = h('div', { className: 'sheet regions', role: 'dialog', 'aria-modal': true, 'aria-label': title },
        h('header', {}, button('取消', () => answer(null)), h('h2', {}, title),
          button('确定', () => answer({ province: chosen[0]!, city: chosen[1]!, district: chosen[2] }), 'primary')),
        h('div', { className: 'columns' }, ...columns));
      choose(0, provinces.find(({ code, name }) => selected.includes(code) || selected.includes(name)) ?? provinces[0]);
      return sheet;
    });
    return choice ? { ok: true, ...choice } : cancelled('已取消选择');
  },
};
