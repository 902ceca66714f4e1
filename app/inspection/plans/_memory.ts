import { Vek } from 'core';
import type { Media } from 'kit';

/** What the inspector has entered for an item. */
export interface Entry {
  /** Undefined while none is chosen. */
  score?: number;
  isCounted: boolean;
  result: string;
  remark: string;
  /** Without them the item has those that the server knows. Files of the phone may be gone later: then their upload fails. */
  media?: Media[];
  /** The server has it. */
  isSaved?: boolean;
}

const storeKey = 'inspectionEntries';
type Reports = Record<string, Record<string, Entry | undefined> | undefined>;
const read = (): Reports => Vek.getJson(Vek.storage(storeKey));
const write = (reports: Reports) => void Vek.storage(storeKey, JSON.stringify(reports));

/**
 * What the phone remembers of a report's items, should the app end: those that couldn't be saved, as in a shop without a
 * network, and those without a score. The server keeps these with a 0 that nobody has given.
 */
export const memoryOf = (report_id: string) => ({
  entry: (id: string): Entry | undefined => read()[report_id]?.[id],

  /** Without an entry the item is forgotten. */
  keep(id: string, entry?: Entry): void {
    const reports = read();
    write({ ...reports, [report_id]: { ...reports[report_id], [id]: entry } });
  },

  clear: () => write({ ...read(), [report_id]: undefined }),
});
