import $ from 'jquery';
import { pageObject } from '../runtime/Brel';
import { type DayRange, format } from '../runtime/dates';
import { registry } from '../runtime/page';
import { startSteps } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { announceChoice, state } from './state';
import { showToast } from './toast';
import { showDateChoose } from './widgets/dates';
import { datesOf } from './widgets/presets';

// Controls that work by their markup alone. A page is told of taps by a function that an attribute names, or by a hook
// of `Brel`.

const today = () => format(new Date(), 'yyyy-MM-dd');
const slashes = (text: string) => text.replaceAll('-', '/');
const span = ({ start, end }: DayRange) => `${start} ~ ${end}`;

/** The tabs of the date strip. The last one, without a name, lets the user choose a range. */
const dateTabs = [
  ['6', '昨日'],
  ['1', '今日'],
  ['2', '本周'],
  ['3', '本月'],
  ['5', '本年'],
  ['4', ''],
] as const;

const strips = '.common-date-types-con .common-date-types .common-tabs';

/** Calls the function that the expression names, otherwise the hook. If the expression is "false", nothing is called. */
function call<Hook extends (...args: any[]) => void>(
  control: HTMLElement,
  expression: string | undefined,
  hook: Hook | undefined,
  ...args: Parameters<Hook>
): void {
  const named = Vek.eval(expression, control);
  if (named === false) return;
  const handler = typeof named === 'function' ? named : hook;
  handler?.apply(control, args);
  announceChoice();
}

const activate = (tab: JQuery) => tab.addClass('active').siblings('.active').removeClass('active');

/** Keeps the chosen dates for the page, and shows them beside the strip. */
function keep(tab: JQuery, { start, end }: DayRange, text: string): void {
  Object.assign(state, { _d_chooseDateType: tab.attr('val'), _d_begdate: start, _d_enddate: end });
  const strip = tab.closest('.common-date-types');
  const around = strip.closest('.common-date-types-con').add(strip);
  strip.siblings('.date-types-txt').add(around.find('.date-types-txt')).first().text(text);
}

const endsToday = (tab: JQuery) => tab.closest('.common-tabs').attr('endToday') === '1';

/** Keeps the dates of a tab. For the last tab these are the dates that the user chose before. */
function keepDates(tab: JQuery): void {
  const val = tab.attr('val') ?? '';
  const { start = '', end = '' } = { start: state._d_begdate, end: state._d_enddate, ...datesOf(val, true) };
  const dates = { start, end: endsToday(tab) && end > today() ? today() : end };
  const isWholePeriod = ['2', '3', '5'].includes(val) && !endsToday(tab);
  const text = ['1', '6'].includes(val) ? start : span(dates);
  keep(tab, dates, isWholePeriod ? text : slashes(text));
}

/** Lets the user choose a range; false if she cancels. */
async function askDates(tab: JQuery): Promise<boolean> {
  const [range_start, range_end] = [state._d_begdate, state._d_enddate];
  const limit = endsToday(tab) && { endToday: '1', enddate: today() };
  const answer = await showDateChoose({ must: '1', range: '1', range_start, range_end, ...limit });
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
    void askDates(tab).then((hasChosen) => (hasChosen ? tell() : void activate(former)));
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
  // A single element may keep the direction for all its items.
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

function layOutStrips(): void {
  if (!$(strips).length) return;
  const tabs = dateTabs.map(([val, name]) => $('<div class="common-tab">').attr('val', val).text(name));
  tabs.at(-1)!.addClass('tcenter special').attr('aria-label', '选择日期').append('<i class="icon-ea32">');
  tabs[0].addClass('active');
  $(strips).addClass('special').html('<div class="ub">').children().append(tabs);
}

/** The document listens, so controls that are drawn later work too. */
function doGlobalInit(): void {
  const any = Object.keys(controls).join();
  // The attribute also makes the controls usable by keyboard.
  $(any).attr('tap', (_, own) => own ?? '');
  $(document).on('click', any, function () {
    // If a control names its own function, the page handles the tap.
    if ($(this).attr('tap')) return;
    for (const [selector, act] of Object.entries(controls)) if (this.matches(selector)) act(this as HTMLElement);
  });
}

function chooseFirstDates(): void {
  const tabs = $(strips).find('.common-tab');
  const chosen = tabs.filter((_, tab) => $(tab).attr('val') === String(state._d_chooseDateType));
  (chosen.length ? chosen : tabs.first()).each((_, tab) => chooseTab(tab, true));
}

/** On a new day a named period has other dates, so its tab is chosen again. */
function renewDates(): void {
  for (const tab of $(strips).find('.common-tab.active[tap=""]')) if (tab.getAttribute('val') !== '4') chooseTab(tab, true);
}

startSteps.push(layOutStrips, doGlobalInit, chooseFirstDates, () => document.addEventListener('newday', renewDates));
