import { answer } from '../../runtime/callbacks';
import { addDays, diffDate, format, getCurMonthRange, getCurWeekRange, getCurYearRange } from '../../runtime/dates';
import type { ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { rowsOf } from '../../runtime/reading';

interface Span {
  start: string;
  end: string;
  days: number;
}

/** A day, week, month or year of the brand's financial calendar; of the ordinary calendar if the brand has no other. */
export interface FiscalRange extends Omit<Span, 'days'> {
  is_fiscal: '0' | '1';
  days?: number;
  /** The number of the week in the calendar year. */
  weekNum?: number;
  /**
   * Only fiscal ranges have the following fields: the requested date, a row for each day, and the weeks and months in
   * the range.
   */
  date?: string;
  dates?: ServerRecord[];
  weeks?: (Span & { week_num: string })[];
  monthes?: (Span & { month_num: string })[];
}

type OnRange = ((range: FiscalRange) => unknown) | null;
type Day = string | number | Date | null | undefined;

const day = (date: Date) => format(date, 'yyyy-MM-dd');
const read = (row: ServerRecord, field: string): string => VekApi.getVal(row, field, '1') ?? '';

const kinds: Record<string, { queryType: string; pattern: string; natural: (date: Date) => Omit<FiscalRange, 'is_fiscal'> }> = {
  0: { queryType: '2', pattern: 'yyyy-MM-dd', natural: (date) => ({ start: day(date), end: day(date), days: 1 }) },
  1: { queryType: '2', pattern: 'yyyy-MM-dd', natural: (date) => getCurWeekRange(date) },
  2: { queryType: '1', pattern: 'yyyy-MM', natural: getCurMonthRange },
  3: { queryType: '0', pattern: 'yyyy', natural: getCurYearRange },
};

/** The weeks or months that the rows of a range belong to, each once. */
function partsOf(rows: ServerRecord[], part: 'WEEK' | 'MONTH'): (Span & { number: string })[] {
  const firsts = new Map<string, ServerRecord>();
  for (const row of rows) {
    const number = read(row, `${part}_NUM`);
    if (!firsts.has(number)) firsts.set(number, row);
  }
  return [...firsts].map(([number, row]) => {
    const [start, end] = [read(row, `${part}_BEG`), read(row, `${part}_END`)];
    const [first, last] = [VekApi.getDate(start), VekApi.getDate(end)];
    return { start, end, number, days: first && last ? diffDate(last, first)! + 1 : 0 };
  });
}

function fiscal(rows: ServerRecord[], type: string, date: string): FiscalRange {
  const [first, last] = [rows[0]!, rows.at(-1)!];
  return {
    is_fiscal: '1',
    date,
    start: type === '1' ? read(last, 'WEEK_BEG') : read(first, 'YEAR_DATE'),
    end: type === '1' ? read(last, 'WEEK_END') : read(last, 'YEAR_DATE'),
    days: rows.length,
    dates: rows,
    weeks: partsOf(rows, 'WEEK').map(({ number, ...span }) => ({ ...span, week_num: number })),
    monthes: partsOf(rows, 'MONTH').map(({ number, ...span }) => ({ ...span, month_num: number })),
  };
}

async function load(type: string, date: Date): Promise<FiscalRange | undefined> {
  const { queryType, pattern, natural } = kinds[type] ?? kinds[0]!;
  const query_date = format(date, pattern);
  const service = 'MiraBrelService.background.fiscalYear.QueryFiscalYearSettingService';
  const { success, data } = await VekApi.invoke(service, { query_type: queryType, query_date });
  if (!success) {
    void VekApiUI.showToast('获取日期设置信息失败');
    return undefined;
  }
  const rows = rowsOf(data);
  return rows.length ? fiscal(rows, type, query_date) : { ...natural(date), is_fiscal: '0' };
}

/** The ranges that the page has requested, so that each is loaded only once. */
const ranges = new Map<string, Promise<FiscalRange | undefined>>();

const of = (type: string) => (asked?: Day, callback?: OnRange) => date.getInfos({ date: asked, type }, callback);

/**
 * The brand's financial calendar. Without a valid date the range is that of today. A failure is shown to the user, and
 * the callback isn't called.
 */
export const date = {
  /** `type`: 0 day, 1 week, 2 month, 3 year. */
  async getInfos(
    { date: asked, type }: { date?: Day; type: string | number },
    callback?: OnRange,
  ): Promise<FiscalRange | undefined> {
    const isYear = String(type) === '3';
    const given = VekApi.getDate(isYear && /^\d{4}$/.test(String(asked)) ? `${asked}-01` : asked) ?? new Date();
    const from = isYear ? new Date(given.getFullYear(), 0, 1) : given;
    const key = `${type} ${day(from)}`;
    if (!ranges.has(key)) ranges.set(key, load(String(type), from));
    const range = await ranges.get(key);
    if (range) answer(callback, range);
    else ranges.delete(key);
    return range;
  },
  getDateInfo: of('0'),
  getWeekRange: of('1'),
  getMonthRange: of('2'),
  /** The date may also be a year alone, as 2024. */
  getYearRange: of('3'),
};

/** Sets the page's period when it starts: to the dates that the page got as parameters, otherwise to today. */
export function setInitData(): void {
  const given = (name: string) => VekApi.getVal(globalThis.device?.page.params, name, true);
  const today = day(new Date());
  VekApiUI._d_chooseDateType = String(given('dateType') || '1');
  VekApiUI._d_begdate = given('begDate') || today;
  VekApiUI._d_enddate = given('endDate') || today;
}

/** The date a number of days after today. */
export const GetDateStr = (days: number | string): string => day(addDays(new Date(), VekApi.getFloatValue(days)));

let years: Promise<[first: number, last: number] | string> | undefined;

/** The first and the last year, or the reason why they could not be loaded. */
async function loadYears(): Promise<[number, number] | string> {
  const { success, msg, data } = await VekApi.microservice('mira-service-mobile/api/mobile/vip/date', {
    method_type: 'GET',
    depotId: VekApi.getLoginUser().DEPARTID,
    type: '1003',
  });
  if (!success) {
    years = undefined;
    return msg;
  }
  const last = new Date().getFullYear();
  const count = VekApi.getFloatValue(data);
  Object.assign(VekApi, { _year_range: count, _year_range_str: `${last - count},${last}` });
  return [last - count, last];
}

/**
 * The first and the last year for which members are listed; `VekApi` keeps them too. The server is asked once in a
 * page. The reason of a failure goes to `failed`, by default as a toast.
 */
export async function getYearsRange(
  callback?: ((first: number, last: number) => unknown) | null,
  failed: (reason: string) => unknown = VekApiUI.showToast,
): Promise<[first: number, last: number] | undefined> {
  const range = await (years ??= loadYears());
  if (typeof range === 'string') return void failed(range);
  answer(callback, ...range);
  return range;
}
