// The quantity fields of bill lines. Their markup, where the two signs may be left out and `value` is what the server has:
//
//     <div class="stepper">
//       <i tap="" repeat role="button" aria-label="减一"></i>
//       <input class="ipt quantity" inputmode="numeric" value="${num}" aria-label="数量">
//       <i tap="" repeat role="button" aria-label="加一"></i>
//     </div>
import { $, type ServerRecord, VekApiUI } from 'core';
import { lineOf } from './fields';
import { track } from './turns';

interface QuantityOptions {
  /**
   * Sends the number, by `send` of `turns.ts`, for the line or cell in which the field stands. False: the field goes back
   * to what the server has.
   */
  save: (quantity: number, field: HTMLInputElement, line: ServerRecord) => Promise<boolean>;
  /** The server has it, and the field shows it. `change` is how much more it is than before. */
  saved?: (field: HTMLInputElement, change: number, line: ServerRecord) => void;
  /** What remains of a text while it is typed: `digits`, say. */
  typing?: (text: string, field: HTMLInputElement) => string;
  /** The number that was typed; undefined brings the former one back. Whole numbers from 0 unless told otherwise. */
  read?: (text: string) => number | undefined;
  /** How a saved number is shown. */
  show?: (quantity: number) => string;
  /** The signs also lead below 0. */
  canBeNegative?: boolean;
  /** Leaving a field sends its number even when it is the one that the server has. */
  savesAlways?: boolean;
}

export const digits = (text: string): string => text.replace(/\D/g, '');

const wholeNumber = (text: string) => (/^\d+$/.test(text) ? Number(text) : undefined);

/** The number that the server has, as text; empty where it has none. */
export const savedText = (field: HTMLInputElement): string => field.defaultValue;

/**
 * Makes the fields of the class `quantity` in a place work, also those that are drawn later. A field shows a new number
 * once the server has it. Each tap on a sign counts, also while an earlier one is on its way.
 */
export function bindQuantities(place: string | HTMLElement | JQuery, options: QuantityOptions): void {
  const { save, saved, typing, read = wholeNumber, show = String, savesAlways, canBeNegative } = options;
  /** What the person wants, until the server has it. */
  const wanted = new Map<HTMLInputElement, number>();
  const typed = new WeakSet<HTMLInputElement>();

  function showSaved(field: HTMLInputElement): void {
    if (!typed.has(field)) field.value = field.defaultValue;
  }

  function change(field: HTMLInputElement, quantity: number): void {
    const isUnderWay = wanted.has(field);
    wanted.set(field, quantity);
    // The bill must not go out before the last number is there.
    if (!isUnderWay) void track(sendWanted(field));
  }

  async function sendWanted(field: HTMLInputElement): Promise<void> {
    const line = lineOf(field);
    let sent: number;
    do {
      sent = wanted.get(field)!;
      if (!(await save(sent, field, line))) break;
      const change = sent - (Number(field.defaultValue) || 0);
      field.defaultValue = show(sent);
      showSaved(field);
      saved?.(field, change, line);
    } while (wanted.get(field) !== sent);
    wanted.delete(field);
    showSaved(field);
  }

  function leave(field: HTMLInputElement): void {
    const isTyped = typed.delete(field);
    const quantity = read(field.value.trim());
    const isNew = isTyped && (wanted.has(field) || field.value.trim() !== field.defaultValue);
    if (quantity !== undefined && (isNew || (savesAlways && !wanted.has(field)))) change(field, quantity);
    else showSaved(field);
  }

  function step(field: HTMLInputElement, by: number): void {
    const quantity = Math.round(((wanted.get(field) ?? (Number(field.defaultValue) || 0)) + by) * 100) / 100;
    if (quantity < 0 && !canBeNegative) void VekApiUI.showToast('数量不能小于0');
    else change(field, quantity);
  }

  $(place as HTMLElement)
    .on('input', '.quantity', ({ currentTarget: field }) => {
      typed.add(field);
      const text = typing?.(field.value, field) ?? field.value;
      // Written back only when it differs, for that moves the cursor to the end.
      if (text !== field.value) field.value = text;
    })
    .on('keyup', '.quantity', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', '.quantity', ({ currentTarget }) => leave(currentTarget))
    .on('click', '.stepper:has(.quantity) > i', ({ currentTarget: sign }) =>
      step($(sign).siblings<HTMLInputElement>('.quantity')[0], $(sign).is(':first-child') ? -1 : 1),
    );
}
