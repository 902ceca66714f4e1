import { $, Dates, html, type Markup, VekApiUI } from 'core';
import { nextYear } from '../days';
import { onNewDay } from '../list/newDay';

export interface MonthOptions {
  /** Weeks begin on Sunday unless told otherwise. */
  mondayFirst?: boolean;
  /** The user can choose no day after today, and go to no later month. */
  endsToday?: boolean;
  /** Only the picker behind the month's name ends today, while the arrows go on. */
  pickerEndsToday?: boolean;
  /** Shows only the month's name between its arrows, as above a list. */
  headOnly?: boolean;
  /** Arrows and picker count from the date that was last shown, not from the day that was tapped since. */
  keepsDate?: boolean;
  /** The first and last day of a month, where it isn't the calendar's month. */
  range?: (date: Date) => Dates.DayRange | undefined | Promise<Dates.DayRange | undefined>;
  /** The markup below a day's number. `day` is "yyyy-MM-dd". */
  note?: (day: string) => Markup | string;
  /** Adds to a day's cell what a note can't express. Also called for days that can't be chosen. */
  mark?: (cell: JQuery, day: string) => void;
  /**
   * Called when the user has gone to another month, by an arrow or by the picker. Unlike `onMonth`, not called after
   * the page's own `show`.
   */
  onMove?: (date: Date, isPicked: boolean) => void;
  /** Called when another month shows. Here a page loads the data for its days, and then calls `draw`. */
  onMonth?: (date: Date) => void;
  onDay?: (day: string) => void;
}

export interface Month {
  /** Shows the month of a date, with that day chosen. */
  show(date: Date): Promise<void>;
  /** Draws the days again, with new notes. */
  draw(): void;
  /** Chooses a day as a tap does. */
  choose(day: string): void;
}

const markup = `
  <div class="calendar-head">
    <i class="icon-back" tap aria-label="上个月"></i><b tap></b><i class="icon-right" tap aria-label="下个月"></i>
  </div>
  <div class="calendar-week"></div>
  <div class="calendar-days"></div>`;

const text = (date: Date) => Dates.format(date, 'yyyy-MM-dd');
const nameOf = (date: Date) => Dates.format(date, 'yyyy年M月');

/** All dates of the weeks that contain these days. */
export function datesOfWeeks(days: Dates.DayRange, mondayFirst?: boolean): Date[] {
  const { start } = Dates.getCurWeekRange(Dates.getDate(days.start)!, mondayFirst);
  const { end } = Dates.getCurWeekRange(Dates.getDate(days.end)!, mondayFirst);
  const dates: Date[] = [];
  for (let date = Dates.getDate(start)!; text(date) <= end; date = Dates.addDays(date, 1)) dates.push(date);
  return dates;
}

/** Turns an element into a calendar of one month, in which the user can turn the months and choose a day. */
export function createMonth(element: JQuery, options: MonthOptions = {}): Month {
  const { mondayFirst, endsToday, pickerEndsToday = endsToday, range = Dates.getCurMonthRange, note } = options;
  let shown = new Date();
  let days: Dates.DayRange = Dates.getCurMonthRange(shown);

  element.addClass('calendar').html(markup);
  const weekdays = mondayFirst ? '一二三四五六日' : '日一二三四五六';
  element.find('.calendar-week').append([...weekdays].map((name) => $('<span>').text(name)));
  const [back, title, next] = element.find('.calendar-head').children().toArray();
  const grid = element.find('.calendar-days');
  if (options.headOnly) element.addClass('head-only').children().slice(1).remove();
  const isLast = () => !!endsToday && Dates.isCurMonth(shown, new Date());

  const month: Month = {
    async show(date) {
      const found = await range(date);
      if (!found) {
        // The days of the month are unknown, but its name must show, so that the user sees where the arrows lead from.
        if (!title!.textContent) [shown, title!.textContent] = [date, nameOf(date)];
        return;
      }
      days = found;
      shown = date;
      $(title).text(nameOf(date));
      $(next).toggleClass('disabled', isLast());
      month.draw();
      options.onMonth?.(date);
    },

    draw() {
      const cells: JQuery[] = [];
      for (const date of datesOfWeeks(days, mondayFirst)) {
        const day = text(date);
        const isOff = day < days.start || day > days.end || (!!endsToday && day > text(new Date()));
        const cell = $('<div class="day">')
          .attr('val', day)
          .text(date.getDate())
          .toggleClass('current', Dates.isCurDay(date, new Date()));
        if (isOff) cell.addClass('disabled');
        else
          cell
            .attr('tap', '')
            .toggleClass('active', Dates.isCurDay(date, shown))
            .append(html`${note?.(day)}`);
        options.mark?.(cell, day);
        cells.push(cell);
      }
      grid.empty().append(cells);
    },

    choose(day) {
      if (!options.keepsDate) shown = Dates.getDate(day) ?? shown;
      grid.children().removeClass('active').filter(`[val="${day}"]`).addClass('active');
      options.onDay?.(day);
    },
  };

  async function move(date: Date, isPicked = false): Promise<void> {
    await month.show(date);
    if (shown === date) options.onMove?.(date, isPicked);
  }

  const preMonth = () => void move(Dates.addMonths(shown, -1));
  const nexMonth = () => void (isLast() || move(Dates.addMonths(shown, 1)));
  $(back).on('click', preMonth);
  $(next).on('click', nexMonth);
  $(title).on('click', async () => {
    const enddate = pickerEndsToday ? text(new Date()) : undefined;
    const choice = await VekApiUI.showDateChoose({ type: 'year_mon', date: text(shown), endyear: nextYear(), enddate });
    const date = Dates.getDate(choice?.date);
    if (date) void move(date, true);
  });
  grid.on('click', '.day:not(.disabled)', (event) => month.choose($(event.currentTarget).attr('val')!));
  // A calendar that showed today moves on to the new day. One that showed another day stays, as the user chose that day
  // on purpose.
  onNewDay((before) => (Dates.isCurDay(shown, before) ? void move(new Date()) : month.draw()));
  return month;
}
