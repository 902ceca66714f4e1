import { Dates, datesOf, html, VekApiUI } from 'core';

/** Calls a function of the window's header. */
export const callHeader = (name: string, data: unknown): void => void VekApiUI.callFunction(device.page.window, '', name, data);

const periods = ['今日', '本周', '本月', '自定义'].map((name, at) => ({ name, type: String(at + 1), value: String(at + 1) }));

function showPeriod(name: string): void {
  const label = html`${name}<i class="icon-down"></i>`;
  callHeader('setRightBtnHtml', String(html`<button class="rig-btn rig-text" style="max-width: none">${label}</button>`));
}

function keepPeriod(type: string, start: string | undefined, end: string | undefined, name: string): void {
  Object.assign(VekApiUI, { _d_chooseDateType: type, _d_begdate: start, _d_enddate: end });
  showPeriod(name);
}

/** Puts the period of the page's list into the header: "2" this week, "3" this month, "4" these two days, else today. */
export function startPeriod(type = '1', first = '', last = ''): void {
  const days = [first, last].flatMap((day) => Dates.getDate(day) ?? []);
  if (type === '4' && days.length === 2) {
    const [start, end] = days.map((day) => Dates.format(day, 'yyyy-MM-dd'));
    return keepPeriod(type, start, end, days.map((day) => Dates.format(day, 'MM/dd')).join(' - '));
  }
  const period = periods.slice(0, 3).find((one) => one.type === type) ?? periods[0];
  const { start, end } = datesOf(period.type, true);
  keepPeriod(period.type, start, end, period.name);
}

/** A list that reads the dates follows the choice by itself. */
export async function choosePeriod(options: { date?: string; enddate?: string } = {}): Promise<void> {
  const chosen = await VekApiUI.chooseDateType({ items: periods, range: '1', position: 'topRight', marginRight: 8, ...options });
  if (chosen) showPeriod(chosen.name);
}
