/*
 * Lists the store's acquisition schemes page by page, searches them by name and opens one in its
 * own window. Searching and clearing both reload the list, whose query reads the search text anew.
 */
import { $, definePage, resetInput, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { describeScheme } from '../../../_scheme';
import { depotId, path } from '../../../_services';

let schemes: List<ServerRecord>;

/** The schemes by which clerks win new members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    schemes = list({
      service: (params) => VekApi.microservice(`${path}/query/page/${depotId}/${params.pageIndex}/15`, params),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        method_type: 'GET',
        strsearch: search.trim(),
      }),
      fields: describeScheme,
    });
    // The detail page sends this event after a share has been counted.
    VekApiUI.addEventCallback('refresh', () => schemes.refresh());
  },

  doSearch(key?: unknown) {
    const box = $('.input-con .ipt');
    // A text given as key replaces what is in the box; any other argument is ignored.
    if (typeof key === 'string' && key) box.val(key);
    if (!String(box.val()).trim()) return void VekApiUI.showToast('请输入有效的关键词');
    schemes.reload();
  },

  /** Nobody starts a search for nothing, so clearing the search box shows all schemes again. */
  clearSearch(icon: HTMLElement) {
    resetInput(icon);
    schemes.reload();
  },

  // date has the form "begin~end", which the detail page splits again for its query.
  through: (scheme: ServerRecord) =>
    VekApiUI.openWindow('base', 'vip_new_detail', {
      title: text(scheme, 'scheme_name'),
      content: 'html/vip/pull/vip_new_detail',
      scheme_id: text(scheme, 'scheme_id'),
      date: describeScheme(scheme).datePeriod,
    }),
});
