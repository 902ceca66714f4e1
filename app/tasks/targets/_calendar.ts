import { $, Brel, Dates, html, type RequestResult, Vek } from 'core';
import { createMonth, dayOf, failureBlock, number, onPull, rowsOf, text } from 'kit';

interface TargetMonthOptions {
  /**
   * Sends all requests for a month. The first answer has the month's days. It may also have other rows, such as a total, which
   * are passed over.
   */
  ask(days: Dates.DayRange): Promise<RequestResult>[];
  /** Called when all of these answers have come, if their month is still shown. All but the first may be failures. */
  onLoaded(answers: RequestResult[]): void;
  /** Called when a day was tapped. `target` is in yuan. */
  onDay?(day: string, target: number): void;
  /** One day is always chosen: after each load the day that was chosen before, or the first one. */
  chooses?: boolean;
}

interface TargetMonth {
  show(date: Date): Promise<void>;
  reload(): Promise<void>;
  /** Takes away the targets, as before those of another clerk load. */
  clear(): void;
  /** A date of the shown month. */
  date(): Date;
  /** The first and the last day of the shown month; undefined until it has loaded. */
  days(): Dates.DayRange | undefined;
}

/** The months of the page's `<div class="calendar">`, each day with its target. The months are those of the brand's books. */
export function createTargetMonth(options: TargetMonthOptions): TargetMonth {
  const notice = $('<div class="month-notice">').insertAfter('.calendar');
  const targets = new Map<string, number>();
  let shown = new Date();
  let loaded: Dates.DayRange | undefined;
  let chosen = '';
  let lastLoad = 0;

  async function rangeOf(date: Date): Promise<Dates.DayRange | undefined> {
    const days = await Brel.date.getMonthRange(date);
    if (!days) notice.empty().append(failureBlock('load-more', { msg: '' }, () => month.show(date)));
    return days;
  }

  const month = createMonth($('.calendar'), {
    mondayFirst: true,
    keepsDate: true,
    range: rangeOf,
    note: (day) => html`<span class="day-note">${Vek.getFloatValue(targets.get(day), 0) || ''}</span>`,
    mark: (cell) => cell.removeClass(options.chooses ? 'current' : 'current active'),
    onMonth: (date) => void load(date),
    onDay(day) {
      if (!options.chooses) $('.day.active').removeClass('active');
      chosen = day;
      options.onDay?.(day, targets.get(day) ?? 0);
    },
  });

  async function load(date: Date): Promise<void> {
    const own = ++lastLoad;
    if (!Dates.isCurMonth(date, shown)) {
      targets.clear();
      loaded = undefined;
    }
    shown = date;
    notice.html('<div class="load-more loading">正在加载</div>');
    const days = (await rangeOf(date))!;
    if (own !== lastLoad) return;
    const answers = await Promise.all(options.ask(days));
    if (own !== lastLoad) return;
    notice.empty();
    const failure = answers.find(({ success }) => !success);
    if (failure) notice.append(failureBlock('load-more', failure, () => load(date)));
    if (!answers[0]!.success) return;
    targets.clear();
    for (const row of rowsOf(answers[0]!.data)) {
      const day = dayOf(text(row, 'DAY'));
      if (day) targets.set(day, number(row, 'PLAN_SUMS'));
    }
    loaded = days;
    month.draw();
    options.onLoaded(answers);
    if (options.chooses) month.choose(chosen >= days.start && chosen <= days.end ? chosen : days.start);
  }

  /** The month counts as shown at once, because the page may ask for a reload before its days are known. */
  function show(date: Date): Promise<void> {
    shown = date;
    return month.show(date);
  }

  const reload = () => month.show(shown);
  onPull(reload);
  return { show, reload, clear: () => targets.clear(), date: () => shown, days: () => loaded };
}
