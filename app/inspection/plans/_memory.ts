import { Vek } from 'core';
import type { Media } from 'kit';

/** What the inspector has entered for an item. */
export interface Entry {
  /** Undefined while no score is chosen. */
  score?: number;
  isCounted: boolean;
  result: string;
  remark: string;
  /**
   * Without `media` the item has the photos and videos that the server knows. The phone's own files may be gone later. Then their
   * upload fails.
   */
  media?: Media[];
  /** True when the server has the entry. */
  isSaved?: boolean;
}

const storeKey = 'inspectionEntries';
type Reports = Record<string, Record<string, Entry | undefined> | undefined>;
const read = (): Reports => Vek.getJson(Vek.storage(storeKey));
const write = (reports: Reports) => void Vek.storage(storeKey, JSON.stringify(reports));

/**
 * The items of a report that the phone remembers, in case the app ends: items that could not be saved, as in a shop without a
 * network, and items without a score. For these the server keeps a 0 that nobody has given.
 */
export const memoryOf = (report_id: string) => ({
  entry: (id: string): Entry | undefined => read()[report_id]?.[id],

  /** Without `entry` the phone forgets the item. */
  keep(id: string, entry?: Entry): void {
    const reports = read();
    write({ ...reports, [report_id]: { ...reports[report_id], [id]: entry } });
  },

  clear: () => write({ ...read(), [report_id]: undefined }),
});
