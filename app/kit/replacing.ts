// A record may have changed since the person has seen it. Nobody can tell by whom, and it may have been herself.
import { type ServerRecord, VekApiUI } from 'core';
import * as form from './form/form';
import { text } from './reading';

type Texts = Record<string, string>;

const day = /^(\d{4})[-/.](\d\d?)[-/.](\d\d?)(?:[ t]0?0:00(?::00)?)?$/;

/** Servers cut blanks off, write in capitals, and write a day in their own way: that changes nothing. */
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
 * Whether a save may replace the text that stands `now` on the server. The person is asked only when that is another than
 * the server last answered, `known`:
 *
 *     if (await mayReplace('评语', known, text(now, 'remark'), written)) await save({ service, params });
 */
export async function mayReplace(label: string, known: string, now: string, wanted: string): Promise<boolean> {
  if (!now || [known, wanted].some((one) => isSame(one, now))) return true;
  const msg = `“${label}”现在是“${now}”，要换成“${wanted || '未填写'}”吗？`;
  return Boolean(await VekApiUI.confirmPop({ msg, sureText: '替换', cancelText: '保留' }));
}

interface CatchUp {
  /** The fields that rows with a chooser show for the ids that they keep. */
  labels?: Texts;
  /** What the rows that are saved will show, by their names. Otherwise the whole form is saved, as it stands. */
  saved?: Texts;
}

/**
 * Brings the page's form from the record that the server last answered to the one that it has now. A row that the person
 * hasn't changed takes what stands there; one that she is typing in keeps her text. Where a row that is saved would replace
 * something new, she is asked. False after a no: the row then shows what the server has.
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
