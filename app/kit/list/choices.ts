import { $, VekApi, VekApiUI } from 'core';
import { onDoubt } from '../changes';
import { today } from '../days';
import type { Params } from '../request';
import { noteDay, onNewDay } from './newDay';
import { heedSearches, searchBoxes, searchedIn } from './search';

/** What the person has chosen with the page's controls. */
export interface Choices {
  /** The text that was searched for last. What the search box holds since then counts from the next search on. */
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
  /** Starts anew, for other choices. */
  reload(): void;
  /** Asks for the same again. Quiet: what comes in vain isn't told, for the person hasn't asked for it. */
  refresh(isQuiet?: boolean): unknown;
  /** Another takes its place: what is still on its way must not be drawn. */
  stop(): void;
  /** A page fills its fields from it. */
  isRecord?: boolean;
}

interface Tie extends Shown {
  read: Set<PropertyKey>;
  hasChanged(): boolean;
  /** It is on its way, for what is chosen now. */
  isAwaited(): boolean;
  /** The day on which it was last asked for. */
  day: string;
  /** The person has entered something there since. */
  isInUse: boolean;
}

/** What each place shows now, with the choices that its query reads. */
const ties = new Map<Element, Tie>();
const tied = () => [...ties].flatMap(([place, one]) => (place.isConnected ? one : []));

/** Reads every `list` and `record` on the page anew, as after a change that may have been made. What was entered stays. */
const refreshShown = () => tied().forEach((one) => one.isInUse || one.refresh(true));

const wouldLose = { msg: '填写的文字还没有提交，刷新后会丢失。仍要刷新吗？', sureText: '刷新' };
const isWritten = (_: number, { value, defaultValue }: HTMLTextAreaElement) => value !== defaultValue;

/** Who scrolls up in a page easily pulls it down by mistake, and would have to write her text again. */
async function pullAll(): Promise<void> {
  if (noteDay()) return;
  const hasText = [...ties].some(
    ([place, { isInUse }]) => isInUse && $(place).find<HTMLTextAreaElement>('textarea').is(isWritten),
  );
  if (!hasText || (await VekApiUI.confirmPop(wouldLose))) tied().forEach((one) => one.refresh());
}
let pulled: (() => unknown) | undefined;

/** What pulling the page down does, in place of asking for all that is shown again. */
export function onPull(act: () => unknown): void {
  if (!pulled) {
    device.events.onPullToRefresh(async () => {
      await pulled!();
      // The header rests when the answers have come. Who would rather write on asks for none.
      setTimeout(() => VekApi.isDoneAllTask() && device.events.refreshed());
    });
    // Lists and records do so themselves.
    onDoubt(() => ties.size || pulled!());
  }
  pulled = act;
}

const choosers = 'form, .vek-switch, .vek-ops:not(.line), .photo-add, .photo-del';

/**
 * Entered is what stands in a field, and what was chosen or photographed; a line of choices only says what is shown.
 * Fields beside a record were filled from it.
 */
function noteEntry({ type, target }: Event): void {
  const element = target as Element;
  if (element.matches(searchBoxes) || (type === 'click' && !element.closest(choosers))) return;
  for (const [place, one] of ties) if (one.isRecord || place.contains(element)) one.isInUse = true;
}

/** Milliseconds. An answer that is still missing then may never come, and a new try is sooner there. */
const patience = 10_000;
const again = '.vektab.active, .common-date-types .common-tab.active:not([val="4"])';

/** An impatient tap on what is being loaded already would only begin the wait anew. */
function dropRepeated(event: Event): void {
  if (!event.isTrusted || !(event.target as Element).closest(again)) return;
  const shown = [...ties].filter(([place]) => $(place).is(':visible'));
  if (shown.length && shown.every(([, one]) => one.isAwaited())) event.stopImmediatePropagation();
}

function listen(): void {
  document.addEventListener('click', dropRepeated, true);
  document.addEventListener('choice', () => tied().forEach((one) => one.hasChanged() && one.reload()));
  for (const name of ['input', 'change', 'click']) document.addEventListener(name, noteEntry, true);
  // First the page's periods move on.
  onNewDay(() => queueMicrotask(() => tied().forEach((one) => one.day === today() || one.isInUse || one.reload())));
  onDoubt(refreshShown);
  if (!pulled && !$(document.body).hasClass('pop')) onPull(pullAll);
}

const search = () => tied().forEach((one) => one.read.has('search') && one.reload());

/** Ties what is shown at a place to the page's controls, and to pulling the page down. */
export function tie<More extends object>(place: Element, query: Query<More> | undefined, shown: Shown) {
  /** As they were at the last start: the person may be choosing on. */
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
    /** What was entered since then must not be drawn over. */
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

/** A template that is missing would leave the page blank without a word. */
export function templateOf(id: string): string {
  const template = VekApiUI.getTemplateByID(id);
  if (!template) throw new Error(`The page has no template "${id}"`);
  return template;
}
