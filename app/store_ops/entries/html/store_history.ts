/*
 * Lists the visitors whom the logged-in clerk has counted, one row per day within the chosen
 * dates. A tap on a row opens the entries of that day.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, list, shortTime, text } from 'kit';

const { DEPARTID: depotId, USERID: clerkId } = VekApi.getLoginUser();

/** The number of visitors, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: 'mira-service-mobile/api/mobile/entershop/page/sum',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, dates }) => ({
        pageIndex,
        pageSize,
        depotId,
        clerkId,
        startDate: dates.start,
        endDate: dates.end,
      }),
      fields: (day) => ({ date: shortTime(text(day, 'ENTER_DATE')) }),
      loaded({ page: nth, rows, result, list: place }) {
        // The sums go above the rows once, with the first page; later pages would otherwise repeat
        // them. An empty list gets none.
        if (nth === 1 && rows.length) draw($('<div>').prependTo(place), 'sums', result.data.summary);
      },
    });
  },

  storeMsg(day: ServerRecord) {
    // Passed on unshortened, since the detail page uses it as both start and end of its query.
    const date = text(day, 'ENTER_DATE');
    VekApiUI.openWindow('base', 'store_detail', { title: '进店登记历史明细', content: 'html/store_history_detail', date });
  },
});
