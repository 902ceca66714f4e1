import $ from 'jquery';
import type { JsonRecord } from '../../../../device/contract';
import { format, getDate } from '../../runtime/dates';
import { Vek } from '../../runtime/Vek';
import { ask, tell } from '../ask';

interface DateOptions extends JsonRecord {
  /** The parts of the date that the user can choose: "date", "year_mon", "year", "date_day" or "datetime". */
  type?: string;
  /** The pattern for the chosen date, as "yyyy年MM月dd日". */
  format?: string;
  /** Whether the user chooses a start and an end. */
  range?: boolean | number | string;
  /** The date that shows at first, or both ends of the range. */
  date?: string;
  range_start?: string;
  range_end?: string;
  /** The first and the last date that the user can choose. */
  begdate?: string;
  enddate?: string;
  title?: string;
}

interface DateChoice {
  /** The chosen date as a text; empty for a range. */
  date: string;
  year?: string;
  month?: string;
  day?: string;
  hour?: string;
  minute?: string;
  start?: string;
  end?: string;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Lets the user choose a date, beginning with the element's own. The choice is written to the element: to its
     * attribute `val` and to an input's text, or for a range to `beg_date` and `end_date`.
     */
    showDateChoose(options?: DateOptions, callback?: (this: JQuery, choice: DateChoice) => void): Promise<DateChoice | undefined>;
  }
}

/** The year for a birthday without one. In a leap year 29 February is valid too. */
const leapYear = 2000;

const isRange = ({ range }: DateOptions): boolean => String(Number(range)) === '1';

const patterns: Record<string, string> = { datetime: 'yyyy-MM-dd HH:mm', date_day: 'MM-dd' };

/** Writes the chosen date. Parts that the user couldn't choose keep their former value, or a default. */
function write({ year, month, day, hour, minute }: DateChoice, { type = '', format: pattern }: DateOptions): string {
  const [y, m] = [Number(year || leapYear), Number(month || 1)];
  const lastDay = new Date(y, m, 0).getDate();
  const date = new Date(y, m - 1, Math.min(Number(day || 1), lastDay), Number(hour || 0), Number(minute || 0));
  return format(date, pattern || (patterns[type] ?? 'yyyy-MM-dd'));
}

async function choose(options: DateOptions): Promise<DateChoice | undefined> {
  const whole = getDate(options.date);
  const date = whole ?? getDate(`${leapYear}-${options.date}`);
  const parts = { ...(whole && { year: 'yyyy' }), month: 'MM', day: 'dd', hour: 'HH', minute: 'mm' };
  const shown = date ? Object.entries(parts).map(([part, pattern]) => [part, format(date, pattern)]) : [];
  const params = { ...options, ...Object.fromEntries(shown) };
  const answer = await ask({ url: 'html/UI/datechoose_pop', eventName: 'choose_date', params });
  if (answer === undefined) return undefined;
  const choice: DateChoice = Vek.getJson(answer);
  return { ...choice, date: isRange(options) || 'val' in choice ? '' : write(choice, options) };
}

/** Lets the user choose a date or a range. */
export const showDateChoose = (
  options: DateOptions = {},
  callback?: (choice: DateChoice) => void,
): Promise<DateChoice | undefined> => tell(choose(options), callback);

$.fn.showDateChoose = async function (this: JQuery, options: DateOptions = {}, callback) {
  const choice = await choose({
    ...options,
    date: options.date ?? this.attr('val'),
    range_start: this.attr('beg_date') || options.range_start,
    range_end: this.attr('end_date') || options.range_end,
  });
  if (!choice) return undefined;
  if (isRange(options)) this.attr({ beg_date: choice.start ?? '', end_date: choice.end ?? '' });
  else this.attr('val', choice.date).filter('input').val(choice.date);
  callback?.call(this, choice);
  return choice;
};
