/*
 * Draws the carousel and opens what a picture refers to. A picture of type 6 goes to the notices,
 * which add the full record if they have listed it; for other types a lookup names the window and
 * its parameters.
 */
import {
  $, createRows, definePage, findSlideTarget, loadImageUrl, startCarousel, Vek, VekApi, VekApiUI, type ServerRecord,
} from 'core';
import { notices } from './_notices';

const read = (record: unknown, name: string) => Vek.getVal(record, name, '1') ?? '';

/** What the company wants to be seen. */
export const slides = definePage({
  async loadSlides() {
    const { DEPARTID: depotId } = VekApi.getLoginUser();
    const { success, data, msg } = await VekApi.microservice('mira-service-mobile/api/mobile/carousel/query/carousel', { depotId });
    if (success) {
      // A picture without REF_ID refers to nothing that could be opened, so it is left out.
      const rows: ServerRecord[] = [data].flat().filter((row) => read(row, 'REF_ID'));
      const pictures = createRows(VekApiUI.getTemplateByID('slide'), rows, (row) => (
        { kind: String(read(row, 'type')) === '4' ? 'attachment' : read(row, 'IMG_TYPE') }));
      startCarousel('.slides', pictures, 8000, true);
      loadImageUrl(pictures);
    } else {
      void VekApiUI.showToast(msg);
    }
    // Looks at the page and not at the answer: after a failed reload, pictures drawn earlier stay
    // visible.
    $('.slides').toggleClass('dn', !$('.slide').length);
  },

  async openSlide(row: ServerRecord) {
    const [type, id] = [read(row, 'type'), read(row, 'REF_ID')];
    // Without a url, openNotice takes its way to the detail page.
    if (String(type) === '6') return notices.openNotice({ newId: id, newTitle: '公司公告' });
    const target = await findSlideTarget(type, id);
    if (!target) return;
    const [name, title, content, params] = target;
    VekApiUI.openWindow('base', name, { title, content, ...params });
  },
});
