import type { RequestResult, ServerRecord } from 'core';
import { dayOf, rowsOf, text } from 'kit';

/** Records of each page that a look-up asks for. */
export const pageSize = 10;

const isNewestFirst = (days: string[]): boolean =>
  days[0]! > days.at(-1)! && days.every((day, at) => !at || day <= days[at - 1]!);

/**
 * For a look-up: whether the first page of a list shows what was just written. Behind a full page there may be more: that
 * settles nothing, unless the newest stand first. `dateField` holds when a record was written. `isIt` answers undefined for
 * one that may be it.
 */
export const onFirstPage =
  (dateField: string, isIt: (row: ServerRecord) => boolean | undefined) =>
  ({ data }: RequestResult): boolean | undefined => {
    const rows = rowsOf(data);
    const answers = rows.map(isIt);
    if (answers.includes(true)) return true;
    if (answers.includes(undefined)) return undefined;
    return rows.length < pageSize || isNewestFirst(rows.map((row) => dayOf(text(row, dateField)))) ? false : undefined;
  };
