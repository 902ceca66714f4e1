import { Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { listPhotos, pathOf, photoAdder } from '../../../_album';
import { vip_id } from '../../../_member';

let photos: ReturnType<typeof listPhotos>;

function timeOf(photo: ServerRecord): string {
  const time = VekApi.getDate(text(photo, 'd0214_create_date'));
  return time ? Dates.format(time, 'yyyy-MM-dd HH:mm') : '';
}

/** All photos of a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    photos = listPhotos('.album', () => {});
    VekApiUI.addEventCallback('reFreshPhotoList', photos.reload);
  },

  onAddBtn: photoAdder(() => photos.refresh()),

  openPhoto(photo: ServerRecord) {
    const all = photos.records();
    const datas = all.map((one) => ({
      id: text(one, 'd0214_id'),
      create_time: timeOf(one),
      url: VekApi.getImageUrl(pathOf(one), 'vip'),
    }));
    const browser_op = {
      zoomEnabled: true,
      placeholderImg: '',
      bgColor: '#000',
      activeIndex: all.indexOf(photo),
      images: datas.map(({ url }) => url),
    };
    VekApiUI.openWindow('html/vip/photo_detail/photo_browser', 'photo_browser', {
      browser_op,
      datas,
      showShare: false,
      vip_id,
    });
  },
});
