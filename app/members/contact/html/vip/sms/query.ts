/*
 * Creates its list on the first search and keeps it in `messages`, so that a later search reloads
 * that list instead of building a second one. A pull does the same when the page was opened with
 * `refresh` set to true.
 */
import { $, Dates, definePage, VekApiUI } from 'core';
import { list, type List, onPull, text, today } from 'kit';

let messages: List<any> | undefined;

/** The messages that members got today. The page loads nothing until the user searches. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (device.page.params.refresh === true) onPull(() => page.search());
  },

  search: () => page.doSearch(),

  doSearch() {
    if (messages) return messages.reload();
    $('.list').empty();
    messages = list({
      service: 'mira-service-bills/api/bills/vip/report/sms/records',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        startDate: today(),
        endDate: today(),
        phone: search.trim(),
        pageIndex,
        pageSize,
        content_type: 'application/json',
      }),
      fields(message) {
        // A message without a readable date gets an empty time.
        const sentAt = Dates.getDate(text(message, 'createDate'));
        return { time: sentAt ? Dates.format(sentAt, 'HH:mm') : '' };
      },
      // Further pages leave the scroll position alone.
      loaded: ({ page: number }) => void (number === 1 && window.scrollTo(0, 0)),
    });
  },
});
