// When the lists and records of a page are read anew: after another choice, when the user pulls the page down, on a new
// day, and after a change whose outcome is uncertain.
import { $, VekApi, VekApiUI } from 'core';
import { onDoubt } from '../changes';
import { today } from '../days';
import type { Params } from '../request';
import { followChoices, type Query } from './choices';
import { noteDay, onNewDay } from './newDay';
import { heedSearches, searchBoxes } from './search';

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
  reads(choice: 'search'): boolean;
  hasChanged(): boolean;
  /** The time and the day of the last request. */
  begun: number;
  day: string;
  /** The user has entered something there since the last request. */
  isInUse: boolean;
}

/** The list or record in each place. */
const ties = new Map<Element, Tie>();
const tied = () => [...ties].flatMap(([place, one]) => (place.isConnected ? one : []));

/** Reads every `list` and `record` on the page anew, except where the user has entered something. */
const refreshShown = () => tied().forEach((one) => one.isInUse || one.refresh(true));

const wouldLose = { msg: '填写的文字刷新后会丢失。仍要刷新吗？', sureText: '刷新' };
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

/** After this time a missing answer may never come, and another tap may load anew. */
const patienceMilliseconds = 10_000;
const again = '.vektab.active, .common-date-types .common-tab.active:not([val="4"])';

/** A second tap on a tab that is still loading would only make the user wait from the beginning. */
function dropRepeated(event: Event): void {
  if (!event.isTrusted || !(event.target as Element).closest(again)) return;
  const shown = [...ties].filter(([place]) => $(place).is(':visible'));
  const isAwaited = ([place, { begun, hasChanged }]: [Element, Tie]) =>
    $(place).hasClass('loading') && Date.now() - begun < patienceMilliseconds && !hasChanged();
  if (shown.length && shown.every(isAwaited)) event.stopImmediatePropagation();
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

const search = () => tied().forEach((one) => one.reads('search') && one.reload());

/** Connects a list or record at a place with the page's controls, and with all else that makes it read anew. */
export function tie<More extends object>(place: Element, query: Query<More> | undefined, shown: Shown) {
  const choices = followChoices(place, query);
  if (!ties.size) listen();
  ties.get(place)?.stop();
  const own: Tie = { ...shown, ...choices, begun: 0, day: today(), isInUse: false };
  ties.set(place, own);

  return {
    ...choices,
    restart() {
      choices.restart();
      Object.assign(own, { begun: Date.now(), day: today(), isInUse: false });
    },
    /** The user has entered something since the last request, which a late answer must not overwrite. */
    isInUse: () => own.isInUse,
    setInUse: (isInUse: boolean) => void (own.isInUse = isInUse),

    params(more: More): Params {
      const params = choices.params(more);
      if (choices.reads('search')) heedSearches(search);
      return params;
    },
  };
}
