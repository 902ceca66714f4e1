// The month that most pages here have: `<div class="calendar">`, and below it `<div class="day-panel">` for the chosen day.
import { $, Dates, html, VekApiUI } from 'core';
import { createMonth, dayOf, failureBlock, onNewDay, today } from 'kit';
import { dayHeading, monthOf } from './_days';

/** The days of a month by their date, "yyyy-MM-dd". */
export type Days<Day> = Record<string, Day | undefined>;

/** If only a part of the month could be loaded, there are both `days` and a `failure`. */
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
  /** Loads a month, "yyyy-MM". `kept` has what was known of that month before. */
  getSignDatas(month: string, kept: Days<Day>): Promise<LoadedMonth<Day>>;
  /** Whether a month that was loaded before is shown again without asking the server. */
  keeps?(days: Days<Day>, isPicked: boolean): boolean;
  /** The marks of a day. Only called for months that have loaded, because a failure must not look like an absence. */
  marksOf(record: Day | undefined, day: string): Marks;
  /** What the dots mean on this page. */
  legend: Partial<Record<Dot, string>>;
  /** Called when a day was chosen, to fill the day's panel. */
  onDayItemClick(record: Day | undefined, day: string): void;
  /** The user can't go to days and months in the future. Without this, only the picker ends today. */
  endsToday?: boolean;
  keepsDate?: boolean;
  /** Called when the user has gone to another month. */
  onMove?(month: string): void;
  /** Called each time after `setDays` has drawn a month. */
  onDrawn?(month: string): void;
}

export interface Calendar {
  /** Shows the month of a date and chooses that day. The month is loaded unless it is kept. */
  setDays(date: Date, reload?: boolean): Promise<void>;
  /** Shows the same month again. It is loaded anew unless `reload` is false. */
  refresh(reload?: boolean): Promise<void>;
  /** Called after a clock: forgets what was known of this month, and loads it anew for the next drawing. */
  renewThisMonth(): void;
  /** Draws the days and the panel again, without asking the server. */
  doSetDay(): void;
  /** The chosen day, "yyyy-MM-dd". */
  chosenDay(): string;
}

/** Marks only what somebody should look into. The day's panel tells the rest. */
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
  /** The latest load of each month. The answer to an earlier load comes too late and is ignored. */
  const loads = new Map<string, Promise<LoadedMonth<Day>>>();
  const getMonthData = (day: string) => months.get(day.slice(0, 7));
  const getDateData = (day: string) => getMonthData(day)?.[day];
  const [grid, panel] = [$('.calendar'), $('.day-panel')];
  const notice = $('<div class="month-notice">').insertBefore(panel.addClass('dn'));
  let chosen = today();
  /** The date from which the arrows go on. */
  let shown: Date | undefined;
  let lastLoad = 0;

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
  // A clock that was still due may be missed by now. If the calendar showed today, it moves on and loads by itself.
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

  /** Loads a month. If that fails, the answer is the reason. */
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
    const turn = ++lastLoad;
    const kept = months.get(monthOf(date));
    shown = date;
    notice.empty();
    await month.show(date);
    month.choose(dayOf(date));
    if (!kept) notice.html('<div class="load-more loading">正在加载</div>');
    const isEnough = kept && !reload && options.keeps?.(kept, isPicked);
    const failure = isEnough ? undefined : await loadMonth(date);
    if (turn !== lastLoad) return;
    notice.empty();
    if (failure) {
      void VekApiUI.showToast(failure);
      notice.append(failureBlock(months.has(monthOf(date)) ? 'load-more' : 'nodata failed', { msg: failure }, refresh));
    }
    // A kept month has already been drawn, and its day's panel may have asked the server.
    if (!isEnough) doSetDay();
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
