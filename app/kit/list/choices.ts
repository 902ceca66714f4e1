import { $, VekApiUI } from 'core';
import type { Params } from '../request';
import { noteDay } from './newDay';
import { searchedIn } from './search';

/** The user's choices in the page's controls. */
export interface Choices {
  /** The text of the last search. Text that was typed since then counts only from the next search on. */
  search: string;
  /** The `val` of the chosen tab, made by `tabs`, by `createVekTab`, or by `common-tabs` in the markup. */
  tab: string;
  /** The period from the date strip or `VekApiUI.chooseDateType`: its code, and its first and last day as "yyyy-MM-dd". */
  dates: { type: string; start: string; end: string };
  /** The `val` of the active `order-item`, and its `raise`. */
  sort: { by: string; raise: string };
}

/**
 * The parameters to send, or a function that makes them. When a choice changes that this function reads, the list or
 * record is loaded anew.
 */
export type Query<More = unknown> = Params | ((asked: Choices & More) => Params);

/** Names of tabs with their values, for the page's `<div class="tabs">`. */
export type Tabs = Record<string, string | number>;

export function drawTabs(tabs: Tabs, onTabClick: () => void): void {
  const named = Object.entries(tabs).map(([name, val]) => ({ name, attr: { val } }));
  $('.tabs').createVekTab({ borderBottom: true, tabs: named, onTabClick });
}

/** A list in a tab's pane belongs to that tab, even while another tab is chosen. */
function tabOf(place: Element): JQuery {
  const id = place.closest('.vektabcontent')?.getAttribute('tab_id');
  return id ? $(`.vektab[tab_id="${id}"]`) : $('.vektab.active, .common-tab.active:not(.common-date-types *)');
}

/** The control that is nearest to a place: two lists, say, may each have their own search box above them. */
const nearest = (place: Element, control: string) => $(place).parents().has(control).first().find(control);

function choicesAt(place: Element): Choices {
  const order = nearest(place, '.order-item').filter('.active');
  return {
    search: searchedIn(nearest(place, '.input-con .ipt')[0] as HTMLInputElement | undefined),
    tab: tabOf(place).attr('val') ?? '',
    dates: { type: VekApiUI._d_chooseDateType ?? '', start: VekApiUI._d_begdate ?? '', end: VekApiUI._d_enddate ?? '' },
    sort: {
      by: order.attr('val') ?? '',
      raise: order.find('[raise]').attr('raise') ?? order.closest('[raise]').attr('raise') ?? '',
    },
  };
}

/** Makes a query's parameters from the choices at its place, and remembers which of the choices the query reads. */
export function followChoices<More extends object>(place: Element, query: Query<More> | undefined) {
  /** The choices at the last start. The user may have changed the controls since. */
  let chosen = choicesAt(place);
  const read = new Set<PropertyKey>();
  return {
    /** The parameters are made from the user's present choices from now on. */
    restart() {
      noteDay();
      chosen = choicesAt(place);
    },
    reads: (name: keyof (Choices & More)) => read.has(name),

    /** Whether the user has since chosen another tab, other dates or another order, if the query reads them. */
    hasChanged(): boolean {
      noteDay();
      const now = choicesAt(place);
      const differs = (name: keyof Choices) => read.has(name) && JSON.stringify(now[name]) !== JSON.stringify(chosen[name]);
      return (['tab', 'dates', 'sort'] as const).some(differs);
    },

    params(more: More): Params {
      const asked = new Proxy({ ...chosen, ...more }, { get: (all, name) => read.add(name) && Reflect.get(all, name) });
      return typeof query === 'function' ? query(asked) : (query ?? {});
    },
  };
}
