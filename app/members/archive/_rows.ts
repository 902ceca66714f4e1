import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, form, mayReplace, readFirst, recordOf, request, save } from 'kit';
import type { FieldValue } from '../shared/fieldRows';

/** A record about the member, whose fields the page shows and saves one at a time. */
export interface Facts {
  service: string;
  params: ServerRecord;
  names: string[];
  /** What a row keeps and shows of it. */
  read: (record: ServerRecord, name: string) => FieldValue;
  /** Why it can't be had, where the server gives no reason. */
  failure: string;
}

/** What the server last answered, by the rows' names. */
const known = new Map<string, FieldValue>();

function showField(name: string): void {
  const { value, shown } = known.get(name) ?? { value: '', shown: '' };
  form.fill(name, value, shown);
}

export function showFacts({ names, read }: Facts, record: ServerRecord = {}): void {
  for (const name of names) {
    known.set(name, read(record, name));
    showField(name);
  }
}

/**
 * Asks for the record that a block of field rows shows. When it can't be had, the reason takes the rows' place, with
 * another try: an empty row would say that there is nothing.
 */
export async function loadRows(at: string, facts: Facts): Promise<void> {
  // Nobody may write over a field before he sees what stands there.
  VekApiUI.loader.show();
  const { success, data, msg } = await request(facts.service, facts.params);
  const rows = $(at);
  rows.children('.nodata').remove();
  rows.children('.form-row').toggleClass('dn', !success);
  if (success) return showFacts(facts, recordOf(data));
  failureBlock('nodata failed', { msg: msg || facts.failure }, () => loadRows(at, facts)).appendTo(rows);
}

/** An earlier reply comes too late. */
let latest = 0;

async function refresh(facts: Facts): Promise<void> {
  const own = ++latest;
  const { success, data } = await request(facts.service, facts.params);
  if (success && own === latest) showFacts(facts, recordOf(data));
}

interface FieldChange {
  name: string;
  wanted: FieldValue;
  /** The call that saves it, made from the record as it is by now; undefined when that has no such field, which is told. */
  call: (now: ServerRecord) => { service: string; params: ServerRecord } | undefined;
  failure: string;
  /** Why it failed stands that long. */
  time: number;
}

/** Saves one field. Whatever comes of it, the row then shows what the server has. */
export async function saveField(facts: Facts, change: FieldChange): Promise<RequestResult | undefined> {
  const { name, wanted, failure, time } = change;
  const before = known.get(name)?.shown ?? '';
  const found = await readFirst(() => request(facts.service, facts.params), facts.failure);
  const now = found && (recordOf(found.data) ?? {});
  const call = now && change.call(now);
  if (call) known.set(name, facts.read(now, name));
  const label = form.rowOf(name).find('.form-label').text();
  const failed = (reason: string) => {
    void VekApiUI.showToast(reason || failure, time);
    return '';
  };
  const saved =
    call && (await mayReplace(label, before, known.get(name)!.shown, wanted.shown))
      ? await save({ ...call, failed, repeatable: true })
      : undefined;
  if (saved) known.set(name, wanted);
  showField(name);
  if (call) void refresh(facts);
  return saved;
}
