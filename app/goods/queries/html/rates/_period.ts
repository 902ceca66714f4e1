// The period of a page of sell-through, which it takes from its opener and shows in the header.
import { datesOf, getParameter, VekApiUI } from 'core';
import { Header } from 'kit';

/** The period from a chosen day up to today. The menu has another code for it than the server. */
const [sinceDay, sinceDayItem] = ['4', '7'];

let lastPicked: string | undefined;

export const startPeriod = () => Header.setPeriod(getParameter('date_type'), getParameter('beg_date'), getParameter('end_date'));

/** Lets the user choose a period. False when he chose none. */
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

/** The period as the next page gets it. */
export const periodParams = () => ({
  date_type: VekApiUI._d_chooseDateType,
  beg_date: VekApiUI._d_begdate,
  end_date: VekApiUI._d_enddate,
});

/** The period as a request sends it, with its kind under this name. The server knows the days of all but the chosen ones. */
export function periodKeys(name: 'date_type' | 'type') {
  const { date_type, ...days } = periodParams();
  return { [name]: date_type, ...(date_type === sinceDay && days) };
}
