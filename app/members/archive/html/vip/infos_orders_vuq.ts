/*
 * Replaces the plain purchase list with one limited to a period. The period is held as a function
 * in a module variable: the start picks it from the page parameters, the menu swaps it, and the
 * query calls it for its dates. The store's range of years is fetched with the first request and
 * then shared by later requests and the menu, which stays shut until that range is known.
 */
import { $, changePage, Dates, getYearsRange, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, Header, list, money, number, request, rowsOf, text, today } from 'kit';
import { describePurchase } from '../../../shared/purchases';
import type { page } from './infos_orders';

const { vip_id, year = '', title } = device.page.params;

/**
 * Gives a function and not a range, so the dates are worked out when a query needs them. With 1, a
 * query made in 2024 covers the year 2023.
 */
const yearBack = (back: number) => (): Partial<Dates.DayRange> => Dates.getCurYearRange(Dates.addYears(new Date(), -back));
const ownDays = '4';

/** In the order of the menu. `back` says how many years ago a period was; the menu ends with the earliest year of the store. */
const periods: { value: string; name: string; days: () => Partial<Dates.DayRange>; back?: number }[] = [
  { value: '0', name: '全部', days: () => ({}) },
  { value: '1', name: '近一年', days: () => ({ start: dayOf(Dates.addDays(new Date(), -365)), end: today() }) },
  { value: '2', name: '今年', days: yearBack(0), back: 0 },
  { value: '3', name: '去年', days: yearBack(1), back: 1 },
  { value: '5', name: '前年', days: yearBack(2), back: 2 },
  { value: ownDays, name: '自定义', days: () => ({ start: VekApiUI._d_begdate, end: VekApiUI._d_enddate }) },
];

/**
 * An empty field stays empty instead of turning into an amount of zero.
 */
const whole = (record: ServerRecord, field: string) => text(record, field) && money(number(record, field, 0));

/**
 * Being a function, it reads the clerk's own dates at the moment of the query, after the picker
 * has set them.
 */
let days: () => Partial<Dates.DayRange>;
/**
 * Stays undefined until the first successful answer.
 */
let years: [first: number, last: number] | undefined;
let purchases: ReturnType<typeof list>;

async function askPurchases(query: ServerRecord): Promise<RequestResult> {
  // Asks only while the range is unknown, so a failed attempt is repeated with the next request
  // and a successful one is kept.
  years ??= await getYearsRange();
  if (!years) return { success: false, msg: '', data: '' };
  return request('mira-service-mobile/api/mobile/vip/sub/purchase', { ...query, date: years.join() });
}

/** This edition shows one period at a time, with a heading for each year. */
changePage<typeof page & { showMore(bill: ServerRecord, sign: HTMLElement): void; onRightBtnClick(): Promise<void> }>({
  drawPurchases() {
    const type = String(year || '0');
    // The custom period can't be preset by the parameters: it is skipped here, and like an unknown
    // type it falls back to no date limits.
    const period = periods.find(({ value }) => value === type && value !== ownDays);
    VekApiUI._d_chooseDateType = type;
    days = period?.days ?? (() => ({}));
    // In the archive all tabs share the header, so it can't show this tab's period.
    if (title !== '会员专属档案') Header.showChoice(period?.name ?? '');
    purchases = list({
      service: askPurchases,
      pageSize: 10,
      // Runs for each request, so a changed period takes effect with the next reload without
      // building a new list.
      query: ({ page: pageIndex, size: pageSize }) => ({
        pageIndex,
        pageSize,
        vipId: vip_id,
        depotId: VekApi.getLoginUser().DEPARTID,
        begDate: days().start ?? '',
        endDate: days().end ?? '',
      }),
      fields: (bill) => ({
        ...describePurchase(bill, (line) => ({
          billsub_sprice: whole(line, 'billsub_sprice'),
          facts: `折扣 ${text(line, 'billsub_rate') && number(line, 'billsub_rate')}，小计 ${whole(line, 'billsub_fsums')}`,
        })),
        year: text(bill, 'bill_year'),
        day: dayOf(text(bill, 'bill_create_date')),
        bill_fsums: whole(bill, 'bill_fsums'),
        bill_ssum: whole(bill, 'bill_ssum'),
        hasMore: rowsOf(VekApi.getVal(bill, 'chlist', '1')).length > 2,
      }),
      // Of the purchases of one year only the first has a heading.
      loaded({ list: place }) {
        const heads = $(place).children('.year');
        // Compares each heading with the one before it in the whole list, so a year that runs on
        // over a page boundary isn't repeated. Headings 2024, 2024, 2023 hide the second; the
        // first has no predecessor and stays.
        heads.each((at, head) => void head.classList.toggle('dn', head.textContent === heads[at - 1]?.textContent));
      },
    });
  },

  showMore(_, sign) {
    sign.classList.toggle('dw');
    sign.previousElementSibling!.classList.toggle('all');
  },

  async onRightBtnClick() {
    if (!years) return;
    const reach = years[1] - years[0];
    // Periods without a back value count as 0 and stay. A store with the years 2023 to 2024 has a
    // reach of 1, so 去年 is offered and 前年, with 2, is not.
    const items = periods.filter(({ back = 0 }) => back <= reach).map(({ value, name }) => ({ value, name, type: value }));
    const chosen = await VekApiUI.chooseDateType({ items, range: '1', position: 'topRight', marginRight: 10 });
    // A cancelled choice becomes the text 'undefined', which matches no period, and the method
    // ends below.
    const period = periods.find(({ value }) => value === String(chosen?.value));
    if (!period) return;
    // Must be set before the heading and the reload, which both depend on it.
    days = period.days;
    Header.showChoice(period.value === ownDays ? `${days().start}~${days().end}` : period.name);
    purchases.reload();
  },
});
