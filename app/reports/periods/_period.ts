// The period of a page, in a bar at its top. The records and lists of the page follow the period.
import { $, definePage, type ServerRecord } from 'core';
import { list, oneAtATime, onNewDay, record } from 'kit';
import markup from './_period.html';
import type { Period, PeriodKind } from './_periodKinds';

let kind: PeriodKind;
let shown: Period;
/** Whether the page shows the current period. If so, a new day can bring a new period. */
let isCurrent = false;
const followers: (() => void)[] = [];

export const period = (): Period => shown;
export const periodKeys = (): ServerRecord => kind.keys(shown);

function show(chosen: Period): void {
  shown = chosen;
  isCurrent = chosen.value === kind.read(undefined).value;
  $('.period').text(chosen.text);
}

export function showPeriod(ofPage: PeriodKind, given: unknown): void {
  kind = ofPage;
  $(document.body).prepend(markup);
  show(kind.read(given));
  onNewDay(() => isCurrent && show(kind.read(undefined)));
}

/** Like `record` of the kit. The old figures are removed at once when the period changes. */
export function recordOfPeriod<T extends ServerRecord>(options: Parameters<typeof record<T>>[0]): () => void {
  const { restart } = record<T>(options);
  followers.push(restart);
  return restart;
}

/** Like `list` of the kit. The list loads anew when the period changes. */
export function listOfPeriod(options: Parameters<typeof list>[0]): void {
  followers.push(list(options).reload);
}

definePage({
  onDateSelect: oneAtATime(async () => {
    const chosen = await kind.choose(shown);
    if (!chosen) return;
    show(chosen);
    for (const reload of followers) reload();
  }),
});
