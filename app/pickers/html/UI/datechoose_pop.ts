import { $, Dates, definePage, Vek, VekApiUI } from 'core';
import { dayText, limits, order, partsOf, partText, settle, type Part, type Parts } from '../../_dateParts';
import { answer, answersAs, close, leave, openPopUp } from '../../_opener';

type Side = 'start' | 'end';

const { params } = device.page;
answersAs('choose_date');
const units: Record<Part, string> = { year: '年', month: '月', day: '日', hour: '时', minute: '分' };
const types: Record<string, Part[]> = {
  year: ['year'], year_mon: ['year', 'month'], date_day: ['month', 'day'], datetime: [...order],
};
const shown = types[params.type] ?? ['year', 'month', 'day'];
const isRange = ['1', 'true'].includes(String(params.range));
const today = partsOf(new Date());

/** What the opener starts with. Parts without a wheel go back to it unchanged. */
const given: Parts = Object.fromEntries(
  order.filter((part) => Vek.isNumber(params[part])).map((part) => [part, Number(params[part])]),
);
const bounds = {
  first: Dates.getDate(params.begdate),
  last: Dates.getDate(params.enddate),
  // In December a date of next month has to be within reach.
  lastYear: Math.max(today.year + 1, given.year ?? 0),
};

const onlyShown = (parts: Parts): Parts => Object.fromEntries(shown.map((part) => [part, parts[part]]));

const readDay = (text: unknown): Parts | undefined => {
  // A range of birthdays has no years.
  const date = Dates.getDate(text) ?? Dates.getDate(`2000-${text}`);
  return date ? onlyShown(partsOf(date)) : undefined;
};

const range: Record<Side, Parts | undefined> = { start: readDay(params.range_start), end: readDay(params.range_end) };
let side: Side = String(params.range_end_selected) === '1' ? 'end' : 'start';
/** What was asked of the wheels. The 31st stays wanted while a shorter month passes by. */
let wanted: Parts = isRange ? {} : given;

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
    if (isRange) page.edit(side);
    else page.turnTo(given);
  },

  close,
  leave,

  turnTo(parts: Parts) {
    wanted = { ...wanted, ...onlyShown(today), ...parts };
    offered = {};
    page.draw();
  },

  toToday(): void {
    page.turnTo(onlyShown(today));
  },

  /** A wheel whose values stay the same is left alone: it may be under the finger. */
  draw() {
    const chosen = settle(wanted, bounds);
    shown.forEach((part, at) => {
      const [first, last] = limits(part, chosen, bounds);
      if (offered[part] === `${first}-${last}`) return;
      offered[part] = `${first}-${last}`;
      const texts = Array.from({ length: last - first + 1 }, (_, index) => partText(part, first + index) + units[part]);
      $('.wheel').eq(at).wheel(texts, chosen[part]! - first, (index) => {
        wanted[part] = first + index;
        page.draw();
      });
    });
    if (isRange) page.showRange(chosen);
  },

  edit(next: Side) {
    side = next;
    page.turnTo(range[side] ?? range[side === 'end' ? 'start' : 'end'] ?? {});
  },

  /** The end that is being chosen follows the wheels. */
  showRange(chosen: Parts) {
    range[side] = chosen;
    for (const one of ['start', 'end'] as const) {
      $(`.range [val=${one}]`).toggleClass('checked', one === side).find('b').text(range[one] ? dayText(range[one]) : '请选择');
    }
    $('.sure').text(range.start && range.end ? '确定' : '下一步');
  },

  confirm(): void {
    if (!isRange) {
      const chosen = settle(wanted, bounds);
      const texts = order.map((part) => [part, chosen[part] === undefined ? null : partText(part, chosen[part])]);
      return answer({ ...Object.fromEntries(texts), second: null });
    }
    if (!range.start) return page.edit('start');
    if (!range.end) return page.edit('end');
    const [start, end] = [dayText(range.start), dayText(range.end)];
    if (end < start) return void VekApiUI.showToast('结束日期不能小于开始日期');
    answer({ start, end });
  },
});
