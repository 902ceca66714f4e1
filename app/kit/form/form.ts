// The page's `<form>` has a `form-row` for each named input. The names are those of the fields that the server gets:
//
//     typed:   <label class="form-row must">… <input class="form-value" name="title"></label>
//     chosen:  <div class="form-row" tap="chooseDay">… <output class="form-value"></output><input type="hidden" name="day"></div>
//     chips:   <div class="form-value vek-ops" name="sex"><span class="vek-op radio" tap="onVekOpClick" val="1">男</span>…</div>
//     switch:  <i class="vek-switch" tap="" name="is_open"></i>, which is "1" or "0"
import { $, type InputOptions, type ServerRecord, VekApiUI } from 'core';
import { nextYear } from '../days';
import { flag, text } from '../reading';

export const field = (name: string) => $<HTMLInputElement>(`form [name="${CSS.escape(name)}"]`);
export const rowOf = (name: string) => field(name).closest('.form-row');
const names = () =>
  $('form [name]')
    .toArray()
    .map((element) => element.getAttribute('name')!);

/** The value of a row, without blanks around it. The values of several chosen chips are joined by ",". */
export function value(name: string): string {
  const input = field(name);
  if (input.is('.vek-ops'))
    return input
      .find('.checked')
      .toArray()
      .map((chip) => chip.getAttribute('val'))
      .join();
  if (input.is('.vek-switch')) return input.hasClass('checked') ? '1' : '0';
  return String(input.val() ?? '').trim();
}

/** The text that a row with a chooser shows for its value. */
export const shown = (name: string): string => field(name).siblings('output').text();

/** The values of all rows by name, also of hidden rows. */
export const values = (): Record<string, string> => Object.fromEntries(names().map((name) => [name, value(name)]));

/** Shows how much of a long text's `maxlength` is used, in the `form-count` of its row. */
function count(input: HTMLInputElement): void {
  $(input).closest('.form-row').find('.form-count').text(`${input.value.length}/${input.maxLength}`);
}
$(document).on('input', 'form [maxlength]', ({ currentTarget }) => count(currentTarget));
$(document).on('click', 'form .vek-switch[name][tap=""]', ({ currentTarget }) => currentTarget.classList.toggle('checked'));
// In a form with a single input the enter key makes the browser submit the form, which would load the page anew.
$(document).on('submit', 'form', (event) => event.preventDefault());

export function fill(name: string, kept: string, label = kept): void {
  const input = field(name);
  if (input.is('.vek-ops')) {
    for (const chip of input.find('.vek-op'))
      chip.classList.toggle('checked', kept.split(',').includes(chip.getAttribute('val')!));
  } else if (input.is('.vek-switch')) input.toggleClass('checked', flag({ kept }, 'kept'));
  else input.val(kept).siblings('output').text(label);
  if (input.is('[maxlength]')) count(input[0]);
}

/**
 * Fills every row from the record's field of the same name. For rows with a chooser `labels` names the fields with the
 * texts to show.
 */
export function fillFrom(record: ServerRecord, labels: Record<string, string> = {}): void {
  for (const name of names()) fill(name, text(record, name), text(record, labels[name] ?? name, name));
}

/** Makes the form read-only, its photos too. */
export function lock(): void {
  $('form').addClass('locked').find('input, textarea').prop('disabled', true);
  $('form [placeholder]').removeAttr('placeholder');
  $('form :is(.form-row, .vek-op, .vek-switch)').removeAttr('tap').removeClass('must');
}

/** Lets the user choose one record of a list. Of the two named fields the row keeps the first and shows the second. */
export async function choose(
  name: string,
  title: string,
  textData: ServerRecord[],
  [valueName, valueTextName]: [kept: string, shown: string],
): Promise<ServerRecord | undefined> {
  const options = { textTitle: `请选择${title}`, textData, valueName, valueTextName, textDefault: value(name) };
  const record = (await VekApiUI.showMiddleMenu<ServerRecord>(options))?.value;
  if (record) fill(name, text(record, valueName), text(record, valueTextName, valueName));
  return record;
}

/**
 * Lets the user enter a row's text or number in the input dialog, with the row's name as the title. Undefined when the
 * user cancels.
 */
export async function enter(name: string, options: InputOptions = {}): Promise<string | undefined> {
  const textTitle = rowOf(name).find('.form-label').text();
  const answer = await VekApiUI.showInputDialog({ textTitle, textDefault: value(name), ...options });
  if (answer?.index !== 1) return undefined;
  fill(name, String(answer.value ?? ''));
  return value(name);
}

/** Lets the user choose a date. The picker starts on the row's own date. */
export async function chooseDate(name: string, options: Parameters<typeof VekApiUI.showDateChoose>[0] = {}) {
  const date = value(name) && { date: value(name) };
  const choice = await VekApiUI.showDateChoose({ type: 'date', endyear: nextYear(), ...options, ...date });
  if (choice) fill(name, choice.date);
  return choice;
}

/**
 * Whether a visible row with the class `must` is empty. For the first such row the user sees the toast from `demands`,
 * and the row opens. `demands` alone makes no row required.
 */
export function isMissing(demands: Record<string, string>): boolean {
  const name = Object.keys(demands).find((one) => rowOf(one).is('.must:not(.dn)') && !value(one));
  if (!name) return false;
  void VekApiUI.showToast(demands[name]!, 1000);
  rowOf(name)[0]!.scrollIntoView({ block: 'center' });
  if (field(name).is('[type="hidden"]')) rowOf(name).trigger('click');
  else VekApiUI.focusInput(field(name));
  return true;
}

/** Answers what is wrong with an entry; empty when it is right. */
type FindFault = (value: string) => Promise<string>;

/**
 * Checks a row whenever the user has entered something, and shows the fault below the row. Call the returned function
 * before saving: it waits for a check that is under way, and repeats one that found a fault, as the cause may have been
 * the network. Empty rows pass.
 */
export function checkRow(name: string, findFault: FindFault): () => Promise<boolean> {
  let last: { value: string; fault: Promise<string> } | undefined;

  function tell(fault: string): void {
    const row = rowOf(name).toggleClass('failed', Boolean(fault));
    row.find('.form-hint').remove();
    if (fault) $('<div class="form-hint" role="alert">').text(fault).appendTo(row);
  }

  async function check(): Promise<boolean> {
    const entry = value(name);
    if (!entry) last = undefined;
    else if (last?.value !== entry) last = { value: entry, fault: findFault(entry) };
    const asked = last;
    const fault = (await asked?.fault) ?? '';
    if (fault && last === asked) last = undefined;
    // The user may have typed on during the check.
    if (value(name) !== entry) return false;
    tell(fault);
    return !fault;
  }

  field(name)
    .on('change', check)
    .on('input', () => tell(''));
  return check;
}
