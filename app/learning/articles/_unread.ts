import { type RequestResult, type ServerRecord } from 'core';
import { latest, number, request, rowsOf } from 'kit';

const askCounts = latest(request);

/**
 * Shows the numbers of unread articles in badges. Badges without a number in the reply stay as they are. Answers nothing if
 * the numbers were asked for again meanwhile.
 */
export async function drawUnread(
  service: string,
  query: ServerRecord,
  badgeOf: (count: ServerRecord) => JQuery,
): Promise<RequestResult | undefined> {
  const result = await askCounts(service, query);
  if (result?.success) for (const count of rowsOf(result.data)) badgeOf(count).text(number(count, 'unreadnum') || '');
  return result;
}
