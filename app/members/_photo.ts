import { VekApiUI, VekUploader } from 'core';
import { keepOpen } from 'kit';

/** Where the server keeps each local file that was uploaded. A second try doesn't upload the file again. */
const stored = new Map<string, string>();

/** Uploads a member's photo and answers its path on the server. After a failure, which is shown, the answer is undefined. */
export async function doUpload(file: string, failure = '上传头像失败'): Promise<string | undefined> {
  if (!stored.has(file)) {
    const tell = (isStored: boolean, msg: string) => isStored || VekApiUI.showToast(msg || failure);
    const [item] = await keepOpen(() => VekUploader.uploadVip(file, tell), { mustEnd: true });
    if (item?.imgUrl) stored.set(file, item.imgUrl);
  }
  return stored.get(file);
}
