import { $, html, loadImageUrl, type LoginUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

/** The present login. It may be another user's than when the page was opened. */
export const me = (): LoginUser => VekApi.getLoginUser();

/** Changes the stored user, unless another user than `userId` has logged in meanwhile. */
export function remember(userId: string | undefined, change: Partial<LoginUser>): void {
  if (userId === me().USERID) VekApi.getLoginUser({ ...me(), ...change });
}

/** The next start logs in with the password that the phone keeps, so a change of the user's own password has to be kept too. */
export async function rememberPassword(userId: string | undefined, password: string): Promise<void> {
  const { USERID, _usercode } = me();
  if (_usercode && String(userId) === String(USERID)) await VekApi.keepPassword(_usercode, password);
}

/** Keeps the login under its new name after the user has changed it. Otherwise the next start would use the old name. */
export async function renameLogin(usercode: string): Promise<void> {
  const { USERID, _usercode } = me();
  if (!usercode || usercode === _usercode) return;
  const password = await VekApi.getPassword();
  remember(USERID, { _usercode: usercode });
  if (!password) return;
  await VekApi.keepPassword(usercode, password);
  await device.secrets.remove(`password:${_usercode}`);
}

/** Shows a photo from the file server or from this phone in the page's `user-img`. The sex decides on the placeholder. */
export function showPhoto(path: string, sex = ''): void {
  const picture = $('.user-img').attr({ loadsrc: path, sex, isload: '0', err_count: '0' });
  loadImageUrl(picture);
}

/** Shows a person in the page's `person-card`: a clerk of the list, a user's record, or the logged-in user. */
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

/** Updates the clerk list, if this page was opened from there. "0" means that a clerk on duty has changed, "2" any clerk. */
export function tellList(which: '0' | '2'): void {
  const { preWin, preFrame } = device.page.params;
  VekApiUI.sendEvent('onRefreshClerk', which, preWin, preFrame);
}
