import { Vek } from 'core';
import type { Media } from 'kit';

/** What the inspector has entered for an item. */
export interface Entry {
  /** Undefined while no score is chosen. */
  score?: number;
  isCounted: boolean;
  result: string;
  remark: string;
  /** Some of the files may be only on the phone. If such a file is gone later, its upload fails. */
  media: Media[];
  /** True when the server has the entry. */
  isSaved?: boolean;
}

const storeKey = 'inspectionEntries';
type Reports = Record<string, Record<string, Entry | undefined> | undefined>;
const read = (): Reports => Vek.getJson(Vek.storage(storeKey));
const write = (reports: Reports) => void Vek.storage(storeKey, JSON.stringify(reports));

/**
 * The entries of a report that the phone keeps in case the app ends: those that could not be saved, as in a shop without a
 * network, and those without a score. For these the server keeps a 0 that nobody has given.
 */
export const keptEntries = (report_id: string) => ({
  of: (itemId: string): Entry | undefined => read()[report_id]?.[itemId],

  /** Without `entry` the phone forgets the item. */
  keep(itemId: string, entry?: Entry): void {
    const reports = read();
    write({ ...reports, [report_id]: { ...reports[report_id], [itemId]: entry } });
  },

  clear: () => write({ ...read(), [report_id]: undefined }),
});
