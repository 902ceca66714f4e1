// The content of the pages with the sales and targets of a week, a month or a year.
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { dayIn, showDays } from './_days';
import { periodKeys, showPeriod } from './_period';
import type { PeriodKind } from './_periodKinds';
import { ofRole, showRanking, showSummary } from './_sales';

interface SalesPage {
  kind: PeriodKind;
  summary: string;
  /** The names of the blocks in the summary. */
  names: string[];
  ranking: string;
  days: Omit<Parameters<typeof showDays>[0], 'title' | 'service'> & { service: string };
}

export const salesPage = ({ kind, summary, names, ranking, days }: SalesPage) =>
  definePage({
    ready() {
      VekApiUI.initLayout();
      showPeriod(kind, text(device.page.params, 'date'));
      showSummary({ service: ofRole(summary), query: periodKeys, names });
      showRanking({ service: ofRole(ranking), query: periodKeys });
      showDays({ title: '每日业绩', ...days, service: ofRole(days.service) });
    },

    toDaySaleDetail(row: ServerRecord) {
      const role_id = text(device.page.params, 'role_id');
      const day = { title: '日目标明细', content: 'html/sales_day', date: dayIn(row) };
      VekApiUI.openWindow('base', 'sales_day', { ...day, ...(role_id && { role_id }) });
    },
  });
