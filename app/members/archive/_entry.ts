import { type ServerRecord, VekApiUI } from 'core';
import { catchUp, form, readFirst, request, rowsOf, save, text } from 'kit';

const { wName, fName } = device.page.params;

interface Opened {
  /** As the page was given it; empty for a new one. */
  entry?: ServerRecord;
  /** Where all entries of its kind are found. */
  all: { service: string; params: ServerRecord };
  idName: string;
  /** What the form's rows hold of an entry. */
  rows: (entry: ServerRecord) => ServerRecord;
  /** The fields that rows with a chooser show. */
  labels?: Record<string, string>;
}

/**
 * Fills the form with an entry. What is returned brings the form up to date before it is saved as a whole: false when the
 * entry can't be read, or when the person leaves a row as it stands there by now.
 */
export function showEntry({ entry = {}, all, idName, rows, labels }: Opened): () => Promise<boolean> {
  let known = rows(entry);
  form.fillFrom(known, labels);
  return async () => {
    const result = await readFirst(() => request(all.service, all.params), '查询数据失败');
    const now = result && rowsOf(result.data).find((one) => text(one, idName) === text(entry, idName));
    if (!now) return Boolean(result);
    const before = known;
    known = rows(now);
    return catchUp(before, known, { labels });
  };
}

/**
 * Saves or deletes the entry that the page is about, tells the page that lists it, and closes. `what` begins the toast:
 * "新增家属信息" is followed by "成功" or "失败".
 */
export async function keep(saving: Parameters<typeof save>[0], what: string, event: string, isNew = false): Promise<void> {
  if (await save({ ...saving, done: `${what}成功`, failed: `${what}失败`, close: true }))
    VekApiUI.sendEvent(event, isNew, wName, fName);
}
