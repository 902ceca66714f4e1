import { VekApiUI, VekUploader } from 'core';
import { keepOpen } from 'kit';

/** Where the server keeps the local files that it has got: a second try doesn't send them again. */
const stored = new Map<string, string>();

/** The stored path of a member's photo, or undefined when it can't be uploaded, which is shown. */
export async function doUpload(file: string, failure = '上传头像失败'): Promise<string | undefined> {
  if (!stored.has(file)) {
    const tell = (isStored: boolean, msg: string) => isStored || VekApiUI.showToast(msg || failure);
    const [item] = await keepOpen(() => VekUploader.uploadVip(file, tell));
    if (item?.imgUrl) stored.set(file, item.imgUrl);
  }
  return stored.get(file);
}
