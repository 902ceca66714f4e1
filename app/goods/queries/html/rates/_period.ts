// The period of a page of sell-through, which it takes from its opener and shows in the header.
import { Dates, datesOf, getParameter, VekApiUI } from 'core';
import { setHeadRightText } from '../../_header';

const presets: Record<string, string> = { 1: '今日', 2: '本周', 3: '本月' };
/** From a day that the person picks up to today. The menu knows that item by another code than the server does. */
const [sinceDay, sinceDayItem] = ['4', '7'];

let period = { type: '1', start: '', end: '' };
let lastPicked: string | undefined;

function keep(type: string, { start = '', end = '' }: { start?: string; end?: string } = datesOf(type, true)): void {
  period = { type, start, end };
  setHeadRightText(presets[type] ?? [start, end].map((day) => Dates.format(Dates.getDate(day)!, 'MM/dd')).join(' - '));
}

export function startPeriod(): void {
  const [type, start, end] = ['date_type', 'beg_date', 'end_date'].map(getParameter);
  if (type === sinceDay && Dates.getDate(start) && Dates.getDate(end)) keep(type, { start, end });
  else keep(Object.hasOwn(presets, type) ? type : '1');
}

/** False when the person chose none. */
export async function choosePeriod(): Promise<boolean> {
  const today = datesOf('1', false).date;
  const chosen = await VekApiUI.chooseDateType({
    items: Object.entries({ ...presets, [sinceDayItem]: '开始时间' }).map(([type, name]) => ({ type, value: type, name })),
    value: period.type === sinceDay ? sinceDayItem : period.type,
    position: 'topRight',
    range: '1',
    date: lastPicked ?? period.start,
    enddate: today,
  });
  if (!chosen) return false;
  if (chosen.type !== sinceDayItem) keep(chosen.type);
  else keep(sinceDay, { start: (lastPicked = chosen.date), end: today });
  return true;
}

/** What a request says of it, with its kind under this name. The server knows the days of a preset. */
export const periodKeys = (name: 'date_type' | 'type') => ({
  [name]: period.type,
  ...(period.type === sinceDay && { beg_date: period.start, end_date: period.end }),
});

/** What the next page is told of it. */
export const periodParams = () => ({ date_type: period.type, beg_date: period.start, end_date: period.end });
