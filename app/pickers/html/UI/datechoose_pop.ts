import { $, createRows, Dates, definePage, Vek, VekApiUI } from 'core';
import {
  dayText,
  leapYear,
  limits,
  nearest,
  order,
  partsOf,
  partText,
  settle,
  type Bounds,
  type Part,
  type Parts,
  type Span,
} from '../../_dateParts';
import { answer, answersAs, close, leave, openPopUp } from '../../_opener';

type Side = 'start' | 'end';

/** A button of the opener's own. Its action is "today", "getdate", "cancel", or any other text, which is then the answer. */
interface Button {
  text: string;
  class?: string;
  onclick: string;
}

const { params } = device.page;
answersAs('choose_date');
const units: Record<Part, string> = { year: '年', month: '月', day: '日', hour: '时', minute: '分' };
const types: Record<string, Part[]> = {
  year: ['year'],
  year_mon: ['year', 'month'],
  date_day: ['month', 'day'],
  datetime: [...order],
};
const shown = types[params.type] ?? ['year', 'month', 'day'];
const isRange = ['1', 'true'].includes(String(params.range));

const numberOf = (name: string) => (Vek.isNumber(params[name]) ? Number(params[name]) : undefined);
const onlyShown = (parts: Parts): Parts => Object.fromEntries(shown.map((part) => [part, parts[part]]));
const today = () => onlyShown(partsOf(new Date()));

function readDay(text: unknown): Parts | undefined {
  // A range of birthdays has no years.
  const date = Dates.getDate(text) ?? Dates.getDate(`${leapYear}-${text}`);
  return date ? onlyShown(partsOf(date)) : undefined;
}

/** The date that the opener has given. Parts without a wheel are answered unchanged. */
const given: Parts = Object.fromEntries(order.map((part) => [part, numberOf(part)]).filter(([, value]) => value !== undefined));
const range: Record<Side, Parts | undefined> = { start: readDay(params.range_start), end: readDay(params.range_end) };

const spanOf = (part: Part, first: number, last: number): Span => [
  numberOf(`begin${part}`) ?? first,
  numberOf(`end${part}`) ?? last,
];
const [firstYear, lastYear] = spanOf('year', 1900, new Date().getFullYear());
const bounds: Bounds = {
  first: Dates.getDate(params.begdate),
  last: Dates.getDate(params.enddate),
  spans: {
    // The first date shown has to be on the wheel, even in the next year: the last week of a year may end there.
    year: [firstYear, Math.max(lastYear, ...[given, range.start, range.end].map((parts) => parts?.year ?? 0))],
    month: spanOf('month', 1, 12),
    day: spanOf('day', 1, 31),
    hour: spanOf('hour', 0, 23),
    minute: spanOf('minute', 0, 59),
  },
  anyYear: !shown.includes('year'),
};

/** The end of the range that the wheels change. */
let side: Side = String(params.range_end_selected) === '1' ? 'end' : 'start';
/** The date to which the wheels were turned. The 31st is kept in it while a shorter month is shown. */
let wanted: Parts = {};
/** The first and the last value that each wheel has now. */
let offered: Partial<Record<Part, string>> = {};

/** Asks for a date, a part of one, or a range of two dates. */
export const page = definePage({
  ready() {
    openPopUp();
    if (params.title) $('.sheet-title').text(params.title);
    $('.today').text({ year_mon: '本月', year: '本年' }[params.type as string] ?? '今日');
    $('.wheels').append(shown.map((part) => $('<div class="wheel">').attr('aria-label', units[part])));
    $('.range').toggleClass('dn', !isRange);
    if (isRange) return page.doSelectDate(side);
    if (Array.isArray(params.buttons)) {
      $('.sheet-head > button').remove();
      $('.btns')
        .empty()
        .append(createRows($('#button').html(), params.buttons));
    }
    page.setSelectDate({ ...today(), ...given });
  },

  close,
  leave,

  setSelectDate(parts: Parts) {
    wanted = nearest({ ...wanted, ...parts }, bounds);
    offered = {};
    page.draw();
  },

  toToday(): void {
    page.setSelectDate(today());
  },

  /** Draws the wheels. One whose values stay the same is left alone, because somebody may be turning it. */
  draw() {
    const chosen = settle(wanted, bounds);
    shown.forEach((part, at) => {
      const [first, last] = limits(part, chosen, bounds);
      if (offered[part] === `${first}-${last}`) return;
      offered[part] = `${first}-${last}`;
      const texts = Array.from({ length: last - first + 1 }, (_, index) => partText(part, first + index) + units[part]);
      $('.wheel')
        .eq(at)
        .wheel(texts, chosen[part]! - first, (index) => {
          wanted[part] = first + index;
          page.draw();
        });
    });
    if (!isRange) return;
    range[side] = chosen;
    for (const one of ['start', 'end'] as const) {
      $(`.range [val=${one}]`)
        .toggleClass('checked', one === side)
        .find('b')
        .text(range[one] ? dayText(range[one]) : '请选择');
    }
  },

  chooseSide: (_record: unknown, field: HTMLElement): void => page.doSelectDate(field.getAttribute('val') as Side),

  /** Has the wheels change this end of the range. An end without a date begins with that of the other one. */
  doSelectDate(next: Side) {
    side = next;
    page.setSelectDate(range[side] ?? range.start ?? range.end ?? today());
  },

  getSelectDate(): string {
    const chosen = settle(wanted, bounds);
    const texts = order.map((part) => [part, chosen[part] === undefined ? null : partText(part, chosen[part])]);
    return JSON.stringify({ ...Object.fromEntries(texts), second: null });
  },

  confirm(): void {
    if (!isRange) return answer(page.getSelectDate());
    const [start, end] = [range.start, range.end].map((parts) => parts && dayText(parts));
    if (String(params.must) === '1' && !(start && end)) {
      void VekApiUI.showToast(start ? '结束日期不能为空' : '开始日期不能为空');
      return page.doSelectDate(start ? 'end' : 'start');
    }
    if (start && end && end < start) return void VekApiUI.showToast('结束日期不能小于开始日期');
    answer({ start, end });
  },

  press: ({ onclick }: Button): void => (onclick === 'today' ? page.toToday() : page.closeDatePopover(onclick)),

  closeDatePopover(mode: string) {
    if (mode === 'getdate') page.confirm();
    else if (mode === 'cancel') close();
    else if (mode) answer({ val: mode });
  },
});
