/*
 * Shows the head of one stock-take and, in pages of ten, the lines in which count and books
 * differ. Both requests use the bill's id from the window's parameters.
 */
import { Dates, definePage, VekApi, VekApiUI } from 'core';
import { list, number, record, text } from 'kit';

const p0670_id = text(device.page.params, 'p0670_id');

/** Where the count and the books differ. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({ service: 'keloBrelService.service.clothing.QueryTotalStockCheckDataService', query: { p0670_id } });
    list({
      service: 'B552',
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, start, end }) => ({
        pageIndex,
        pageSize,
        depot_id: VekApi.getLoginUser().DEPARTID,
        P0670_ID: p0670_id,
        start,
        end,
      }),
      fields(line) {
        // More pieces than in the books get a plus sign, fewer get the red look: 3 becomes "+3",
        // -2 stays -2 in red, and 0 has neither.
        const difference = number(line, 'BILL_CNUMS');
        const time = Dates.getDate(text(line, 'BILL_CREATE_DATE'));
        return {
          name: text(line, 'style_name', 'clothing_id'),
          difference: difference > 0 ? `+${difference}` : difference,
          look: difference < 0 ? 'sp-ye-red' : '',
          time: time ? Dates.format(time, 'yyyy/MM/dd HH:mm') : '',
        };
      },
    });
  },
});
