import { $, html, loadImageUrl, type LoginUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

/** Who is logged in now, which may be somebody else than at the page's start. */
export const me = (): LoginUser => VekApi.getLoginUser();

/** Changes the stored user, unless somebody else has logged in since the server was asked about `userId`. */
export function remember(userId: string | undefined, change: Partial<LoginUser>): void {
  if (userId === me().USERID) VekApi.getLoginUser({ ...me(), ...change });
}

/** The next start logs in with the kept password, so it has to follow when the user's own was changed. */
export async function rememberPassword(userId: string | undefined, password: string): Promise<void> {
  const { USERID, _usercode } = me();
  if (_usercode && String(userId) === String(USERID)) await VekApi.keepPassword(_usercode, password);
}

/** Her login has another name by now. The next start has to sign in by that one, with the password that the phone keeps. */
export async function renameLogin(usercode: string): Promise<void> {
  const { USERID, _usercode } = me();
  if (!usercode || usercode === _usercode) return;
  const password = await VekApi.getPassword();
  remember(USERID, { _usercode: usercode });
  if (!password) return;
  await VekApi.keepPassword(usercode, password);
  await device.secrets.remove(`password:${_usercode}`);
}

/** Shows a photo of the file server or of this phone in the page's `user-img`. The sex chooses the placeholder. */
export function showPhoto(path: string, sex = ''): void {
  const picture = $('.user-img').attr({ loadsrc: path, sex, isload: '0', err_count: '0' });
  loadImageUrl(picture);
}

/** Says in the page's `person-card` whom it is about: a clerk of the list, a user's record, or who is logged in. */
export function showPerson(person: ServerRecord | undefined): void {
  if (!person) return;
  $('.person-card').html(html`<div class="card">
    <div class="row">
      <div class="row-pic person"><img class="user-img" img_type="user" alt=""></div>
      <div class="row-main">
        <div class="row-title">${text(person, 'CLERK_NAME', 'USER_NAME', 'USERNAME')}</div>
        <div class="row-line">${text(person, 'CLERK_MOBILE', 'USER_MOBILE')}</div>
      </div>
    </div>
  </div>`);
  showPhoto(text(person, 'CLERK_IMG', 'USER_IMG', 'USERPHOTO'), text(person, 'CLERK_SEX', 'USER_SEX'));
}

/** Tells the clerk list, where that has opened this page: "0" a clerk on duty has changed, "2" any. */
export function tellList(which: '0' | '2'): void {
  const { preWin, preFrame } = device.page.params;
  VekApiUI.sendEvent('onRefreshClerk', which, preWin, preFrame);
}
