import { $, VekApiUI, type ServerRecord } from 'core';
import { read } from './_facts';

// A form has a row for each named input. What is chosen instead of typed stands in a hidden one, and an `output` beside it
// shows what it means.

export const field = (name: string) => $<HTMLInputElement>(`[name="${name}"]`);
export const rowOf = (name: string) => field(name).closest('.form-row');
export const valueOf = (name: string) => String(field(name).val() ?? '').trim();

/** Everything in the page's form, by name. */
export const values = (): Record<string, string> =>
  Object.fromEntries([...new FormData($('form')[0] as HTMLFormElement)].map(([name, value]) => [name, String(value).trim()]));

export const fill = (name: string, value: string, text = value) => void field(name).val(value).siblings('output').text(text);

/** Asks for one record of a list, of which the row keeps the first field and shows the second. */
export async function choose(
  name: string, title: string, textData: ServerRecord[], [valueName, valueTextName]: [string, string],
): Promise<ServerRecord | undefined> {
  const options = { textTitle: `请选择${title}`, textData, valueName, valueTextName, textDefault: valueOf(name) };
  const record = (await VekApiUI.showMiddleMenu<ServerRecord>(options))?.value;
  if (record) fill(name, read(record, valueName), read(record, valueTextName) || read(record, valueName));
  return record;
}

/** Whether a row that is marked as needed is empty. The first one is told, as `demands` says, and opens. */
export function isMissing(demands: Record<string, string>, names = Object.keys(demands)): boolean {
  const name = names.find((one) => rowOf(one).is('.must:not(.dn)') && !valueOf(one));
  if (!name) return false;
  void VekApiUI.showToast(demands[name]!, 1000);
  if (field(name).is('[type="hidden"]')) rowOf(name).trigger('click');
  else VekApiUI.focusInput(field(name));
  return true;
}
