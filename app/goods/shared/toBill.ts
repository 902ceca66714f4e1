import { isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { idsOf } from './goodsRow';

/** Lets the clerk choose a size of this style colour for the store's open bill. */
export function addToBill(goods?: ServerRecord): void {
  if (!isStoreUser()) return void VekApiUI.showToast('只有店铺的账号可以收银');
  const { style_id, stylever_id, color_id } = idsOf(goods ?? {});
  const department_id = VekApi.getLoginUser().DEPARTID;
  if (style_id && stylever_id) void VekApiUI.chooseClothingToPos({ style_id, stylever_id, color_id, department_id });
}
