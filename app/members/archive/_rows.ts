import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { failureBlock, form, latest, mayReplace, readFirst, recordOf, request, save } from 'kit';
import type { FieldValue } from '../shared/fieldRows';

/** A record about the member, whose fields the page shows and saves one at a time. */
export interface Facts {
  service: string;
  params: ServerRecord;
  names: string[];
  /** The value that a row keeps of the record, and the text that it shows. */
  read: (record: ServerRecord, name: string) => FieldValue;
  /** Says that the record can't be read, where the server gives no reason. */
  failure: string;
}

/** The values that the server last answered, by the names of the rows. */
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
 * Loads the record that a block of field rows shows. If that fails, the reason and another try take the place of the rows,
 * because empty rows would say that nothing is noted.
 */
export async function loadRows(at: string, facts: Facts): Promise<void> {
  // The loader keeps the clerk from changing a field before she has seen its value.
  VekApiUI.loader.show();
  const { success, data, msg } = await request(facts.service, facts.params);
  const rows = $(at);
  rows.children('.nodata').remove();
  rows.children('.form-row').toggleClass('dn', !success);
  if (success) return showFacts(facts, recordOf(data));
  failureBlock('nodata failed', { msg: msg || facts.failure }, () => loadRows(at, facts)).appendTo(rows);
}

const readAnew = latest(({ service, params }: Facts) => request(service, params));

/** Reads the record anew. If that fails, the rows stay as they are. */
export async function refresh(facts: Facts): Promise<void> {
  const result = await readAnew(facts);
  if (result?.success) showFacts(facts, recordOf(result.data));
}

interface FieldChange {
  name: string;
  wanted: FieldValue;
  /** Makes the call that saves the field, from the record as it is now. Undefined if the record has no such field. */
  call: (now: ServerRecord) => { service: string; params: ServerRecord } | undefined;
  failure: string;
  /** How long the reason for a failure is shown. */
  toastMilliseconds: number;
}

/** Saves one field. Whether that succeeds or not, the rows then show what the server has. */
export async function saveField(facts: Facts, change: FieldChange): Promise<RequestResult | undefined> {
  const { name, wanted, failure, toastMilliseconds } = change;
  const found = await readFirst(() => request(facts.service, facts.params), facts.failure);
  const now = found && (recordOf(found.data) ?? {});
  const call = now && change.call(now);
  const label = form.rowOf(name).find('.form-label').text();
  if (!call) {
    if (now) void VekApiUI.showToast(`${label}暂时不能修改`);
    return void showField(name);
  }
  const failed = (reason: string) => {
    void VekApiUI.showToast(reason || failure, toastMilliseconds);
    return '';
  };
  if (!(await mayReplace(label, known.get(name)?.shown ?? '', facts.read(now, name).shown, wanted.shown)))
    return void showFacts(facts, now);
  const saved = await save({ ...call, failed, repeatable: true });
  if (saved) {
    showFacts(facts, now);
    known.set(name, wanted);
  } else void refresh(facts);
  showField(name);
  return saved;
}
