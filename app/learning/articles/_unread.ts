import { type RequestResult, type ServerRecord } from 'core';
import { number, request, rowsOf } from 'kit';

let latest = 0;

/** Writes into badges how many articles are unread. What the server doesn't count stays as it was. */
export async function drawUnread(
  service: string,
  query: ServerRecord,
  badgeOf: (count: ServerRecord) => JQuery,
): Promise<RequestResult> {
  const own = ++latest;
  const result = await request(service, query);
  // Something may have been read since an earlier call.
  if (result.success && own === latest)
    for (const count of rowsOf(result.data)) badgeOf(count).text(number(count, 'unreadnum') || '');
  return result;
}
