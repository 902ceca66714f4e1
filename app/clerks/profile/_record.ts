import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, readFirst, recordOf, request, text } from 'kit';
import { refill } from './_rows';

let ask: () => Promise<RequestResult>;

/**
 * The record that a form is about; the page's `record` stands in the form's place until it has come. Without an answer
 * the person may ask again. Where the server has no such record the window has no purpose: it says why and closes.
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
 * To be called before a save, which sends the whole record: the clerk and her manager may have it open at once, and what
 * one hasn't touched is taken from what the other has saved. False when it can't be read, which has been said.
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
