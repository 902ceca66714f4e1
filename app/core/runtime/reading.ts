import { getJson, getVal } from './records';
import type { ServerRecord } from './types';
import { isObject } from './values';

/** The fields in which the services wrap their answers. */
const wrappers = ['data', 'datas', 'v1', 'obj'];

/** The list in a result, or in any part of one, however it is wrapped; undefined when there is none. */
export function listIn(wrapped: unknown): unknown[] | undefined {
  const value = getJson(wrapped);
  if (Array.isArray(value)) return value;
  for (const name of wrappers) {
    const inner = getVal(value, name, '1');
    const found = inner && listIn(inner);
    if (found) return found;
  }
  return undefined;
}

/** The records in a result or in its data; empty when there is no list. */
export const rowsOf = (answer: unknown): ServerRecord[] => listIn(answer)?.filter((row) => isObject(row)) ?? [];

/** The single record in a result's data, which may be inside a list or `v1`; undefined when there is none. */
export function recordOf(data: unknown): ServerRecord | undefined {
  const value = getJson(data);
  const [record] = Array.isArray(value) ? rowsOf(value) : [value];
  if (record?.v1 && Object.keys(record).length === 1) return recordOf(record.v1);
  return record && Object.keys(record).length ? record : undefined;
}
