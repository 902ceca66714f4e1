import { $, definePage, VekApiUI } from 'core';
import { type Media, type MediaField, mediaField, oneAtATime, save } from 'kit';
import { finish, send, track } from '../../../../../stock/shared/changes';
import { offerRetry } from '../../../../_loading';
import { ownId } from '../../../../_user';
import { askForPhotos, p0670_id, tickets } from '../../../_receipt';

let photos: MediaField;

/** Whether the server has the list of photos that is shown, once the last saving has ended. */
let isSaved = Promise.resolve(true);

const pathsShown = () => photos.stored().map(({ path }) => path);

async function sendList(): Promise<boolean> {
  const paths = pathsShown();
  const params = { p0670_id, photo_url: paths.join(), user_id: ownId() };
  const service = `${tickets}.InsertPeceipitService`;
  if (await send({ service, params, failed: '单个保存失败' })) return true;
  const { success, data } = await askForPhotos();
  const isRemovalAlone = paths.every((path) => data.photos.some((photo) => photo.path === path));
  if (!success || !isRemovalAlone) return false;
  // Photos that were added or removed since would be lost if the server's list were shown.
  await photos.settled();
  if (pathsShown().join() !== paths.join()) return false;
  // The server still has the photo that was removed here, so it is shown again: the clerk must not believe it gone.
  page.showPhotos(data.photos);
  return true;
}

/** Each saving sends the whole list, so none may overtake another. */
const saveList = () => (isSaved = track(isSaved.then(sendList)));

/** Saves the list once more if the last try has failed. */
const saveRest = async () => (await isSaved) || saveList();

async function submit(): Promise<void> {
  // A submit closes the bill for good, with the photos that the server has. So all of them have to be saved first.
  if (!(await photos.settled()) || !(await saveRest())) return;
  VekApiUI.loader.show();
  const { success, msg, data } = await askForPhotos();
  if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
  if (!data.photos.length) return void VekApiUI.showToast('请先上传图片后,再提交');
  const question = { title: '', text: '提交后不能再更改,确定要提交吗?', buttons: ['取消', '确定'] };
  if ((await device.dialogs.confirm(question)) !== 2) return;
  await save({
    service: `${tickets}.UpdatePeceipitStateService`,
    params: { p0670_id, state: 1 },
    close: true,
    // Only the list of bills tells whether the photos were handed in. If so, nothing can be changed here, and the page closes.
    unsure() {
      void VekApiUI.showToast('没有收到答复，请在列表中核对是否已提交');
      VekApiUI.answer(true);
      device.windows.close();
    },
  });
}

/** The photos of one bill's receipt. Every change is saved at once, but they can be handed in only once. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.loadPhotos();
  },

  /** Nothing can be changed before the photos are read: the first new one would replace them all. */
  async loadPhotos() {
    VekApiUI.loader.show();
    const { success, data } = await askForPhotos();
    if (!success) return offerRetry('#photos', '获取小票照片失败，点击重试', page.loadPhotos);
    page.showPhotos(data.photos);
    $('.foot-bar .btn').prop('disabled', false);
  },

  showPhotos(media: Media[]) {
    $('#photos').empty();
    photos = mediaField('#photos', { media, capture: { quality: 70 }, uploadsAtOnce: true, changed: saveList });
  },

  onSave: oneAtATime(submit),

  async onKeyBackCall() {
    const isUploading = photos?.count() > photos?.stored().length;
    const question = { msg: '照片还在上传，返回后不会保存。仍要返回吗？', sureText: '返回' };
    if (isUploading && !(await VekApiUI.confirmPop(question))) return false;
    void track(saveRest());
    const isDone = await finish();
    if (isDone) VekApiUI.answer(true);
    return isDone;
  },
});
