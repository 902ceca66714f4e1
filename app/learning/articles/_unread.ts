import { type RequestResult, type ServerRecord } from 'core';
import { number, request, rowsOf } from 'kit';

let latest = 0;

/** Shows the numbers of unread articles in badges. Badges without a number in the reply stay as they are. */
export async function drawUnread(
  service: string,
  query: ServerRecord,
  badgeOf: (count: ServerRecord) => JQuery,
): Promise<RequestResult> {
  const own = ++latest;
  const result = await request(service, query);
  // The answer to an earlier request may be out of date.
  if (result.success && own === latest)
    for (const count of rowsOf(result.data)) badgeOf(count).text(number(count, 'unreadnum') || '');
  return result;
}
