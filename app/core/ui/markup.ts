import $ from 'jquery';
import { pageObject } from '../runtime/Brel';
import { addDays, format, getCurMonthRange, getCurWeekRange, getCurYearRange, type DayRange } from '../runtime/dates';
import { registry } from '../runtime/page';
import { startSteps } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { state } from './state';
import { showToast } from './toast';
import { showDateChoose } from './widgets/dates';

// Controls that pages only mark up. Pages hear of them by a function that an attribute names, or by a hook of `Brel`.

const day = (date: Date) => format(date, 'yyyy-MM-dd');
const slashes = (text: string) => text.replaceAll('-', '/');
const oneDay = (date: Date): DayRange => ({ start: day(date), end: day(date) });

function yearOf(today: Date): DayRange {
  if (VekApi.appConfig().channel !== 'tkw') return getCurYearRange(today);
  // This edition's books begin in April.
  const year = today.getFullYear() - Number(today.getMonth() < 3);
  return { start: `${year}-04-01`, end: `${year + 1}-03-31` };
}

/** The date strip's tabs, in their order. The last one asks for a range. */
const dateTabs: { val: string; name?: string; range?: (today: Date) => DayRange }[] = [
  { val: '6', name: '昨日', range: (today) => oneDay(addDays(today, -1)) },
  { val: '1', name: '今日', range: oneDay },
  { val: '2', name: '本周', range: (today) => getCurWeekRange(today, true) },
  { val: '3', name: '本月', range: getCurMonthRange },
  { val: '5', name: '本年', range: yearOf },
  { val: '4' },
];

const strips = '.common-date-types-con .common-date-types .common-tabs';

/** Calls the function that the first of these attributes names, else the hook. One that reads "false" ends the tap. */
function call<Hook extends (...args: any[]) => void>(
  control: HTMLElement, expression: string | undefined, hook: Hook | undefined, ...args: Parameters<Hook>
): void {
  const named = Vek.eval(expression, control);
  if (named === false) return;
  const handler = typeof named === 'function' ? named : hook;
  handler?.apply(control, args);
}

const activate = (tab: JQuery) => tab.addClass('active').siblings('.active').removeClass('active');

const span = ({ start, end }: DayRange) => `${start} ~ ${end}`;

/** Keeps the page's date choice and shows it beside the strip. */
function keep(tab: JQuery, { start, end }: DayRange, text: string): void {
  Object.assign(state, { _d_chooseDateType: tab.attr('val'), _d_begdate: start, _d_enddate: end });
  const strip = tab.closest('.common-date-types');
  strip.siblings('.date-types-txt').add(strip.find('.date-types-txt')).first().text(text);
}

const endsToday = (tab: JQuery) => tab.closest('.common-tabs').attr('endToday') === '1';

/** Keeps the dates that the tab stands for; the last tab stands for those that were chosen before. */
function keepDates(tab: JQuery): void {
  const today = new Date();
  const range = dateTabs.find(({ val }) => val === tab.attr('val'))?.range;
  const { start, end } = range?.(today) ?? { start: state._d_begdate ?? day(today), end: state._d_enddate ?? day(today) };
  const isCut = endsToday(tab) && end > day(today);
  const dates = { start, end: isCut ? day(today) : end };
  if (range && start === end) keep(tab, dates, slashes(start));
  else keep(tab, dates, range && !endsToday(tab) ? span(dates) : slashes(span(dates)));
}

/** False when the person chose no range. */
async function askDates(tab: JQuery): Promise<boolean> {
  const [range_start, range_end] = [state._d_begdate, state._d_enddate];
  const enddate = endsToday(tab) ? day(new Date()) : undefined;
  const answer = await showDateChoose({ must: '1', range: '1', range_start, range_end, enddate });
  if (!answer) return false;
  const { start, end } = answer;
  if (start && end) keep(tab, { start, end }, slashes(span({ start, end })));
  else void showToast('开始日期和结束日期不能为空');
  return Boolean(start && end);
}

function chooseTab(element: HTMLElement, isStart = false): void {
  const tab = $(element);
  const former = tab.siblings('.active');
  const isNew = !tab.hasClass('active');
  const tell = () => {
    const named = tab.attr('onCommonTabClick') ?? tab.closest('.common-tabs').attr('onCommonTabClick');
    call(element, named, pageObject.onCommonTabClick, tab.attr('val') ?? '', isNew, tab);
  };
  activate(tab);
  if (!tab.closest('.common-date-types').length) return tell();
  if (tab.attr('val') === '4' && !isStart) {
    void askDates(tab).then((hasChosen) => (hasChosen ? tell() : former.each((_, one) => void activate($(one)))));
  } else {
    keepDates(tab);
    tell();
  }
}

/** Turns a direction round: "1" rises, "0" falls. */
const turn = (raise?: string) => ({ 0: '1', 1: '0' })[raise ?? ''] ?? raise;

function sort(element: HTMLElement): void {
  const item = $(element);
  const icon = item.find('.icon-raise').first();
  // One header may keep the direction for all its items.
  const holder = icon.is('[raise="0"], [raise="1"]') ? icon : icon.parents('[raise]').first();
  if (item.hasClass('active')) holder.attr('raise', turn(holder.attr('raise')) ?? null);
  activate(item);
  const named = item.attr('onOrderClick') ?? item.closest('.order-items').attr('onOrderClick');
  call(element, named, pageObject.onOrderClick, holder.attr('raise') ?? '', item);
}

function sortAlone(element: HTMLElement): void {
  const button = $(element);
  const raise = button.attr('raise') === '0' ? '1' : '0';
  button.attr('raise', raise);
  call(element, button.attr('onOrderClick'), pageObject.onOrderClick, raise, button);
}

function search(element: HTMLElement): void {
  const value = $(element).siblings('.ipt-panel').find<HTMLInputElement>('input.ipt').val();
  call(element, $(element).attr('onSearch'), pageObject.doSearch ?? registry.doSearch, value);
}

const clear = (element: HTMLElement) => call(element, $(element).attr('onReset'), pageObject.resetInput, element);

const controls: Record<string, (element: HTMLElement) => void> = {
  '.common-tabs .common-tab': chooseTab,
  '.common-list-con .order-items .order-item': sort,
  '.custom-order': sortAlone,
  '.input-con .input-con-main .delete-ico': clear,
  '.input-con .input-con-main .search-ico': search,
};

for (const [selector, act] of Object.entries(controls)) {
  $(document).on('click', selector, function () {
    // A control that names its own function is the page's business.
    if (!$(this).attr('tap')) act(this as HTMLElement);
  });
}

startSteps.push(() => {
  const tabs = dateTabs.map(({ val, name }) => $('<div class="common-tab">').attr('val', val).text(name ?? ''));
  tabs.at(-1)!.addClass('tcenter special').attr('aria-label', '选择日期').append('<i class="icon-ea32">');
  tabs[0].addClass('active');
  $(strips).addClass('special').html('<div class="ub">').children().append(tabs);
  // Whatever has this attribute is also reached and pressed by keyboard.
  $(Object.keys(controls).join()).attr('tap', (_, own) => own ?? '');

  const chosen = $(strips).find(`[val="${state._d_chooseDateType}"]`);
  (chosen.length ? chosen : $(strips).find('.common-tab').first()).each((_, tab) => chooseTab(tab, true));
});
