// The button at the right of the window's header. A tap on it runs the page's `onRightBtnClick`.
import { Dates, datesOf, html, VekApiUI } from 'core';

const call = (name: string, data: unknown): void => void VekApiUI.callFunction(device.page.window, '', name, data);

/** Several buttons with an icon each. A tap on one passes its `val` to `onRightBtnClick`. */
type Icons = { val: string; icon: string }[];

/** For a page that knows its button only once it runs. Otherwise the page that opens the window names the button. */
export const setButton = (button: { rightBtnText: string } | { rightBtnIcon: string | Icons }): void =>
  call('setRightBtn', button);

/** Shows a number at the button with this `val`; 0 removes the number. */
export const setCount = (val: string, count: number): void =>
  void VekApiUI.callFunction(device.page.window, '', 'changeRightBtnNum', [val, count]);

/** Shows a button with a plus sign and this name. */
export const showAdder = (name: string): void =>
  call('setRightBtnHtml', String(html`<button type="button" class="rig-btn rig-text"><i class="icon-add"></i>${name}</button>`));

/** Shows the name of the current choice as a button, with an arrow as a sign that a menu opens. */
export function showChoice(name: string): void {
  const label = html`<span class="text-ov">${name}</span><i class="icon-down"></i>`;
  call('setRightBtnHtml', String(html`<button type="button" class="rig-btn rig-text rig-choice">${label}</button>`));
}

const ownDays = '4';
/** The named periods by their codes. Their days follow from the calendar. */
export const presets: Record<string, string> = { 1: '今日', 2: '本周', 3: '本月' };

/**
 * Makes this the page's period and shows it: "2" this week, "3" this month, "4" the days from `first` to `last`,
 * anything else today.
 */
export function setPeriod(type = '1', first = '', last = ''): void {
  const days = [first, last].flatMap((day) => Dates.getDate(day) ?? []);
  const written = (pattern: string) => days.map((day) => Dates.format(day, pattern));
  const code = Object.hasOwn(presets, type) || (type === ownDays && days.length === 2) ? type : '1';
  const { start, end } = datesOf(code, true);
  const [_d_begdate, _d_enddate] = code === ownDays ? written('yyyy-MM-dd') : [start, end];
  Object.assign(VekApiUI, { _d_chooseDateType: code, _d_begdate, _d_enddate });
  showChoice(presets[code] ?? written('MM/dd').join(' - '));
}

interface PeriodMenu {
  /** The items' codes and names. Without them the menu has the presets and a period of the user's own. */
  names?: [code: string, name: string][];
  /** The code that is marked as chosen, where it isn't that of the page's period. */
  value?: string;
  /** The day that the picker starts on, and the last one that it offers. */
  date?: string;
  enddate?: string;
}

/** Lets the user choose the period. A list or record whose query reads `dates` is then loaded anew by itself. */
export async function choosePeriod({ names = [...Object.entries(presets), [ownDays, '自定义']], ...options }: PeriodMenu = {}) {
  const items = names.map(([type, name]) => ({ name, type, value: type }));
  const chosen = await VekApiUI.chooseDateType({ items, range: '1', position: 'topRight', marginRight: 8, ...options });
  if (chosen) showChoice(chosen.name);
  return chosen;
}
