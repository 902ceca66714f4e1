import { $, definePage, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, mediaGrid, mediaOf, record, request, rowsOf, text } from 'kit';
import { pathsIn } from '../../../shared/paths';
import { storeCard } from '../../../shared/storeCard';
import { clocksOf } from '../../_clocks';

const { id, closePreWin, preWin } = device.page.params;

const countOf = (paths: string) => (paths ? paths.split(',').length : 0);

/** A report that was handed in: the store, the inspector, and what she found. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // After the report was handed in, there is nothing left to do in the window that opened this page.
    if (String(closePreWin) === 'true' && preWin) device.windows.close(preWin);
    record({
      service: page.load,
      fields: (report) => ({
        ...clocksOf(report, ''),
        store: storeCard(report, { canCall: true }),
        day: dayOf(text(report, 'end_date')),
      }),
    });
  },

  /** The reply has the items beside the record. They are drawn below it. */
  async load(): Promise<RequestResult> {
    const result = await request('keloBrelService.serviceCkdepot.VqCheckDeportDetailsQueryService', { id });
    if (!result.success) return { ...result, msg: result.msg || '获取巡店报告详情失败' };
    page.showItems(rowsOf(Vek.getVal(result, 'list', '1')));
    return result;
  },

  showItems(items: ServerRecord[]) {
    $('.items-card').removeClass('dn');
    const place = draw('.items', 'item', items, (item, at) => {
      const [photos, videos] = [pathsIn(item, 'picPath_Array'), pathsIn(item, 'videoPath_Array')];
      return { Index: at + 1, photonum: countOf(photos), videonum: countOf(videos), media: mediaGrid(mediaOf(photos, videos)) };
    });
    if (!items.length) place.html('<div class="nodata">暂无数据</div>');
  },
});
