import { $, definePage, VekApiUI } from 'core';
import { oneAtATime, save, text } from 'kit';
import { me, rememberPassword } from '../_person';
import { createPhoto, ownPhotoWords } from '../profile/_photo';
import { saveOwnPhoto } from '../shared/ownCard';

const photo = createPhoto(ownPhotoWords);

async function savePassword(user_password: string): Promise<boolean> {
  const user_id = me().USERID;
  const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserPassword';
  const params = { user_id, user_password };
  if (!(await save({ service, params, failed: '修改密码失败', repeatable: true }))) return false;
  // The new password is valid from now on, even if saving the photo fails.
  await rememberPassword(user_id, user_password);
  return true;
}

/** Changes the user's photo and password together. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    photo.showStored(text(me(), 'USERPHOTO'));
  },

  changePhoto: photo.choose,

  saveInfo: oneAtATime(async () => {
    const password = String($('#password').val());
    if (!password && !photo.isNew()) return;
    const path = await photo.upload();
    if (path === undefined) return;
    if (password && !(await savePassword(password))) return;
    if (photo.isNew() && !(await saveOwnPhoto(path))) return;
    void VekApiUI.showToast('修改成功');
    device.windows.close();
  }),
});
