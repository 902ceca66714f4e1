// Stores under the names of their cities. The page's list has the class `by-city`, and its style sheet imports
// `storesByCity.css`.
import { $, definePage, html, Vek } from 'core';
import { list, type List, type Loaded, rowsOf, text } from 'kit';
import type { CityChooser } from './cityChooser';

type Options = Pick<Parameters<typeof list>[0], 'service' | 'query' | 'at' | 'row' | 'fields'>;

/**
 * The cities stand in the order in which their first stores came. A tap on a city's name shows only that city, or all cities
 * again.
 */
export function listStoresByCity(chooser: CityChooser, options: Options): List<Record<string, any>> {
  const groups = new Map<string, JQuery>();
  let shown = '';

  function showCity(city = ''): void {
    shown = city;
    for (const [name, group] of groups) group.toggleClass('dn', !name.includes(city));
    chooser.showName(city);
  }

  function group({ rows, page, list: place }: Loaded<Record<string, any>>): void {
    if (page === 1) groups.clear();
    const elements = $(place).children('.row').toArray();
    rows.forEach((store, at) => {
      const city = text(store, 'department_city');
      const name = Vek.isNullOrEmpty(city) ? '其他' : city;
      if (!groups.has(name)) {
        const head = html`<div class="list-title" tap="doSearchCity" city="${name}">${name.replace('市', '')}</div>`;
        groups.set(name, $('<section>').append(head).insertBefore(elements[at]!));
      }
      groups.get(name)!.append(elements[at]!);
    });
    showCity(page === 1 ? '' : shown);
  }

  definePage({
    doSearchCity: (_: unknown, head: HTMLElement) => showCity(shown ? '' : $(head).attr('city')),
  });

  return list({
    pageSize: 15,
    rows: (result) => rowsOf(result.data).filter((store) => text(store, 'department_name')),
    loaded: group,
    ...options,
  });
}
