import { type ServerRecord, VekApiUI } from 'core';
import { form, readFirst, request, rowsOf, save, text } from 'kit';

const { wName, fName } = device.page.params;

interface Saving extends Pick<Parameters<typeof save>[0], 'service' | 'params' | 'lookUp' | 'repeatable'> {
  /** The entry that is changed, as it was opened. */
  known?: Known;
}

/** Where all entries of a kind are found. */
interface Entries {
  service: string;
  params: ServerRecord;
}

interface Known {
  all: Entries;
  idName: string;
  entry: ServerRecord;
}

/** Days are written in two ways. */
const plain = (entry: ServerRecord, name: string): string => text(entry, name).replaceAll('.', '-');

/** Asks before a save puts back what a colleague has changed since the entry was opened. */
async function mayReplace({ all, idName, entry }: Known): Promise<boolean> {
  const result = await readFirst(() => request(all.service, all.params), '查询数据失败');
  if (!result) return false;
  const now = rowsOf(result.data).find((one) => text(one, idName) === text(entry, idName));
  const written = form.values();
  // What stands there by now may be one's own, saved without an answer.
  const isForeign = (name: string) => ![entry, written].some((own) => plain(own, name) === plain(now!, name));
  if (!now || !Object.keys(written).some(isForeign)) return true;
  const question = '同事刚修改过这条记录，保存会覆盖同事的修改。返回后重新打开，可以先查看。';
  return (await VekApiUI.confirmPop({ msg: question, sureText: '仍要保存' })) === true;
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

let isKeeping = false;

/**
 * Saves or deletes the entry that the page is about, tells the page that lists it, and closes. `what` begins the toast:
 * "新增家属信息" is followed by "成功" or "失败".
 */
export async function keep({ known, ...saving }: Saving, what: string, event: string, isNew = false): Promise<void> {
  if (isKeeping) return;
  isKeeping = true;
  const isDone =
    (!known || (await mayReplace(known))) && (await save({ ...saving, done: `${what}成功`, failed: `${what}失败`, close: true }));
  isKeeping = false;
  if (isDone) VekApiUI.sendEvent(event, isNew, wName, fName);
}
