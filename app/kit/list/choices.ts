import { $, VekApi, VekApiUI } from 'core';
import { onDoubt } from '../changes';
import { today } from '../days';
import type { Params } from '../request';
import { noteDay, onNewDay } from './newDay';
import { heedSearches, searchBoxes, searchedIn } from './search';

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

export function drawTabs(tabs?: Tabs): void {
  if (tabs)
    $('.tabs').createVekTab({ borderBottom: true, tabs: Object.entries(tabs).map(([name, val]) => ({ name, attr: { val } })) });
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

interface Shown {
  /** Loads from the start, for other choices. */
  reload(): void;
  /** Loads the same data again. `isQuiet`: a failure isn't shown, because the user hasn't asked for the data. */
  refresh(isQuiet?: boolean): unknown;
  /** Called when another list or record takes over the place: answers that are still to come must not be drawn. */
  stop(): void;
  /** A record, from which the page fills its fields. */
  isRecord?: boolean;
}

interface Tie extends Shown {
  read: Set<PropertyKey>;
  hasChanged(): boolean;
  /** Whether the answer for the current choices is still to come. */
  isAwaited(): boolean;
  /** The day of the last request. */
  day: string;
  /** The user has entered something there since the last request. */
  isInUse: boolean;
}

/** The list or record in each place, with the choices that its query reads. */
const ties = new Map<Element, Tie>();
const tied = () => [...ties].flatMap(([place, one]) => (place.isConnected ? one : []));

/** Reads every `list` and `record` on the page anew, except where the user has entered something. */
const refreshShown = () => tied().forEach((one) => one.isInUse || one.refresh(true));

const wouldLose = { msg: '填写的文字还没有提交，刷新后会丢失。仍要刷新吗？', sureText: '刷新' };
const isWritten = (_: number, { value, defaultValue }: HTMLTextAreaElement) => value !== defaultValue;

/** Scrolling up can pull the page down by mistake. Without a question the user would lose a text that she has written. */
async function pullAll(): Promise<void> {
  if (noteDay()) return;
  const hasText = [...ties].some(
    ([place, { isInUse }]) => isInUse && $(place).find<HTMLTextAreaElement>('textarea').is(isWritten),
  );
  if (!hasText || (await VekApiUI.confirmPop(wouldLose))) tied().forEach((one) => one.refresh());
}
let pulled: (() => unknown) | undefined;

/** Sets what happens when the user pulls the page down, in place of loading all lists and records again. */
export function onPull(act: () => unknown): void {
  if (!pulled) {
    device.events.onPullToRefresh(async () => {
      await pulled!();
      // The pull-down header closes when the last answer has come. If the user has declined to refresh, no request went
      // out, so the header must be closed here.
      setTimeout(() => VekApi.isDoneAllTask() && device.events.refreshed());
    });
    // Lists and records are read anew by themselves.
    onDoubt(() => ties.size || pulled!());
  }
  pulled = act;
}

const choosers = 'form, .vek-switch, .vek-ops:not(.line), .photo-add, .photo-del';

/**
 * A text in a field, a choice or a photo counts as an entry. A tap on a line of choices doesn't: it only changes what
 * is shown. An entry anywhere on the page also protects records, because the page fills its fields from them.
 */
function noteEntry({ type, target }: Event): void {
  const element = target as Element;
  if (element.matches(searchBoxes) || (type === 'click' && !element.closest(choosers))) return;
  for (const [place, one] of ties) if (one.isRecord || place.contains(element)) one.isInUse = true;
}

/** Milliseconds. After this time a missing answer may never come, and another tap may load anew. */
const patience = 10_000;
const again = '.vektab.active, .common-date-types .common-tab.active:not([val="4"])';

/** A second tap on a tab that is still loading would only make the user wait from the beginning. */
function dropRepeated(event: Event): void {
  if (!event.isTrusted || !(event.target as Element).closest(again)) return;
  const shown = [...ties].filter(([place]) => $(place).is(':visible'));
  if (shown.length && shown.every(([, one]) => one.isAwaited())) event.stopImmediatePropagation();
}

function listen(): void {
  document.addEventListener('click', dropRepeated, true);
  document.addEventListener('choice', () => tied().forEach((one) => one.hasChanged() && one.reload()));
  for (const name of ['input', 'change', 'click']) document.addEventListener(name, noteEntry, true);
  // The page's period must move to the new day before the lists read it.
  onNewDay(() => queueMicrotask(() => tied().forEach((one) => one.day === today() || one.isInUse || one.reload())));
  onDoubt(refreshShown);
  if (!pulled && !$(document.body).hasClass('pop')) onPull(pullAll);
}

const search = () => tied().forEach((one) => one.read.has('search') && one.reload());

/** Connects a list or record at a place with the page's controls, and with pulling the page down. */
export function tie<More extends object>(place: Element, query: Query<More> | undefined, shown: Shown) {
  /** The choices at the last start. The user may have changed the controls since. */
  let chosen = choicesAt(place);
  let begun = 0;
  const read = new Set<PropertyKey>();

  function hasChanged(): boolean {
    noteDay();
    const now = choicesAt(place);
    const differs = (name: keyof Choices) => read.has(name) && JSON.stringify(now[name]) !== JSON.stringify(chosen[name]);
    return (['tab', 'dates', 'sort'] as const).some(differs);
  }

  const isAwaited = () => $(place).hasClass('loading') && Date.now() - begun < patience && !hasChanged();

  if (!ties.size) listen();
  ties.get(place)?.stop();
  const own: Tie = { ...shown, read, hasChanged, isAwaited, day: today(), isInUse: false };
  ties.set(place, own);

  return {
    restart() {
      noteDay();
      chosen = choicesAt(place);
      begun = Date.now();
      Object.assign(own, { day: today(), isInUse: false });
    },
    hasChanged,
    reads: (name: keyof More) => read.has(name),
    /** The user has entered something since the last request, which a late answer must not overwrite. */
    isInUse: () => own.isInUse,
    setInUse: (isInUse: boolean) => void (own.isInUse = isInUse),

    params(more: More): Params {
      const asked = new Proxy({ ...chosen, ...more }, { get: (all, name) => read.add(name) && Reflect.get(all, name) });
      const params = typeof query === 'function' ? query(asked) : (query ?? {});
      if (read.has('search')) heedSearches(search);
      return params;
    },
  };
}

/** Without its template the page would stay blank with no message. */
export function templateOf(id: string): string {
  const template = VekApiUI.getTemplateByID(id);
  if (!template) throw new Error(`The page has no template "${id}"`);
  return template;
}
