// The period of a page of sell-through, which it takes from its opener and shows in the header.
import { datesOf, getParameter, VekApiUI } from 'core';
import { Header } from 'kit';

/** From a day that the person picks up to today. The menu knows that item by another code than the server does. */
const [sinceDay, sinceDayItem] = ['4', '7'];

let lastPicked: string | undefined;

export const startPeriod = () => Header.setPeriod(getParameter('date_type'), getParameter('beg_date'), getParameter('end_date'));

/** False when the person chose none. */
export async function choosePeriod(): Promise<boolean> {
  const { date_type, beg_date } = periodParams();
  const today = datesOf('1', false).date;
  const chosen = await Header.choosePeriod({
    names: [...Object.entries(Header.presets), [sinceDayItem, '开始时间']],
    value: date_type === sinceDay ? sinceDayItem : date_type,
    date: lastPicked ?? beg_date,
    enddate: today,
  });
  if (chosen?.type === sinceDayItem) {
    lastPicked = chosen.date;
    Header.setPeriod(sinceDay, lastPicked, today);
  }
  return Boolean(chosen);
}

/** What the next page is told of it. */
export const periodParams = () => ({
  date_type: VekApiUI._d_chooseDateType,
  beg_date: VekApiUI._d_begdate,
  end_date: VekApiUI._d_enddate,
});

/** What a request says of it, with its kind under this name. The server knows the days of a preset. */
export function periodKeys(name: 'date_type' | 'type') {
  const { date_type, ...days } = periodParams();
  return { [name]: date_type, ...(date_type === sinceDay && days) };
}
