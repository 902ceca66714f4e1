/*
 * Loads the staff of the signed-in user's store and offers them as the choices of a list editor.
 * The editor gets them from `loadStaff`, which fills one list for the whole page through `ask`, so
 * several rows and an early call at page start share the result.
 */
import { VekApi, VekApiUI } from 'core';
import { request, rowsOf, text } from 'kit';
import { type Editor, type FieldValue, listEditor } from '../shared/fieldRows';
import { plans } from './_plans';

let personDataArray: FieldValue[] = [];
let asked: Promise<FieldValue[]> | undefined;

async function ask(): Promise<FieldValue[]> {
  const { DEPARTID: depot_id } = VekApi.getLoginUser();
  const { success, msg, data } = await request(`${plans}.TochPlanShoppingQueryService`, { depot_id });
  // Records without a `user_id` are dropped, since the id is the value that a row stores. If that
  // leaves nobody, the clerk is told as after a failure.
  const staff = success ? rowsOf(data).filter((user) => text(user, 'user_id')) : [];
  if (!success) void VekApiUI.showToast(msg || '获取人员信息失败');
  else if (!staff.length) void VekApiUI.showToast('获取人员信息失败', 1000);
  return staff.map((user) => ({ value: text(user, 'user_id'), shown: text(user, 'user_name', 'user_id') }));
}

/** The store's staff. An empty answer isn't kept, so the next call asks again. Calls at the same time share one request. */
export async function loadStaff(): Promise<FieldValue[]> {
  // `ask` turns an unsuccessful answer into an empty list, and clearing `asked` at the end lets a
  // later call try again.
  if (!personDataArray.length) personDataArray = await (asked ??= ask().finally(() => (asked = undefined)));
  return personDataArray;
}

const choose = listEditor(loadStaff);

export const staffEditor: Editor = (label, value) => {
  if (!personDataArray.length) VekApiUI.loader.show();
  return choose(label, value);
};
