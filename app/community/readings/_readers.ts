/*
 * Lists the people who opened a shared item, and loads a person's reading times when the row is
 * tapped. `content_id` and `clerk_id` come from the opener and go with both requests. `showPanels`
 * decides whether to load, and `loadReads` fills the panel with the times, a note that there are
 * none, or a failure that can be retried.
 */
import { $, definePage, onSlideIcoClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, list, request, rowsOf, text } from 'kit';
import markup from './_readers.html';

$(document.body).append(markup);

const { content_id, clerk_id } = device.page.params;
const topic = 'keloBrelService.service.shareRecord';

/** The times at which each person has read the shared item, by person. They are loaded when a row is opened. */
const reads = new Map<string, ServerRecord[]>();
const idOf = (reader: ServerRecord) => text(reader, 'open_id');

/** Lists the people who have read what a clerk shared. Pages import `_readers.css`. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: `${topic}.QueryInfoShareReadPeopleListService`,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search: query_search }) => ({
        pageindex,
        pagesize,
        depot_id: VekApi.getLoginUser().DEPARTID,
        content_id,
        clerk_id,
        query_search,
      }),
      fields: (reader) => ({
        isVip: text(reader, 'VIP_ID') ? 1 : 0,
        name: text(reader, 'vip_name', 'nick_name') || '微信用户',
        card: text(reader, 'viptype_name') || '会员',
      }),
    });
  },

  async showPanels(reader: ServerRecord, row: HTMLElement) {
    // The panel starts to slide before the request, and is awaited only at the end, so neither
    // holds up the other.
    const opened = onSlideIcoClick(row);
    const place = $(row).closest('.reader').find('.reads');
    // An empty history doesn't count as known, so it is asked for again at the next tap. The
    // loading mark keeps quick taps from sending a second request.
    if (!reads.get(idOf(reader))?.length && !place.find('.loading').length) await page.loadReads(reader, place);
    await opened;
  },

  async loadReads(reader: ServerRecord, place: JQuery) {
    // This must stand before the request, as `showPanels` looks for the mark.
    place.html('<div class="load-more loading">正在加载</div>');
    const service = `${topic}.QueryInfoShareReadPeopleItemHistoryService`;
    const { success, msg, data } = await request(service, { content_id, clerk_id, open_id: idOf(reader) });
    if (!success) {
      const again = () => page.loadReads(reader, place);
      return void place.empty().append(failureBlock('load-more', { msg }, again));
    }
    reads.set(idOf(reader), rowsOf(data));
    draw(place, 'read', rowsOf(data));
    if (!rowsOf(data).length) place.html('<div class="load-more">暂无数据</div>');
  },

  toVipDetail(reader: ServerRecord) {
    VekApiUI.openWindow('base', 'vipDetailWin', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id: text(reader, 'VIP_ID'),
      concern: text(reader, 'concern'),
      isShowBtns: false,
    });
  },
});
