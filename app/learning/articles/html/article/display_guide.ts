import { definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { dayOf, list, text } from 'kit';

/** The guides for decorating shop windows and shelves. */
definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id } = VekApi.getLoginUser();
    list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryFashionService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ user_id, pageindex, pagesize }),
      fields: (guide) => ({
        // The server sends a single text or a list of texts.
        kinds: [Vek.getVal(guide, 'extensionList', '1') ?? ''].flat().join(),
        date: dayOf(text(guide, 'crDate')),
      }),
    });
  },

  onNewItem(guide: ServerRecord) {
    const new_id = text(guide, 'newId');
    if (!new_id) return;
    const title = text(guide, 'newTitle');
    VekApiUI.openWindow('base', 'display_detail', { title, content: 'html/article/display_detail', new_id });
  },
});
