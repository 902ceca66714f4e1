/*
 * Loads the carousel for the user's store, draws it, and opens the page behind a tapped picture.
 * Rows without `REF_ID` are dropped before drawing, since a tap passes that id on.
 */
import { $, createRows, definePage, loadImageUrl, VekApi, VekApiUI, type ServerRecord } from 'core';
import { rowsOf, startCarousel, text } from 'kit';
import { findSlideTarget } from '../shared/slideTargets';
import { notices } from './_notices';

const forumPost = '4';
const companyNotice = '6';

/** The carousel with the company's pictures. */
export const slides = definePage({
  async getIndexBrowers() {
    const { DEPARTID: depotId } = VekApi.getLoginUser();
    const { success, unanswered, data, msg } = await VekApi.microservice(
      'mira-service-mobile/api/mobile/carousel/query/carousel',
      {
        depotId,
      },
    );
    if (success) slides.setBrowser(rowsOf(data).filter((row) => text(row, 'REF_ID')));
    else if (unanswered) void VekApiUI.showToast(msg);
    else void device.dialogs.alert({ text: msg });
    // Counts the slides on the page, not the rows of this answer, so pictures drawn earlier stay
    // visible when a reload fails.
    $('.slides').toggleClass('dn', !$('.slide').length);
  },

  setBrowser(rows: ServerRecord[]) {
    const pictures = createRows(VekApiUI.getTemplateByID('slide'), rows, (row) => ({
      kind: text(row, 'type') === forumPost ? 'attachment' : text(row, 'IMG_TYPE'),
    }));
    startCarousel('.slides', pictures, 8000, true);
    loadImageUrl(pictures);
  },

  async openSlide(row: ServerRecord) {
    const [type, id] = [text(row, 'type'), text(row, 'REF_ID')];
    // Notices must branch off before `findSlideTarget`, whose table has a '6' too: only
    // `onNewClick` adds the record from the loaded list.
    if (type === companyNotice) return notices.onNewClick({ newId: id, newTitle: '公司公告' });
    const target = await findSlideTarget(type, id);
    if (!target) return;
    const [name, title, content, params] = target;
    VekApiUI.openWindow('base', name, { title, content, ...params });
  },
});
