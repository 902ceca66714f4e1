import { chooseSKUToPos, isStoreUser, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** Lets the person choose a size of this style for the store's open bill. */
export function addToBill(goods?: ServerRecord): void {
  if (!isStoreUser()) return void VekApiUI.showToast('只有店铺的账号可以收银');
  const [style_id, stylever_id] = [text(goods, 'STYLE_ID'), text(goods, 'STYLEVER_ID')];
  if (style_id && stylever_id) void chooseSKUToPos(style_id, stylever_id);
}
