// The month that most pages here have: `<div class="calendar">`, and below it `<div class="day-panel">` for the chosen day.
import { $, Dates, html, VekApiUI } from 'core';
import { createMonth, dayOf, failureBlock, onNewDay, today } from 'kit';
import { dayHeading, monthOf } from './_days';

/** By "yyyy-MM-dd". */
export type Days<Day> = Record<string, Day | undefined>;

/** Both, where a part of a month has come. */
export interface LoadedMonth<Day> {
  days?: Days<Day>;
  failure?: string;
}

export type Dot = 'done' | 'missing' | 'pending';

export interface Marks {
  dot?: Dot;
  note?: string;
  isAbnormal?: boolean;
  isMadeUp?: boolean;
  /** Stands in the place of the day's number. */
  badge?: string;
}

interface CalendarOptions<Day> {
  /** Loads a month, "yyyy-MM". `kept` is what was known of it before. */
  getSignDatas(month: string, kept: Days<Day>): Promise<LoadedMonth<Day>>;
  /** Whether a month that was loaded is shown again as it is. Otherwise every visit asks anew. */
  keeps?(days: Days<Day>, isPicked: boolean): boolean;
  /** Only asked for the days of months that have loaded: a failure must not look like absence. */
  marksOf(record: Day | undefined, day: string): Marks;
  /** What the dots mean on this page. */
  legend: Partial<Record<Dot, string>>;
  /** Fills the day's panel. */
  onDayItemClick(record: Day | undefined, day: string): void;
  /** Days and months to come can't be reached. Otherwise only the picker ends today. */
  endsToday?: boolean;
  keepsDate?: boolean;
  /** The person has gone to another month. */
  onMove?(month: string): void;
  /** After each drawing by `setDays`. */
  onDrawn?(month: string): void;
}

export interface Calendar {
  /** Shows a date's month with that day chosen, and loads it unless it is kept. */
  setDays(date: Date, reload?: boolean): Promise<void>;
  /** The month that shows, once more: anew unless `reload` is false. */
  refresh(reload?: boolean): Promise<void>;
  /** After a clock: what was known of this month is dropped, and loaded anew for its next drawing. */
  renewThisMonth(): void;
  /** Draws the days and the panel again from what is known. */
  doSetDay(): void;
  /** "yyyy-MM-dd" */
  chosenDay(): string;
}

/** What there is to look into. The day's panel tells the rest. */
function markOf({ dot, isAbnormal, isMadeUp }: Marks) {
  const shape = dot && html`<i class="day-dot ${dot}"></i>`;
  if (dot === 'missing') return shape;
  if (isAbnormal) return html`${shape}<i class="day-flag abnormal">异</i>`;
  return isMadeUp && dot !== 'pending' ? html`<i class="day-flag made-up">补</i>` : shape;
}

export function markDay(cell: JQuery, marks: Marks): void {
  const [{ note, badge }, mark] = [marks, markOf(marks)];
  if (badge) cell.html(html`<b class="day-badge">${badge}</b>`);
  if (mark || note) cell.append(html`<span class="day-note">${mark}${note}</span>`);
}

export function createCalendar<Day>(options: CalendarOptions<Day>): Calendar {
  const { endsToday, keepsDate } = options;
  const months = new Map<string, Days<Day>>();
  /** The latest load of each month: the answer to an earlier one comes too late. */
  const loads = new Map<string, Promise<LoadedMonth<Day>>>();
  const getMonthData = (day: string) => months.get(day.slice(0, 7));
  const getDateData = (day: string) => getMonthData(day)?.[day];
  const [grid, panel] = [$('.calendar'), $('.day-panel')];
  const notice = $('<div class="month-notice">').insertBefore(panel.addClass('dn'));
  let chosen = today();
  /** Where the arrows go on from. */
  let shown: Date | undefined;
  let latest = 0;

  const month = createMonth(grid, {
    endsToday,
    pickerEndsToday: true,
    keepsDate,
    mark: (cell, day) => getMonthData(day) && markDay(cell, options.marksOf(getDateData(day), day)),
    onMove(date, isPicked) {
      options.onMove?.(monthOf(date));
      void setDays(date, false, isPicked);
    },
    onDay(day) {
      chosen = day;
      if (!keepsDate) shown = new Date(`${day}T00:00`);
      const isKnown = Boolean(getMonthData(day)) && !(endsToday && day > today());
      panel.toggleClass('dn', !isKnown).find('.day-name').text(dayHeading(day));
      if (isKnown) options.onDayItemClick(getDateData(day), day);
    },
  });
  // What was pending may be missed by now. The month that shows today goes on by itself.
  onNewDay((before) => {
    months.clear();
    if (shown && !Dates.isCurDay(shown, before)) void refresh();
  });
  const legend = Object.entries(options.legend).map(([dot, name]) => html`<span><i class="day-dot ${dot}"></i>${name}</span>`);
  grid.append(html`<div class="legend">${legend}</div>`);

  function doSetDay(): void {
    month.draw();
    month.choose(chosen);
  }

  /** Answers why it failed. */
  async function loadMonth(date: Date): Promise<string | undefined> {
    const key = monthOf(date);
    const load = options.getSignDatas(key, months.get(key) ?? {});
    loads.set(key, load);
    const { days, failure } = await load;
    if (loads.get(key) !== load) return (await loads.get(key))?.failure;
    if (days) months.set(key, days);
    return failure;
  }

  async function setDays(date: Date, reload = false, isPicked = false): Promise<void> {
    const turn = ++latest;
    const kept = months.get(monthOf(date));
    shown = date;
    notice.empty();
    await month.show(date);
    month.choose(dayOf(date));
    if (!kept) notice.html('<div class="load-more loading">正在加载</div>');
    const failure = kept && !reload && options.keeps?.(kept, isPicked) ? undefined : await loadMonth(date);
    if (turn !== latest) return;
    notice.empty();
    if (failure) {
      void VekApiUI.showToast(failure);
      notice.append(failureBlock(months.has(monthOf(date)) ? 'load-more' : 'nodata failed', { msg: failure }, refresh));
    }
    doSetDay();
    options.onDrawn?.(monthOf(date));
  }

  async function refresh(reload = true): Promise<void> {
    if (shown) await setDays(shown, reload);
  }

  function renewThisMonth(): void {
    months.delete(monthOf(new Date()));
    void loadMonth(new Date());
  }

  return { setDays, refresh, renewThisMonth, doSetDay, chosenDay: () => chosen };
}
