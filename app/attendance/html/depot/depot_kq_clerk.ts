/*
 * Lists a store's clerks page by page with their counts for a month. The store comes from the
 * page's parameters, the month from the head, and a change of month reloads the list.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List } from 'kit';
import { countsText } from '../../_counts';
import { firstDate } from '../../_days';
import { createMonthHead } from '../../_monthHead';
import { openClerkMonth } from '../../_openers';
import { userId } from '../../_user';

const { depot_id } = device.page.params;
const month = createMonthHead(firstDate(), () => clerks.reload());
let clerks: List<ServerRecord>;

/** The clerks of a store, each with the figures of a month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    clerks = list({
      service: 'keloBrelService.checkonwork.VqCheckDepotDetailService',
      pageSize: 15,
      // Read anew for a request, so that month() gives the month chosen by then. The list's page
      // and size are renamed to what the service expects.
      query: ({ page: pageindex, size: pageSize }) => ({
        user_id: userId,
        queryDate: month(),
        depotId: depot_id,
        pageindex,
        pageSize,
      }),
      fields: (clerk) => ({ counts: countsText(clerk) }),
    });
  },

  openClerk: (clerk: ServerRecord) => openClerkMonth(clerk, { depot_id, date: month() }),
});
