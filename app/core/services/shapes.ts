import type { ServerRecord } from '../runtime/types';
import { Vek } from '../runtime/Vek';

type Fields = Record<string, any>;

/** Arguments of which the fields may be left out, so that the callback stands alone. */
export const shape = <C>(fields?: Fields | C | null, callback?: C): [Fields, C | undefined] =>
  typeof fields === 'function' ? [{}, fields as C] : [(fields as Fields) ?? {}, callback];

/** The rows of an answer; none when it holds no list. */
export function rowsOf(data: unknown): ServerRecord[] {
  const rows = Vek.getJson(data);
  return Array.isArray(rows) ? rows : [];
}

/** The one record of an answer, which may stand in a list; undefined when the list is empty. */
export const recordOf = (data: unknown): ServerRecord | undefined => [Vek.getJson(data)].flat()[0];
