import { $, definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, list, type List, mediaGrid, mediaOf, onPull, text } from 'kit';

const depotId = text(device.page.params, 'department_id');
let questions: List<ServerRecord>;

/** If the server sends no state at all, the question may have a result. An empty state means that there is none. */
const isMended = (question: ServerRecord) => !['', '0'].includes(String(Vek.getVal(question, 'STATE', '1') ?? '1'));

const fields = (question: ServerRecord) => {
  const of = (name: string) => text(question, name);
  return {
    stateTag: of('STATE_VALUE') && html`<i class="tag ${of('STATE') === '1' ? 'success' : 'danger'}">${of('STATE_VALUE')}</i>`,
    media: mediaGrid(mediaOf(of('IMG_URLS'), of('VIDEO_URLS')), { limit: 18 }),
    day: dayOf(of('CHECK_DATE')),
    hasResult: isMended(question),
    changeMedia: mediaGrid(mediaOf(of('CHANGE_IMGS'), of('CHANGE_VIDEOS')), { limit: 18 }),
    changeDay: dayOf(of('CHANGE_CHECK_DATE')),
  };
};

/** The problems that were reported in a store, with their photos and what was done about them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    questions = list({
      service: 'mira-service-mobile/api/mobile/checkdepot/page/query/question',
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, search: keyword }) => ({ pageIndex, pageSize, depotId, keyword }),
      fields,
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('backRefresh', page.refresh);
  },

  refresh() {
    $('.ipt').val('').trigger('input');
    questions.reload();
  },

  doSearch() {
    $('.ipt').val((_, typed) => typed.trim().toUpperCase());
    questions.reload();
  },
});
