import { $, Dates, definePage, loadImageUrl, Vek, VekApi, VekApiUI } from 'core';
import { list, mediaGrid, mediaOf, text } from 'kit';
import { pathsIn } from '../../../shared/paths';
import { storeCard } from '../../../shared/storeCard';

const { depotInfo, closePreWin, preWin, ...params } = device.page.params;

/** What a store's manager wrote, month by month. Without `depotInfo` it is the user's own store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (Vek.isObject(depotInfo))
      loadImageUrl(
        $('.store')
          .removeClass('dn')
          .html(storeCard(depotInfo, { canCall: true })),
      );
    const depotId = text(params, 'depot_id');
    const whose = depotId ? { depotId } : { userId: VekApi.getLoginUser().USERID };
    list({
      service: 'keloBrelService.service_ckdepot.QueryVqDepotMgrRptService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, ...whose }),
      fields(summary) {
        const date = Dates.getDate(text(summary, 'RPT_DATE'));
        return {
          month: date && Dates.format(date, 'M'),
          day: date && Dates.format(date, 'M-d'),
          photos: mediaGrid(mediaOf(pathsIn(summary, 'IMAGES'))),
        };
      },
    });
    // After writing a summary, the user doesn't come back to the form.
    if (String(closePreWin) === 'true' && preWin) device.windows.close(preWin);
  },
});
