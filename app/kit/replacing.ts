// A record may have changed since the user saw it. The server doesn't tell who changed it: it may have been the user herself.
import { type ServerRecord, VekApiUI } from 'core';
import * as form from './form/form';
import { text } from './reading';

type Texts = Record<string, string>;

const day = /^(\d{4})[-/.](\d\d?)[-/.](\d\d?)(?:[ t]0?0:00(?::00)?)?$/;

/** The server may trim a text, write it in capitals, or write a day in another form. Such a text still counts as the same. */
function plain(words: string): string {
  const line = words
    .replace(/[\r\n]/g, '')
    .trim()
    .toLowerCase();
  const [, ...parts] = day.exec(line) ?? [];
  return parts.length ? parts.map(Number).join('-') : line;
}

const isSame = (one: string, other: string): boolean => plain(one) === plain(other);

/**
 * Whether a save may replace the text that is `now` on the server. The user is asked only when this text differs from
 * `known`, the one that the page had read before:
 *
 *     if (await mayReplace('评语', known, text(now, 'remark'), written)) await save({ service, params });
 */
export async function mayReplace(label: string, known: string, now: string, wanted: string): Promise<boolean> {
  if (!now || [known, wanted].some((one) => isSame(one, now))) return true;
  const msg = `“${label}”现在是“${now}”，要换成“${wanted || '未填写'}”吗？`;
  // After a "no" the server's text takes the place of the user's own, so leaving the question must not count as one.
  return Boolean(await VekApiUI.confirmPop({ msg, sureText: '替换', cancelText: '保留', mustAnswer: true }));
}

interface CatchUp {
  /** For rows with a chooser, which keep an id: the record's field with the name to show. */
  labels?: Texts;
  /**
   * The new texts of the rows that are being saved, by the rows' names. Without `saved` the whole form is being saved
   * as it stands.
   */
  saved?: Texts;
}

/**
 * Updates the page's form from the record that the page had read, `known`, to the one that the server has `now`. A row
 * that the user hasn't changed takes the server's new value; a row that she has changed keeps her text. If saving a row
 * would replace a new value on the server, the user is asked. After a "no" the result is false, and the row shows the
 * server's value.
 */
export async function catchUp(known: ServerRecord, now: ServerRecord, { labels = {}, saved }: CatchUp = {}): Promise<boolean> {
  const chipOf = (name: string, code: string) =>
    form
      .field(name)
      .find(`.vek-op[val="${CSS.escape(code)}"]`)
      .text();
  const labelIn = (record: ServerRecord, name: string) =>
    chipOf(name, text(record, name)) || text(record, labels[name] ?? name, name);
  const take = (name: string) => form.fill(name, text(now, name), labelIn(now, name));
  const changed: Texts = {};
  for (const [name, value] of Object.entries(form.values())) {
    const [was, is] = [text(known, name), text(now, name)];
    if (!isSame(value, was)) changed[name] = chipOf(name, value) || form.shown(name) || value;
    else if (was !== is) take(name);
  }
  let mayGoOut = true;
  for (const [name, wanted] of Object.entries(saved ?? changed)) {
    const label = form.rowOf(name).find('.form-label').text();
    if (await mayReplace(label, labelIn(known, name), labelIn(now, name), wanted)) continue;
    take(name);
    mayGoOut = false;
  }
  return mayGoOut;
}
