import { $, registry, VekApiUI } from 'core';
import type { Params } from '../request';

/** What the person has chosen with the page's controls. */
export interface Choices {
  /** The text of the search box. */
  search: string;
  /** The `val` of the chosen tab: of `tabs`, of a strip of `createVekTab`, or of `common-tabs` in the markup. */
  tab: string;
  /** From the date strip or `VekApiUI.chooseDateType`: its code, and the first and last day as "yyyy-MM-dd". */
  dates: { type: string; start: string; end: string };
  /** The `val` of the active `order-item`, and its `raise`. */
  sort: { by: string; raise: string };
}

/** The keys to send, or a function that makes them. What it reads of the choices is tied in: when that changes, it asks anew. */
export type Query<More = unknown> = Params | ((asked: Choices & More) => Params);

/** Names of tabs with their values, for a strip in the page's `<div class="tabs">`. */
export type Tabs = Record<string, string | number>;

export function drawTabs(tabs?: Tabs): void {
  if (tabs)
    $('.tabs').createVekTab({ borderBottom: true, tabs: Object.entries(tabs).map(([name, val]) => ({ name, attr: { val } })) });
}

/** What stands in a tab's pane belongs to that tab, whichever is chosen. */
function tabOf(place: Element): JQuery {
  const id = place.closest('.vektabcontent')?.getAttribute('tab_id');
  return id ? $(`.vektab[tab_id="${id}"]`) : $('.vektab.active, .common-tab.active:not(.common-date-types *)');
}

/** Of several such controls, as one above each of two lists, the nearest counts. */
const nearest = (place: Element, control: string) => $(place).parents().has(control).first().find(control);

function choicesAt(place: Element): Choices {
  const order = nearest(place, '.order-item').filter('.active');
  return {
    search: String(nearest(place, '.input-con .ipt').val() ?? ''),
    tab: tabOf(place).attr('val') ?? '',
    dates: { type: VekApiUI._d_chooseDateType ?? '', start: VekApiUI._d_begdate ?? '', end: VekApiUI._d_enddate ?? '' },
    sort: {
      by: order.attr('val') ?? '',
      raise: order.find('[raise]').attr('raise') ?? order.closest('[raise]').attr('raise') ?? '',
    },
  };
}

interface Shown {
  /** Starts anew, for other choices. */
  reload(): void;
  /** Asks for the same again. */
  refresh(): void;
  /** Another takes its place: what is still on its way must not be drawn. */
  stop(): void;
}

/** What each place shows now, with the choices that its query reads. */
const ties = new Map<Element, Shown & { read: Set<PropertyKey>; hasChanged(): boolean }>();
const tied = () => [...ties].flatMap(([place, one]) => (place.isConnected ? one : []));

let pulled: (() => unknown) | undefined;

/** What pulling the page down does, in place of asking for all that is shown again. */
export function onPull(act: () => unknown): void {
  if (!pulled) device.events.onPullToRefresh(() => void pulled!());
  pulled = act;
}

function listen(): void {
  document.addEventListener('choice', () => tied().forEach((one) => one.hasChanged() && one.reload()));
  if (!pulled && !$(document.body).hasClass('pop')) onPull(() => tied().forEach((one) => one.refresh()));
}

const search = () => tied().forEach((one) => one.read.has('search') && one.reload());

/** Ties what is shown at a place to the page's controls, and to pulling the page down. */
export function tie<More extends object>(place: Element, query: Query<More> | undefined, shown: Shown) {
  /** As they were at the last start: the search box may hold what the person is typing next. */
  let chosen = choicesAt(place);
  const read = new Set<PropertyKey>();

  function hasChanged(): boolean {
    const now = choicesAt(place);
    const differs = (name: keyof Choices) => read.has(name) && JSON.stringify(now[name]) !== JSON.stringify(chosen[name]);
    return (['tab', 'dates', 'sort'] as const).some(differs);
  }

  if (!ties.size) listen();
  ties.get(place)?.stop();
  ties.set(place, { ...shown, read, hasChanged });

  return {
    restart: () => void (chosen = choicesAt(place)),
    reads: (name: keyof More) => read.has(name),

    params(more: More): Params {
      const asked = new Proxy({ ...chosen, ...more }, { get: (all, name) => read.add(name) && Reflect.get(all, name) });
      const params = typeof query === 'function' ? query(asked) : (query ?? {});
      if (read.has('search')) registry.doSearch ??= search;
      return params;
    },
  };
}

/** A template that is missing would leave the page blank without a word. */
export function templateOf(id: string): string {
  const template = VekApiUI.getTemplateByID(id);
  if (!template) throw new Error(`The page has no template "${id}"`);
  return template;
}
