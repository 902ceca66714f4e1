/*
 * Shows a clerk's shares for a chosen period, and leads from a share to its photo show or to its
 * readers. The markup is added on import, before `showShares` defines the page and its list. The
 * page that shows the readers comes from the caller, which lets several pages share this code.
 */
import { $, Brel, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';
import markup from './_history.html';

$(document.body).append(markup);

const photoShow = '0';
/** The date strip's code for a year, which stands for all time on this page. */
const allTime = '5';

/** Lists what the clerk has shared. `readers` is the page with the people who have read a shared item. */
export function showShares(readers: string): void {
  const page = definePage({
    ready() {
      VekApiUI.initLayout();
      $('.common-date-types [val="6"]').remove();
      $('.common-date-types [val="5"]').text('不限');
      Brel.on('CommonTabClick', page.showPeriod);
      page.showPeriod();
      const { USERID: clerk_id, DEPARTID: depot_id } = VekApi.getLoginUser();
      list({
        service: 'keloBrelService.service.shareRecord.QueryInfoShareListByContentService',
        pageSize: 10,
        // For all time both dates go out empty, whatever the strip holds; otherwise its start and
        // end are sent.
        query: ({ page: pageindex, size: pagesize, search: query_search, dates }) => ({
          pageindex,
          pagesize,
          depot_id,
          query_search,
          beg_date: dates.type === allTime ? '' : dates.start,
          end_date: dates.type === allTime ? '' : dates.end,
          clerk_id,
        }),
        // Compared as text, so a `content_type` of 0 and one of '0' both count.
        fields: (share) => ({ isPhotoShow: text(share, 'content_type') === photoShow }),
      });
    },

    showPeriod() {
      // For other periods the strip's own text stays.
      if (VekApiUI._d_chooseDateType === allTime) $('.date-types-txt').text('不限 ~ 至今');
    },

    onOpDetails(share: ServerRecord) {
      const params = { title: '分享详情', content: 'html/user/photoshow', photoshow_id: text(share, 'photoshow_id') };
      VekApiUI.openWindow('base', 'photoshowInfo', params);
    },

    toDetails(share: ServerRecord) {
      VekApiUI.openWindow('base', 'shop_share_details', {
        title: '分享阅读记录',
        content: readers,
        content_id: text(share, 'content_id'),
        clerk_id: text(share, 'clerk_id'),
      });
    },
  });
}
