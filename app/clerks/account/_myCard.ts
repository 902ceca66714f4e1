// The card at the head of the user's own page.
import { $, askRoles, Brel, doImageClip, getPhoto, isStoreUser, roleAs, type ServerRecord, VekApi } from 'core';
import { number, rowsOf, text } from 'kit';
import { me, remember, showPhoto } from '../_person';
import { uploadOwnPhoto } from '../shared/ownCard';

const show = (selector: string, words: string) => $(selector).text(words).toggleClass('dn', !words);

let shownPhoto: string | undefined;

export function showOwnPhoto(): void {
  const photo = text(me(), 'USERPHOTO');
  if (photo !== shownPhoto) showPhoto(photo, text(me(), 'USER_SEX'));
  shownPhoto = photo;
}

/** Shows the user's role, and answers whether she manages the store. If she has several roles, the one in the store is shown. */
async function showRole(isStillHers: () => boolean): Promise<boolean> {
  const { success, data } = await askRoles(me().USERID);
  if (!success || !isStillHers()) return false;
  const manager = roleAs(data, 'store_manager');
  show('.user-role-name', text(manager ?? roleAs(data, 'store_clerk') ?? data[0], 'role_name'));
  return manager !== undefined;
}

async function showStore(): Promise<void> {
  const { USERID, DEPARTID, DEPOTINF } = me();
  if (!DEPOTINF && Number(DEPARTID)) {
    const store = await Brel.getDepotInfo(DEPARTID);
    if (store && DEPARTID === me().DEPARTID) remember(USERID, { DEPOTINF: store });
  }
  const [name, code] = ['DEPARTMENT_NAME', 'DEPARTMENT_USER_ID'].map((field) => text(me().DEPOTINF, field));
  const department = text(me(), 'USERTYPE') === '0' && text(me().ROLES?.[0], 'user_dept');
  show('.depot-name', department || (code ? `${name}(${code})` : name));
  show('.department_user_id', code);
}

function showGrade(extend: ServerRecord, all: ServerRecord): void {
  const isRead = Object.keys(all).length > 0;
  $('.retry').toggleClass('dn', isRead);
  $('.user-reward-val').text(isRead ? number(extend, 'REWARD_SUM') : '-');
  const name = text(extend, 'GRADE_NAME');
  const grades = rowsOf(VekApi.getVal(all, 'userGrade', '1'));
  const reached = grades.filter((grade) => text(grade, 'grade_name') === name && text(grade, 'change_time')).at(-1);
  show('.grade-name', name);
  show('.user-grade-level', text(reached, 'GRADE_LEVEL') && `LV${number(reached, 'GRADE_LEVEL')}`);
}

/** Shows the user's gold and grade. Other pages call this after gold was earned or spent. */
export function showGold(): void {
  const { USERID } = me();
  void Brel.user.getUserExtendInfos(USERID, (extend, all) => USERID === me().USERID && showGrade(extend, all));
}

/** Fills the card, and answers whether the user manages a store. */
export async function showCard(): Promise<boolean> {
  const { USERID, USERNAME = '', SESSIONKEY } = me();
  const isStillHers = () => USERID === me().USERID;
  $('.user-name').text(USERNAME);
  $('.user-code').toggleClass('dn', !isStoreUser());
  showOwnPhoto();
  if (!SESSIONKEY) return false;
  showGold();
  const isManager = await showRole(isStillHers);
  // Runs after `showRole`, because the roles also hold the department of head office staff.
  void showStore();
  return isManager;
}

export async function changePhoto(): Promise<void> {
  const photo = await getPhoto({ quality: 100, width: 320, height: 320 });
  const clipped = photo && (await doImageClip(photo.path));
  if (!clipped) return;
  await uploadOwnPhoto(clipped);
  showOwnPhoto();
}
