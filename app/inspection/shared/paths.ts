import { type ServerRecord, Vek } from 'core';

/** The stored paths that a record holds as a list, or as one text, joined by ",". */
export const pathsIn = (record: ServerRecord, name: string): string =>
  [Vek.getVal(record, name, '1') ?? []]
    .flat()
    .filter((path) => typeof path === 'string' && path)
    .join();
