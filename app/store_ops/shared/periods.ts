import { $, Dates, datesOf, definePage, html, VekApiUI } from 'core';
import { onNewDay, today } from 'kit';

interface PeriodOptions {
  /** Of today, this week, this month and days of one's own. */
  names?: [day: string, week: string, month: string, own: string];
  /** The period to begin with, "0" to "3"; today unless told otherwise. */
  first?: string;
  /** The days are written below the names only while they are the person's own. */
  hidesPresets?: boolean;
  /** Called after each choice. A list or record whose query reads `dates` starts anew without it. */
  changed?: () => void;
}

const own = '3';

/** These periods count from 0, the calendar's from 1. */
const presetOf = (type: string) => datesOf(String(Number(type) + 1), true);

/** The chosen days as they stand on the page: "2024/05/01 - 2024/05/31". */
export const periodText = (): string =>
  [VekApiUI._d_begdate, VekApiUI._d_enddate].map((day) => day?.replaceAll('-', '/')).join('\u00a0-\u00a0');

/**
 * Draws four periods into the page's `<div class="period"></div>`. Lists and records whose query
 * reads `dates` follow; their `type` is "0" to "3". A page may be opened with the last day to choose from, `enddate`.
 */
export function periodTabs({
  names = ['今日', '本周', '本月', '自定义'],
  first = '0',
  hidesPresets,
  changed,
}: PeriodOptions = {}): void {
  const tabs = names.map((name, type) => html`<div class="common-tab" val="${type}" tap="onPeriodChosen">${name}</div>`);
  const strip = html`<div class="common-date-types"><div class="common-tabs special"><div class="ub">${tabs}</div></div></div>`;
  $('.period')
    .addClass('common-date-types-con')
    .html(html`${strip}<div class="date-types-txt"></div>`);

  function take(type: string, { start = today(), end = today() }: Partial<Dates.DayRange>): void {
    Object.assign(VekApiUI, { _d_chooseDateType: type, _d_begdate: start, _d_enddate: end });
    for (const tab of $('.period .common-tab')) tab.classList.toggle('active', tab.getAttribute('val') === type);
    $('.period .date-types-txt')
      .text(periodText())
      .toggleClass('dn', Boolean(hidesPresets) && type !== own);
  }

  async function askDays(): Promise<Partial<Dates.DayRange> | undefined> {
    const { _d_begdate: range_start, _d_enddate: range_end } = VekApiUI;
    const { enddate = '' } = device.page.params;
    const chosen = await VekApiUI.showDateChoose({ range: '1', range_start, range_end, enddate: String(enddate) });
    return chosen && { start: chosen.start || undefined, end: chosen.end || undefined };
  }

  definePage({
    /** The former period stays until there is another: who closes the picker has chosen nothing. */
    async onPeriodChosen(_record: unknown, tab: HTMLElement) {
      const type = tab.getAttribute('val')!;
      const days = type === own ? await askDays() : presetOf(type);
      if (!days) return;
      take(type, days);
      document.dispatchEvent(new Event('choice'));
      changed?.();
    },
  });
  take(first, presetOf(first));
  onNewDay(() => {
    const type = VekApiUI._d_chooseDateType!;
    if (type !== own) take(type, presetOf(type));
  });
}
