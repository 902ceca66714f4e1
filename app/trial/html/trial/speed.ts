import { $, definePage, getTemplateHtml, VekApiUI } from 'core';

/** What the benchmark opens: as little as a page can be, with the means to time its rows and taps. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.send('speed', { at: performance.timeOrigin + performance.now() });
  },
  /** Milliseconds that the row renderer takes for these records, and a plain loop that joins escaped strings. */
  compare(rows: Record<string, string>[]): { renderer: number; loop: number } {
    const template = $('#row').html();
    const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
    const loop = () => rows.map((row) => `<div class="row" tap="open"><b class="row-title">${escape(row.vip_name)}</b><p class="row-line">${escape(row.mobile)} ${escape(row.card_name)}</p><span class="figure">${escape(row.integral)}</span></div>`).join('');
    const time = (work: () => string) => {
      const runs = Array.from({ length: 60 }, () => {
        const start = performance.now();
        work();
        return performance.now() - start;
      });
      return runs.sort((a, b) => a - b)[30];
    };
    return { loop: time(loop), renderer: time(() => getTemplateHtml(template, rows)) };
  },
  fill(rows: Record<string, string>[]): void {
    $('#rows').html(getTemplateHtml($('#row').html(), rows));
  },
  open(_record: unknown, element: HTMLElement): void {
    $(element).addClass('active').find('.figure').text('✓');
  },
});

Object.assign(window, { speed: page });
