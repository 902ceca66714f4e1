import { $, definePage, getServerQrImg, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, number, oneAtATime, save, text } from 'kit';
import { me, remember, renameLogin, tellList } from '../../_person';
import { logOut, openOption, optionOf } from '../../account/_settings';
import { Check, passes, type Rule } from '../../profile/_checks';
import { Field, must } from '../../profile/_fields';
import { createPhoto, ownPhotoWords } from '../../profile/_photo';
import { bringUpToDate, readUser } from '../../profile/_record';
import { drawRows, fillRows, gather, onClerkRowClick, refill, settle } from '../../profile/_rows';
import { saveOwnPhoto } from '../../shared/ownCard';

const photo = createPhoto(ownPhotoWords);

let clerk: ServerRecord | undefined;
/** The row with the name that the user logs in by: her mobile number or her code. */
let loginRow: string | undefined;

/** The user's photo and login. Staff of a store can also change their record. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    photo.showStored(text(me(), 'USERPHOTO'), text(me(), 'USER_SEX'));
    $('.user-name').text(text(me(), 'USERNAME'));
    if (!isStoreUser()) return;
    page.drawForm();
    clerk = await page.getClerkInfo();
    if (!clerk) return;
    loginRow = ['user_mobile', 'user_code'].find((name) => text(clerk, name) === me()._usercode);
    refill(() => page.showRecord(clerk!));
    $('.own-record').removeClass('dn');
  },

  drawForm: () =>
    drawRows(
      [must(Field.name), Field.sex('1', '2', '0'), Field.mobile, Field.birthday, Field.identity],
      [must(Field.code), Field.jobNo, Field.shift, Field.hired, Field.remark],
    ),

  showRecord(record: ServerRecord) {
    page.setClerkInfo(record);
    if (!photo.isNew()) photo.showStored(text(record, 'user_img'), text(record, 'user_sex'));
  },

  getClerkInfo: () => readUser(me().USERID),
  setClerkInfo: fillRows,
  onClerkRowClick,

  getModifyClerkInfos(): Record<string, string> {
    const values = gather();
    return { ...values, user_jobno: values.user_jobno.toUpperCase() };
  },

  checks: (): Rule[] => [Check.given('user_name'), Check.given('user_code'), Check.distinctNumbers, Check.identity],
  saveService: (): string => 'keloBrelService.service.user.UpdatebyWfUserService',
  tellHome: () => VekApiUI.sendEvent('onClerkInfoChanged'),

  onModify: oneAtATime(async (): Promise<void> => {
    if (!(await passes(page.getModifyClerkInfos(), page.checks())) || !(await bringUpToDate(page.showRecord))) return;
    const values = page.getModifyClerkInfos();
    // A photo that can't be uploaded doesn't hold back the rest of the record.
    const user_img = (await photo.upload()) ?? photo.stored();
    const params = { ...values, user_img, user_id: me().USERID };
    const texts = { done: '修改成功', failed: '修改信息失败' };
    if (!(await save({ service: page.saveService(), params, ...texts, repeatable: true }))) return;
    settle();
    photo.showStored(user_img, values.user_sex);
    $('.user-name').text(values.user_name);
    remember(params.user_id, { USERNAME: values.user_name, USERPHOTO: user_img });
    if (loginRow) await renameLogin(values[loginRow]!);
    page.tellHome();
    tellList('0');
  }),

  /** Chooses a photo. Users without a record have no save button, so their photo is saved at once. */
  async showOptions() {
    if (!(await photo.choose()) || isStoreUser()) return;
    const path = await photo.upload();
    const isSaved = path && (await saveOwnPhoto(path));
    photo.showStored(text(me(), 'USERPHOTO'));
    if (isSaved) void VekApiUI.showToast('修改头像成功', 1000);
  },

  onOptionItem: (_: unknown, row: HTMLElement) => openOption(row, optionOf(row) === 'editpass' ? { clerk } : {}),

  async toShowUserCode() {
    const link = await covered(VekApi.getUserQrcode());
    if (!link) return;
    if (!link.Url) return void VekApiUI.showToast('获取二维码失败');
    VekApiUI.openWindow('base', 'userVipCode', {
      title: '我的二维码',
      content: 'html/user/user_vip_code',
      code_url: link.Url,
      expire_seconds: number(link, 'expire_seconds'),
      ...page.codeExtras(link.Url),
    });
  },

  /** The buttons on the page with the QR code. In two editions the server draws the code. */
  codeExtras: (link: string): object => ({
    ...(['ruvo', 'wum'].includes(VekApi.appConfig().channel ?? '') && { imagUrl: getServerQrImg(link) }),
    showShare: true,
    hideCopy: true,
    rightBtnIcon: [{ icon: 'icon-f410', val: 'save' }],
  }),

  exit: () => logOut(2000),
});
