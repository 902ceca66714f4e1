import { getPhoto, type ServerRecord } from 'core';
import { list, type List, oneAtATime, rowsOf, save, text, worded } from 'kit';
import { doUpload } from '../_photo';
import { vip_id } from './_member';

const services = 'com.kelo.app.service.vip';

const all = { service: `${services}.GetVipPhotoDaoService`, params: { vip_id } };

export const pathOf = (photo: ServerRecord): string => text(photo, 'vip_photo_url');

/** True after a photo was added. A reply without any photos must then be wrong, so the shown photos stay. */
let hasAdded = false;

/** Lists the member's photos. `loaded` may lay them out in its own way. */
export function listPhotos(at: string, loaded: (place: HTMLElement) => void): List {
  const photos: List = list({
    at,
    row: 'photo',
    service: worded(all.service, '查询会员相册失败'),
    query: all.params,
    rows(result) {
      const found = rowsOf(result).filter(pathOf);
      const isWrong = hasAdded && !found.length;
      hasAdded = false;
      return isWrong ? photos.records() : found;
    },
    empty: '暂无相片',
    loaded: ({ list: place }) => loaded(place),
  });
  return photos;
}

/** Takes a photo or lets one be chosen, and adds it. */
export const photoAdder = (done: () => void) =>
  oneAtATime(async () => {
    const taken = await getPhoto({ quality: 50 });
    const vip_photo_url = taken && (await doUpload(taken.path, '上传相片失败'));
    if (!vip_photo_url) return;
    const params = { vip_id, vip_photo_url };
    const saved = await save({
      service: `${services}.AddPhotoDaoService`,
      params,
      failed: '新增会员相片失败',
      lookUp: { ...all, proof: vip_photo_url },
    });
    if (!saved) return;
    hasAdded = true;
    done();
  });

/** Deletes a photo after the clerk has confirmed it. */
export const deletePhoto = (d0214_id: string) =>
  save({
    service: 'keloBrelService.service.vip.GetVipPhotoGroupDelService',
    params: { vip_id, d0214_id },
    confirm: '确定要删除该相片？',
    failed: '删除会员相片失败',
  });
