import { $, VekApiUI } from 'core';
import { form, nextYear, today } from 'kit';
import { askText, type Editor, type Field, fieldRows, itself, textEditor } from '../shared/fieldRows';

export interface PlanField extends Field {
  /** What the clerk is told when the row is empty. */
  demand?: string;
  /** Shown until something is chosen. */
  placeholder?: string;
  unit?: string;
}

/** Asks for a day, which can't be before today. */
export const dayEditor: Editor = async (_, date) => {
  const choice = await VekApiUI.showDateChoose({ type: 'date', endyear: nextYear(), ...(date && { date }) });
  if (!choice) return undefined;
  if (choice.date < today()) return void VekApiUI.showToast('执行时间已过期');
  return itself(choice.date);
};

/** The rows whose day was chosen on this page. Only these are checked: an older plan keeps its day, even if that is over. */
const newDays = new Set<string>();

/** Whether a chosen day has passed while the page was open. The clerk is then told to choose another. */
export function isTooLate(): boolean {
  const name = [...newDays].find((one) => form.value(one) < today());
  if (!name) return false;
  const row = form.rowOf(name);
  $(`.vektab[tab_id="${row.closest('.vektabcontent').attr('tab_id')}"]`).trigger('click');
  void VekApiUI.showToast('执行时间已过期');
  row.trigger('click')[0]!.scrollIntoView({ block: 'center' });
  return true;
}

export const numberEditor =
  (faultOf?: (number: number) => string): Editor =>
  async (label, value) => {
    const typed = await askText(label, value, { inputType: 'number' });
    if (typed === undefined) return undefined;
    const fault = faultOf?.(Number(typed));
    return fault ? void VekApiUI.showToast(fault) : itself(typed);
  };

export const longText = textEditor({ rows: 3 });

/**
 * Draws the rows of a plan's form. In one part of a form, the names of the rows begin with `part`. Without `canEdit` the rows are
 * only shown.
 */
export function drawRows(
  at: string,
  fields: PlanField[],
  {
    part = '',
    canEdit = true,
    changed,
  }: { part?: string; canEdit?: boolean; changed?: (name: string, value: string) => void } = {},
): void {
  const own = fields.map(({ name, editor, ...field }) => ({ ...field, name: part + name, editor: canEdit ? editor : undefined }));
  fieldRows(at, own, async (name, { value }) => {
    if (own.some((field) => field.name === name && field.editor === dayEditor)) newDays.add(name);
    changed?.(name.slice(part.length), value);
    return true;
  });
  for (const { name, unit } of own) if (unit) form.rowOf(name).append($('<span class="form-unit">').text(unit));
  if (!canEdit) return;
  for (const { name, demand, placeholder } of own) {
    const row = form.rowOf(name).toggleClass('must', Boolean(demand));
    if (placeholder) row.children('output').attr('placeholder', placeholder);
  }
}

/** What the clerk is told when one of these rows is empty, in the form that `form.isMissing` takes. */
export const demandsOf = (fields: PlanField[], part = ''): Record<string, string> =>
  Object.fromEntries(fields.flatMap(({ name, demand }) => (demand ? [[part + name, demand]] : [])));
