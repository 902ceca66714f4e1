/*
 * Loads the courier companies of the user's store, lets the clerk choose one and opens the
 * tracking page for a parcel. The list from `loadCouriers` has the form that `chooseCourier`
 * takes, but undefined has to be handled in between.
 */
import { type ServerRecord, VekApiUI } from 'core';
import { request, rowsOf } from 'kit';
import { ownStore } from './_user';

/** The courier companies of the user's store; undefined after a failure, which is shown. */
export async function loadCouriers(): Promise<ServerRecord[] | undefined> {
  VekApiUI.loader.show();
  const { success, msg, data } = await request('Hux.ECKelo.API.dll/Hux.ECKelo.API/EC_Output_LogisticsList', {
    depot_id: ownStore(),
  });
  if (success) return rowsOf(data);
  // `void` makes the answer undefined, so callers can tell a failure from an empty list.
  return void VekApiUI.showToast(msg || '获取物流公司失败');
}

/** Answers the company that the clerk has chosen, if any. */
export async function chooseCourier(textData: ServerRecord[], textDefault: string): Promise<ServerRecord | undefined> {
  const [valueName, valueTextName] = ['LOGISTICS_ID', 'LOGISTICS_NAME'];
  const options = { textTitle: '请选择物流公司', textData, valueName, valueTextName, textDefault, modalOpacity: 0.5 };
  return (await VekApiUI.showMiddleMenu<ServerRecord>(options))?.value;
}

export type Receiver = Record<'link_name' | 'link_tel' | 'link_addr', string>;

export function trackParcel(logistics_name: string, logistics_no: string, linkinfo: Receiver): void {
  // Without a parcel number there is nothing to track, so no window opens.
  if (!logistics_no) return;
  const content = 'html/order/logistics_tracking';
  VekApiUI.openWindow('base', 'logistics_tracking', { title: '物流追踪', content, logistics_name, logistics_no, linkinfo });
}
