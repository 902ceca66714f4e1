/*
 * Lists the notices of the signed-in user, ten to a page, with the whole text already in each row.
 * Tapping a row therefore needs no further request: it only hands the row's summary to
 * onSlideIcoClick.
 */
import { definePage, onSlideIcoClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, richText, text } from 'kit';

/** The company's notices, which can be read in the list itself. */
definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id } = VekApi.getLoginUser();
    list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryNoticeService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ user_id, pageindex, pagesize }),
      fields: (notice) => ({
        date: dayOf(text(notice, 'crDate')),
        body: richText(text(notice, 'newContent'), 'uri'),
      }),
    });
  },

  onShowNewCon: (_: ServerRecord, summary: HTMLElement) => onSlideIcoClick(summary),
});
