import { type ServerRecord, Vek } from 'core';

/** The stored paths of a record, joined by ",". The record has them as a list or as one text. */
export const pathsIn = (record: ServerRecord, name: string): string =>
  [Vek.getVal(record, name, '1') ?? []]
    .flat()
    .filter((path) => typeof path === 'string' && path)
    .join();
