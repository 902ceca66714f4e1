import { $, VekApiUI, type ServerRecord } from 'core';
import { text } from 'kit';

// A form has a row for each named input. What is chosen instead of typed stands in a hidden one, and an `output` beside it
// shows what it means.

export const field = (name: string) => $<HTMLInputElement>(`[name="${CSS.escape(name)}"]`);
export const rowOf = (name: string) => field(name).closest('.form-row');
export const valueOf = (name: string) => String(field(name).val() ?? '').trim();
export const sexOf = () => $('.sex .checked').attr('val') ?? '';

/** Everything in the page's form, by name. */
export const values = (): Record<string, string> =>
  Object.fromEntries([...new FormData($('form')[0] as HTMLFormElement)].map(([name, value]) => [name, String(value).trim()]));

export const fill = (name: string, value: string, text = value) => void field(name).val(value).siblings('output').text(text);

/** Asks for one record of a list, of which the row keeps the first field and shows the second. */
export async function showSelect(
  name: string,
  title: string,
  textData: ServerRecord[],
  [valueName, valueTextName]: [string, string],
): Promise<ServerRecord | undefined> {
  const options = { textTitle: `请选择${title}`, textData, valueName, valueTextName, textDefault: valueOf(name) };
  const record = (await VekApiUI.showMiddleMenu<ServerRecord>(options))?.value;
  if (record) fill(name, text(record, valueName), text(record, valueTextName) || text(record, valueName));
  return record;
}

/** Whether a row that is marked as needed is empty. The first one is told, as `demands` says, and opens. */
export function isMissing(demands: Record<string, string>): boolean {
  const name = Object.keys(demands).find((one) => rowOf(one).is('.must:not(.dn)') && !valueOf(one));
  if (!name) return false;
  void VekApiUI.showToast(demands[name]!, 1000);
  rowOf(name)[0]!.scrollIntoView({ block: 'center' });
  if (field(name).is('[type="hidden"]')) rowOf(name).trigger('click');
  else VekApiUI.focusInput(field(name));
  return true;
}

/** What is wrong with an entry; empty when nothing is. */
type FindFault = (value: string) => Promise<string>;

/**
 * Checks a row whenever something was entered, and says below it what is wrong. Who saves asks again: he waits for a
 * check that is under way, and a fault is looked at anew, for it may have been the network's. Empty rows pass.
 */
export function checkRow(name: string, findFault: FindFault): () => Promise<boolean> {
  let last: { value: string; fault: Promise<string> } | undefined;

  function tell(fault: string): void {
    const row = rowOf(name).toggleClass('failed', Boolean(fault));
    row.find('.form-hint').remove();
    if (fault) $('<div class="form-hint" role="alert">').text(fault).appendTo(row);
  }

  async function check(): Promise<boolean> {
    const value = valueOf(name);
    if (!value) last = undefined;
    else if (last?.value !== value) last = { value, fault: findFault(value) };
    const asked = last;
    const fault = (await asked?.fault) ?? '';
    if (fault && last === asked) last = undefined;
    // The person may have typed on meanwhile.
    if (valueOf(name) !== value) return false;
    tell(fault);
    return !fault;
  }

  field(name)
    .on('change', check)
    .on('input', () => tell(''));
  return check;
}
