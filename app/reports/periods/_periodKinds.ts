// The kinds of periods that a page can be about: how each is read, chosen, written and sent.
import { Dates, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, request, today } from 'kit';

/**
 * `value` is compared to tell whether a page shows the current period, so equal periods must be
 * written alike.
 */
export interface Period {
  value: string;
  /** The text in the bar. */
  text: string;
  /** The year to which a week belongs. */
  year?: string;
}

/**
 * `read` falls back to the current period when it can't use what it was given. `choose` gives
 * undefined when nothing was chosen, and the page then keeps its period.
 */
export interface PeriodKind {
  /** The period that the page was opened with, or the current one. */
  read(given: unknown): Period;
  /** Lets the user choose another period. */
  choose(shown: Period): Promise<Period | undefined>;
  /** The parameters with which services get the period. */
  keys(shown: Period): ServerRecord;
}

const plain = (value: string): Period => ({ value, text: value });
const written = (pattern: string, date = new Date()) => Dates.format(date, pattern);

export const day: PeriodKind = {
  read: (given) => plain(dayOf(given) || today()),
  async choose({ value }) {
    const date = dayOf((await VekApiUI.showDateChoose({ type: 'date', date: value }))?.date);
    // `dayOf` has accepted the date by now, so it can be parsed.
    return date ? { value: date, text: written('yyyy年MM月dd日', Dates.getDate(date)!) } : undefined;
  },
  keys: ({ value }) => ({ date: value }),
};

/** Reads a week such as "5(01-29~02-04)", with dashes or points. */
function readWeek(given: unknown, year: string): Period | undefined {
  // "5(01-29~02-04)" becomes the value "05(01.29~02.04)" and the text "第05周(01.29~02.04)". Points
  // are accepted too, so a value made here can be read again.
  const parts = /^(\d+)\((\d+)[-.](\d+)~(\d+)[-.](\d+)\)$/.exec(typeof given === 'string' ? given : '');
  if (!parts) return undefined;
  const [, number, ...ends] = parts;
  const week = number!.padStart(2, '0');
  const days = `(${ends[0]}.${ends[1]}~${ends[2]}.${ends[3]})`;
  return { value: week + days, text: `第${week}周${days}`, year };
}

function thisWeek(): Period {
  const { start, end, weekNum } = Dates.getCurWeekRange(new Date(), true);
  // `slice(5)` takes the year off, so "2024-01-29" becomes "01-29", the form that `readWeek`
  // expects.
  return readWeek(`${weekNum}(${start.slice(5)}~${end.slice(5)})`, written('yyyy'))!;
}

/**
 * Turns a week back into the dashed form, for the service and for the preselected entry of the
 * menu.
 */
const withDashes = (week: string) => week.replaceAll('.', '-');

async function showSelect(textTitle: string, textData: unknown, textDefault?: string): Promise<string | undefined> {
  return (await VekApiUI.showMiddleMenu<string>({ textTitle, textData, textDefault }))?.value;
}

export const week: PeriodKind = {
  read: (given) => readWeek(given, written('yyyy')) ?? thisWeek(),
  async choose(shown) {
    const newest = new Date().getFullYear();
    // Runs from this year down to 1970: in 2024 these are 2024 - 1969 = 55 entries.
    const years = Array.from({ length: newest - 1969 }, (_, ago) => String(newest - ago));
    const year = await showSelect('请选择年', years, shown.year);
    if (!year) return undefined;
    VekApiUI.loader.show();
    const { success, msg, data } = await request('com.kelo.app.service.week.GetWeekService', { year });
    // A failed request shows a toast and ends like a cancelled choice.
    if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
    // If the menu is closed without a choice, `readWeek` gets undefined and returns undefined.
    return readWeek(await showSelect('请选择周数', Vek.getJson(data), withDashes(shown.value)), year);
  },
  keys: ({ value, year }) => ({ week: withDashes(value), year }),
};

export const month: PeriodKind = {
  // Only the start is checked, so "2024-03" and "2024-03-15" both pass and stay as given.
  read: (given) => plain(/^\d{4}-(0[1-9]|1[0-2])/.test(String(given)) ? String(given) : written('yyyy-MM')),
  async choose({ value }) {
    const date = Dates.getDate((await VekApiUI.showDateChoose({ type: 'year_mon', date: `${value.slice(0, 7)}-01` }))?.date);
    return date ? { value: written('yyyy-MM-01', date), text: written('yyyy年MM月', date) } : undefined;
  },
  // Cut by position, so a value with or without a day gives the same keys: "2024" and "03".
  keys: ({ value }) => ({ year: value.slice(0, 4), month: value.slice(5, 7) }),
};

const wholeYear = (value: string): Period => ({ value, text: `${value}年` });

export const year: PeriodKind = {
  // `String` lets a year given as a number pass as well.
  read: (given) => wholeYear(/^\d{4}$/.test(String(given)) ? String(given) : written('yyyy')),
  async choose({ value }) {
    const date = Dates.getDate((await VekApiUI.showDateChoose({ type: 'year', date: `${value}-01-01` }))?.date);
    return date ? wholeYear(written('yyyy', date)) : undefined;
  },
  keys: ({ value }) => ({ year: value }),
};
