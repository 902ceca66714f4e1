import { $, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, recordOf, request, text } from 'kit';

/**
 * The record that a form is about; the page's `record` stands in the form's place until it has come. Without an answer
 * the person may ask again. Where the server has no such record the window has no purpose: it says why and closes.
 */
export async function readUser(
  user_id: string | undefined,
  service = 'keloBrelService.service.user.QueryDepotClerksubService',
  failed = '获取导购信息失败',
): Promise<ServerRecord | undefined> {
  const place = $('.record').empty().addClass('loading');
  const { success, unanswered, msg, data } = await request(service, { user_id });
  place.removeClass('loading');
  if (unanswered) {
    await new Promise<void>((retry) => place.append(failureBlock('nodata failed', { msg: msg || failed }, retry)));
    return readUser(user_id, service, failed);
  }
  const record = success ? recordOf(data) : undefined;
  if (text(record, 'user_id')) return record;
  void VekApiUI.showToast((!success && msg) || failed);
  device.windows.close();
  return undefined;
}
