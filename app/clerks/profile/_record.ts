import { type ServerRecord, VekApiUI } from 'core';
import { recordOf, request, text } from 'kit';

/** The record that a form is about. Without one the window has no purpose: it says why and closes. */
export async function readUser(
  user_id: string | undefined,
  service = 'keloBrelService.service.user.QueryDepotClerksubService',
  failed = '获取导购信息失败',
): Promise<ServerRecord | undefined> {
  const { success, msg, data } = await request(service, { user_id });
  const record = success ? recordOf(data) : undefined;
  if (text(record, 'user_id')) return record;
  void VekApiUI.showToast((!success && msg) || failed);
  device.windows.close();
  return undefined;
}
