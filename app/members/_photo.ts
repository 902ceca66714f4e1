import { VekApiUI, VekUploader } from 'core';

/** Where the server keeps the local files that it has got: a second try doesn't send them again. */
const stored = new Map<string, string>();

/** The stored path of a member's photo, or undefined when it can't be uploaded, which is shown. */
export async function doUpload(file: string, failure = '上传头像失败'): Promise<string | undefined> {
  if (!stored.has(file)) {
    const [item] = await VekUploader.uploadVip(file, (isStored, msg) => isStored || VekApiUI.showToast(msg || failure));
    if (item?.imgUrl) stored.set(file, item.imgUrl);
  }
  return stored.get(file);
}
