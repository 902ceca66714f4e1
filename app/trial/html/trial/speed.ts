import { $, definePage, getTemplateHtml, VekApiUI } from 'core';
import { list } from 'kit';

/** The page for the benchmark. It is as small as a page can be, and can measure the time for its rows and taps. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.send('speed', { at: performance.timeOrigin + performance.now() });
  },
  /**
   * Measures the milliseconds that the row renderer takes for these records, and for comparison those of a simple loop
   * that joins escaped texts.
   */
  compare(rows: Record<string, string>[]): { renderer: number; loop: number } {
    const template = $('#row').html();
    const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
    const loop = () =>
      rows
        .map(
          (row) =>
            // trusted: the yardstick escapes by hand
            `<div class="row" tap="open"><b class="row-title">${escape(row.vip_name)}</b><p class="row-line">${escape(row.mobile)} ${escape(row.card_name)}</p><span class="figure">${escape(row.integral)}</span></div>`,
        )
        .join('');
    const time = (work: () => unknown) => {
      const runs = Array.from({ length: 60 }, () => {
        const start = performance.now();
        work();
        return performance.now() - start;
      });
      return runs.sort((a, b) => a - b)[30];
    };
    return { loop: time(loop), renderer: time(() => getTemplateHtml(template, rows)) };
  },
  /** Draws a long list and scrolls to its end and back, as a user does who looks for a member. */
  async fill(rows: Record<string, string>[]): Promise<void> {
    const size = 20;
    list({
      at: '#rows',
      pageSize: size,
      query: ({ page: pageIndex }) => ({ pageIndex }),
      service: async ({ pageIndex }) => {
        const data = rows.slice((pageIndex - 1) * size, pageIndex * size);
        return { success: true, msg: '', data: { data, PAGECOUNT: rows.length / size, PAGEINDEX: pageIndex } };
      },
    });
    while ($('#rows .row').length < rows.length) {
      scrollTo(0, document.documentElement.scrollHeight);
      await new Promise(requestAnimationFrame);
    }
    scrollTo(0, 0);
  },
  open(_record: unknown, element: HTMLElement): void {
    $(element).addClass('active').find('.figure').text('✓');
  },
});

Object.assign(window, { speed: page });
