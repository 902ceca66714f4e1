import { Dates, definePage, VekApiUI } from 'core';
import { answer, answersAs, close, openPopUp } from '../../_opener';
import { fileName } from '../../_pictures';

const { imgUrl } = device.page.params;
/** Width and height of the photo. No page shows it larger. */
const sidePixels = 600;
answersAs('onSaveClipImage');

/** Lets the user cut a square out of a picture. The phone shows the picture; this page keeps what was cut out. */
export const page = definePage({
  async ready() {
    openPopUp();
    if (!imgUrl || typeof imgUrl !== 'string') return page.fail('图片地址不能为空');
    const cut = await device.media.crop({ path: imgUrl, width: sidePixels, height: sidePixels });
    if (!cut.ok) return cut.cancelled ? close() : page.fail('截取图片失败');
    const path = `fs://picture/${Dates.format(new Date(), 'yyyy-MM-dd')}-${fileName(imgUrl)}`;
    const kept = await device.files.copy(cut.path, path);
    if (!kept.ok) return page.fail('截取图片失败');
    // The photo is changed even if the album doesn't take a copy.
    await device.media.saveToAlbum(path);
    answer(path);
  },

  fail(message: string) {
    void VekApiUI.showToast(message);
    close();
  },
});
