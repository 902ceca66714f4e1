// The sales of a period, day by day. A tap on a day runs the page's `toDaySaleDetail`. Pages import `_sales.css`.
import { $, Dates, type ServerRecord } from 'core';
import { dayOf, number, text } from 'kit';
import markup from './_days.html';
import { listOfPeriod } from './_period';

interface Days extends Pick<Parameters<typeof listOfPeriod>[0], 'service' | 'query'> {
  title: string;
  /** The date format of the days. */
  pattern?: string;
  /** The number of decimals in quantities and amounts. */
  decimals?: number;
  /** The field with the rate of completion. */
  rate?: string;
}

/** The day of a row in this list. */
export const dayIn = (row: ServerRecord): string => dayOf(text(row, 'plan_date')) || text(row, 'plan_date');

export function showDays({ title, pattern = 'MM-dd', decimals = 0, rate = 'percents', ...asked }: Days): void {
  $(document.body).append(markup);
  $('.days-title').text(title);
  listOfPeriod({
    ...asked,
    at: '.days',
    row: 'list_tmpl',
    fields(row) {
      const date = Dates.getDate(text(row, 'plan_date'));
      return {
        day: date ? Dates.format(date, pattern) : text(row, 'plan_date'),
        pieces: number(row, 'bill_num', decimals),
        amount: number(row, 'COMPLETE', decimals),
        rate: number(row, rate),
      };
    },
  });
}
