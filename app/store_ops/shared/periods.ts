import { $, Dates, datesOf, definePage, html, VekApiUI } from 'core';
import { onNewDay, today } from 'kit';

interface PeriodOptions {
  /** The names for today, this week, this month and the user's own period. */
  names?: [day: string, week: string, month: string, own: string];
  /** The period at the start, "0" to "3", or "" for none; the default is today. */
  first?: string;
  /** Whether the days are shown only for the user's own period. */
  hidesPresets?: boolean;
  /** Called after each choice. Lists and records whose query reads `dates` don't need it: they load anew by themselves. */
  changed?: () => void;
}

const own = '3';

/** The periods here count from 0, those of `datesOf` from 1. */
const presetOf = (type: string) => (type ? datesOf(String(Number(type) + 1), true) : { start: '', end: '' });

/** The chosen days as the page shows them: "2024/05/01 - 2024/05/31". */
export const periodText = (): string =>
  [VekApiUI._d_begdate, VekApiUI._d_enddate].map((day) => day?.replaceAll('-', '/')).join('\u00a0-\u00a0');

/**
 * Draws four periods into the page's `<div class="period"></div>`. Lists and records whose query reads `dates` follow the
 * choice; their `type` is "0" to "3". The page's parameter `enddate` can set the last day that can be chosen.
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
    const [range_start, range_end] = [VekApiUI._d_begdate || today(), VekApiUI._d_enddate || today()];
    const { enddate = '' } = device.page.params;
    const chosen = await VekApiUI.showDateChoose({ range: '1', range_start, range_end, enddate: String(enddate) });
    return chosen && { start: chosen.start || undefined, end: chosen.end || undefined };
  }

  definePage({
    /** If the user closes the picker without a choice, the former period stays. */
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
