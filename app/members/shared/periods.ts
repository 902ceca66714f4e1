import { Dates, VekApiUI } from 'core';
import { onNewDay } from 'kit';

type Range = Partial<Dates.DayRange>;

const dayText = (date: Date) => Dates.format(date, 'yyyy-MM-dd');

/** From the same day `count` months ago until today. */
export const lastMonths = (count: number): Range => ({
  start: dayText(Dates.addMonths(new Date(), -count)),
  end: dayText(new Date()),
});
export const yearBack = (count: number): Range => Dates.getCurYearRange(Dates.addYears(new Date(), -count));

const ranges: Record<string, () => Range> = {
  全部: () => ({}),
  近一年: () => lastMonths(12),
  今年: () => yearBack(0),
  去年: () => yearBack(1),
  前年: () => yearBack(2),
};
const ownDays = '自定义';

/** Sets the dates that the page's lists read: those of the period `name`, or the given ones. */
function take(name: string, { start = '', end = '' } = ranges[name]!()): void {
  taken = name;
  Object.assign(VekApiUI, { _d_begdate: start, _d_enddate: end });
}

let taken = ownDays;
onNewDay(() => taken !== ownDays && take(taken));

/** Sets the last year as the first period, and answers its name. */
export function startPeriod(): string {
  take('近一年');
  return '近一年';
}

function nameOf({ start, end }: Dates.DayRange): string {
  const thisYear = String(new Date().getFullYear());
  const isOther = [start, end].some((day) => !day.startsWith(thisYear));
  return [start, end].map((day) => (isOther ? day : day.slice(5))).join('~');
}

/**
 * Lets the clerk choose the period for which care records are listed. The menu opens `marginTop` below the window's upper edge.
 * Answers the text for the button; undefined when nothing was chosen.
 */
export async function choosePeriod(chosen: string, marginTop: number, first = VekApiUI._d_begdate, last = VekApiUI._d_enddate) {
  const items = [...Object.keys(ranges), ownDays].map((name) => ({ name, value: name }));
  const value = chosen in ranges ? chosen : ownDays;
  const menu = { items, textValue: 'value', value, position: 'topRight', marginTop, marginRight: 10 };
  const name: string | undefined = (await VekApiUI.showChooseMenuPop<any>(menu, undefined, 0))?.value.name;
  if (name !== ownDays) {
    if (name) take(name);
    return name;
  }
  const own = await VekApiUI.showDateChoose({ range: '1', must: '1', range_start: first, range_end: last });
  if (!own?.start || !own.end) return undefined;
  take(ownDays, own);
  return nameOf(own as Dates.DayRange);
}
