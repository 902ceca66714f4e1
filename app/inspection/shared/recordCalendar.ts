// A month on which the days with records stand out. The page holds `<div class="calendar"></div>` and, for the chosen day,
// `<div class="day-name"></div>`; its style sheet imports `recordCalendar.css`.
import { $, Dates, html, listIn, type ServerRecord, Vek } from 'core';
import { createMonth, dayOf, failureBlock, latest, onDoubt, recordOf, request, today } from 'kit';

interface RecordCalendarOptions {
  /**
   * The request for the days of a month that have records. The answer is a list of days, or a record that has the list as
   * `dateList`.
   */
  ask: (month: Dates.DayRange, date: Date) => { service: Parameters<typeof request>[0]; params: ServerRecord };
  /** Chooses the date that was asked for, and not the month's latest day with records. */
  keepsDate?: boolean;
  /** The marks of a new reply take the place of the former ones. Otherwise they are added to them. */
  replaces?: boolean;
  /** A month that the user picks by its name opens on its first day. Otherwise the day keeps its number, as with the arrows. */
  picksFirstDay?: boolean;
  /** Lists the records of a day. */
  showDay: (day: string) => unknown;
  /** Called when the month's reply has come, or without `data` when that failed. */
  loaded?: (data: unknown) => unknown;
}

export interface RecordCalendar {
  /** Shows the month of a date, or the last month again, and chooses its latest day with records. */
  show(date?: Date): Promise<void>;
}

export function createRecordCalendar(options: RecordCalendarOptions): RecordCalendar {
  const { ask, keepsDate, replaces, picksFirstDay, showDay, loaded } = options;
  /** The marked days, for each service. */
  const marked = new Map<unknown, Set<string>>();
  const grid = $('.calendar');
  const notice = $('<div>').insertAfter(grid);
  let shown = new Date();
  let days = new Set<string>();
  /** The day that the user has tapped since the month was shown. */
  let tapped = '';
  const requestLatest = latest(request);

  const month = createMonth(grid, {
    endsToday: true,
    keepsDate: true,
    note: (day) => (days.has(day) ? html`<span class="day-note record-dot"></span>` : ''),
    onMove: (date, isPicked) => void show(isPicked && picksFirstDay ? new Date(date.getFullYear(), date.getMonth()) : date),
    onDay(day) {
      tapped = day;
      $('.day-name').text(Dates.format(Dates.getDate(day)!, 'yyyy-MM-dd EEE'));
      void showDay(day);
    },
  });

  function chooseDay(): void {
    const inMonth = [...days].filter((day) => day.slice(0, 7) === dayOf(shown).slice(0, 7) && day <= today());
    const latestDay = keepsDate ? undefined : inMonth.sort().at(-1);
    // An arrow may lead from the end of a month to a day that hasn't come yet. Then today is chosen.
    month.choose(tapped || latestDay || [dayOf(shown), today()].sort()[0]!);
  }

  async function show(date = shown): Promise<void> {
    const { service, params } = ask(Dates.getCurMonthRange(date), date);
    days = marked.get(service) ?? new Set();
    marked.set(service, days);
    [shown, tapped] = [date, ''];
    notice.empty();
    await month.show(date);
    const result = await requestLatest(service, params);
    if (!result) return;
    if (!result.success) notice.append(failureBlock('load-more', result, show));
    const dates = result.success && (listIn(result.data) ?? listIn(Vek.getVal(recordOf(result.data), 'dateList', '1')));
    if (dates && replaces) days.clear();
    for (const one of dates || []) if (dayOf(one)) days.add(dayOf(one));
    loaded?.(result.success ? result.data : undefined);
    month.draw();
    chooseDay();
  }

  onDoubt(show);
  return { show };
}
