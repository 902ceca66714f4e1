import { $, definePage, VekApiUI } from 'core';
import { showPictures, toggleBar } from '../../../../../pickers/shared/pictures';
import { deletePhoto } from '../../../_album';

const { browser_op, datas = [] } = device.page.params;
let pictures: ReturnType<typeof showPictures>;

/** A member's photos over the whole screen, each with the time when it was added. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ initHead: true, statusBarStyle: 'dark' });
    VekApiUI.setKeyBack(page.doKeyBack);
    pictures = showPictures(browser_op?.images ?? [], Number(browser_op?.activeIndex) || 0, {
      shown: (index) => void $('.time').text(datas[index]?.create_time ?? ''),
      tapped: toggleBar,
    });
  },

  doKeyBack: () => device.windows.close(),

  async doDelete() {
    const id = datas[pictures.activeIndex]?.id;
    if (!id || !(await deletePhoto(id))) return;
    VekApiUI.sendEvent('reFreshPhotoList');
    page.doKeyBack();
  },
});
