import type { ServerRecord } from './types';
import { Vek } from './Vek';

/** The rows of an answer; none when it holds no list. */
export function rowsOf(data: unknown): ServerRecord[] {
  const rows = Vek.getJson(data);
  return Array.isArray(rows) ? rows : [];
}

/** The one record of an answer, which may stand in a list; undefined when the list is empty. */
export const recordOf = (data: unknown): ServerRecord | undefined => [Vek.getJson(data)].flat()[0];
