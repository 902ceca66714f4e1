import { type ServerRecord, VekApiUI } from 'core';
import { rowsOf, save } from 'kit';

const { wName, fName } = device.page.params;

type Saving = Pick<Parameters<typeof save>[0], 'service' | 'params' | 'lookUp' | 'repeatable'>;

/** Where all entries of a kind are found. */
interface Entries {
  service: string;
  params: ServerRecord;
}

/** When no answer comes: the change has arrived if there is such an entry by now. */
export const isAmong = (all: Entries, isIt: (entry: ServerRecord) => boolean): Saving['lookUp'] => ({
  ...all,
  found: ({ data }) => rowsOf(data).some(isIt),
});

/** As `isAmong`, for a deletion: there is none any more. */
export const isGoneFrom = (all: Entries, isIt: (entry: ServerRecord) => boolean): Saving['lookUp'] => ({
  ...all,
  found: ({ data }) => !rowsOf(data).some(isIt),
});

/**
 * Saves or deletes the entry that the page is about, tells the page that lists it, and closes. `what` begins the toast:
 * "新增家属信息" is followed by "成功" or "失败".
 */
export async function keep(saving: Saving, what: string, event: string, isNew = false): Promise<void> {
  const isDone = await save({ ...saving, done: `${what}成功`, failed: `${what}失败`, close: true });
  if (isDone) VekApiUI.sendEvent(event, isNew, wName, fName);
}
