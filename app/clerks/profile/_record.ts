import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, readFirst, recordOf, request, text } from 'kit';
import { refill } from './_rows';

let ask: () => Promise<RequestResult>;

/**
 * Loads the record for a form. While it is loading, the page's `record` stands in place of the form. If there is no answer,
 * the user can try again. If the server has no such record, the window shows the reason and closes.
 */
export async function readUser(
  user_id: string | undefined,
  service = 'keloBrelService.service.user.QueryDepotClerksubService',
  failed = '获取导购信息失败',
): Promise<ServerRecord | undefined> {
  ask = () => request(service, { user_id });
  const place = $('.record').empty().addClass('loading');
  const { success, unanswered, msg, data } = await ask();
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

/**
 * Has to run before the whole record is saved: the clerk and her manager may have the form open at the same time. The fields
 * that this user hasn't changed are filled from the server's present record. Answers false after a failure, which the user
 * has seen.
 */
export async function bringUpToDate(fill: (record: ServerRecord) => unknown): Promise<boolean> {
  const failure = '获取导购信息失败';
  const result = await readFirst(ask, failure);
  if (!result) return false;
  const record = recordOf(result.data);
  const isThere = text(record, 'user_id') !== '';
  if (isThere) refill(() => fill(record!));
  else void VekApiUI.showToast(failure);
  return isThere;
}
