// A record whose fields are changed one at a time, each in an editor of its own. The page has a `<form>` with a place for
// the rows, and `form` of the kit reads and fills them.
//
//     fieldRows('.fields', [{ name: 'vip_job', label: '职业', editor: dictionaryEditor('JOB') }], save);
import { $, html, type InputOptions, type ServerRecord, VekApi, VekApiUI } from 'core';
import { form, oneAtATime, request, rowsOf, text } from 'kit';

/** The value that a field keeps, and the text that its row shows for it. */
export interface FieldValue {
  value: string;
  shown: string;
}

/** Asks for a field's new value. The editor begins with the present one. Undefined when the field keeps it. */
export type Editor = (label: string, value: string) => Promise<FieldValue | undefined>;

export interface Field {
  name: string;
  label: string;
  /** A field without an editor is only shown. */
  editor?: Editor;
}

export const itself = (value: string): FieldValue => ({ value, shown: value });

interface TextOptions {
  rows?: number;
  /** Says what is wrong with a text; empty when nothing is wrong. */
  faultOf?: (text: string) => string;
}

/** The text as it was typed; undefined when the user cancels. */
export async function askText(textTitle: string, textDefault: string, options: InputOptions = {}): Promise<string | undefined> {
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault, ...options });
  return answer?.index === 1 ? String(answer.value ?? '') : undefined;
}

export const textEditor =
  ({ rows = 1, faultOf }: TextOptions = {}): Editor =>
  async (label, value) => {
    const typed = (await askText(label, value, { rows }))?.trim();
    const fault = typed !== undefined && faultOf?.(typed);
    if (fault) return void VekApiUI.showToast(fault, 1000);
    return typed === undefined ? undefined : itself(typed);
  };

/** If there are no items to choose from, the function that loads them says why. */
export const listEditor =
  (items: FieldValue[] | (() => Promise<FieldValue[]>)): Editor =>
  async (label, value) => {
    const textData = typeof items === 'function' ? await items() : items;
    if (!textData.length) return undefined;
    const options = { textTitle: `请选择${label}`, textData, valueName: 'value', valueTextName: 'shown', textDefault: value };
    return (await VekApiUI.showMiddleMenu<FieldValue>(options))?.value;
  };

const codeOf = (entry: ServerRecord) => text(entry, 'DICT_CODE', 'DICT_ID');

/**
 * Loads the items that a service offers to choose from. If the service fails or has none, the user is told and the list is empty.
 */
export async function loadItems(service: string, params: ServerRecord, failure: string): Promise<FieldValue[]> {
  VekApiUI.loader.show();
  const { success, data, msg } = await request(service, params);
  const entries = success ? rowsOf(data).filter(codeOf) : [];
  // A successful answer may have a message too, but that doesn't say why there is nothing to choose.
  if (!entries.length) void VekApiUI.showToast((!success && msg) || failure, 1000);
  return entries.map((entry) => ({ value: codeOf(entry), shown: text(entry, 'DICT_NAME') || codeOf(entry) }));
}

/** Loads the entries of one of the dictionaries about members. */
export function loadDictionary(property_field: string): Promise<FieldValue[]> {
  const { USERKEY: bill_user_key } = VekApi.getLoginUser();
  const v1 = { property_table: 'D0210', dict_group_id: '1015', bill_user_key, property_field };
  return loadItems('miraBillsService.archives.QueryDictService', { v1 }, '获取信息列表失败');
}

export const dictionaryEditor = (property: string): Editor => listEditor(() => loadDictionary(property));

/** The field keeps "1990-05-03" and shows "1990.05.03". */
export const dateEditor: Editor = async (_, value) => {
  const choice = await VekApiUI.showDateChoose({ type: 'date', ...(value && { date: value.replaceAll('.', '-') }) });
  return choice && { value: choice.date, shown: choice.date.replaceAll('-', '.') };
};

/** Draws a row for each field. A row takes a new value once `save` has answered that it is saved. */
export function fieldRows(at: string, fields: Field[], save: (name: string, value: FieldValue) => Promise<unknown>): void {
  /**
   * Values that could not be saved, by the names of their fields. The next try begins with them, so that nobody types them twice.
   */
  const unsaved = new Map<string, string>();

  const edit = oneAtATime(async ({ name, label, editor }: Field) => {
    const shown = form.value(name);
    const value = await editor!(label, unsaved.get(name) ?? shown);
    unsaved.delete(name);
    if (!value) return;
    if (await save(name, value)) form.fill(name, value.value, value.shown);
    // When the user has chosen to keep a colleague's new text, the row shows it, and the next try begins with it.
    else if (form.value(name) === shown) unsaved.set(name, value.value);
  });

  const rows = fields.map((field) => {
    const output = html`<output class="form-value"></output><input type="hidden" name="${field.name}">`;
    const row = $('<div class="form-row">').html(html`<span class="form-label">${field.label}</span>${output}`);
    if (!field.editor) return row;
    row.children('output').attr('placeholder', '未填写');
    return row.attr('tap', '').on('click', () => void edit(field));
  });
  $(at).append(rows);
}
