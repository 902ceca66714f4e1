import { type ServerRecord, VekApiUI } from 'core';
import { catchUp, form, readFirst, request, rowsOf, save, text } from 'kit';

const { wName, fName } = device.page.params;

interface Opened {
  /** The entry that the page was opened with; empty for a new entry. */
  entry?: ServerRecord;
  /** The service that answers all entries of this kind. */
  all: { service: string; params: ServerRecord };
  idName: string;
  /** Answers an entry's values for the rows of the form. */
  rows: (entry: ServerRecord) => ServerRecord;
  /** For rows with a chooser: the fields whose text the row shows. */
  labels?: Record<string, string>;
}

/**
 * Fills the form with an entry. Call the returned function before the entry is saved as a whole: it brings the form up to date
 * with the server. It answers false when the entry can't be read, or when the clerk decides to keep what a colleague has written
 * meanwhile.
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
