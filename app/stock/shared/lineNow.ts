import type { RequestResult, ServerRecord } from 'core';
import { type List, rowsOf, text } from 'kit';
import { giveUp } from './changes';

interface Options {
  lines: List<ServerRecord>;
  /** How many lines the page asks for at a time. */
  size: number;
  ask: (range: { start: number; end: number }) => Promise<RequestResult>;
  /** The fields by which a line is recognised. */
  keys: string[];
  /** Called to load the lines anew, when this one is no longer where it was. */
  moved: () => unknown;
}

/** Reads a line again before it is changed, as a colleague may work on it too. Undefined after a failure, which is shown. */
export async function lineNow(line: ServerRecord, { lines, size, ask, keys, moved }: Options): Promise<ServerRecord | undefined> {
  const isThis = (one: ServerRecord) => keys.every((name) => text(one, name) === text(line, name));
  const page = Math.max(0, Math.floor(lines.records().findIndex(isThis) / size));
  const { success, msg, data } = await ask({ start: page * size, end: (page + 1) * size });
  if (!success) return giveUp(msg || '查询数据失败');
  const found = rowsOf(data).find(isThis);
  if (found) return found;
  giveUp('单据有变化，请核对');
  return void moved();
}
