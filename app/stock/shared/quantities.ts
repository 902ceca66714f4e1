// The quantity fields of bill lines. Their markup, where the two signs may be left out and `value` is what the server has:
//
//     <div class="stepper">
//       <i tap="" repeat role="button" aria-label="减一"></i>
//       <input class="ipt quantity" inputmode="numeric" value="${num}" aria-label="数量">
//       <i tap="" repeat role="button" aria-label="加一"></i>
//     </div>
import { $, type ServerRecord, VekApiUI } from 'core';
import type { LookUp } from 'kit';
import { lineOf } from './fields';
import { track } from './turns';

interface QuantityOptions {
  /**
   * Sends the number, by `send` of `turns.ts`, for the line or cell in which the field stands. False: the field goes back
   * to what the server has. `lookUp` finds out whether a number without an answer has arrived.
   */
  save: (quantity: number, field: HTMLInputElement, line: ServerRecord, lookUp?: LookUp) => Promise<boolean>;
  /**
   * What the server has now, for a colleague may work on the same bill. Undefined when that can't be had, which has been
   * told; nothing is changed then.
   */
  current?: (line: ServerRecord, field: HTMLInputElement) => Promise<number | undefined>;
  /** The server has it, and the field shows it. `change` is how much more it is than before. */
  saved?: (field: HTMLInputElement, change: number, line: ServerRecord) => void;
  /** What remains of a text while it is typed: `digits`, say. */
  typing?: (text: string, field: HTMLInputElement) => string;
  /** The number that was typed; undefined brings the former one back. Whole numbers from 0 unless told otherwise. */
  read?: (text: string) => number | undefined;
  /** How a number is shown. The field still holds what was typed. */
  show?: (quantity: number, field: HTMLInputElement) => string;
  /** The signs also lead below 0. */
  canBeNegative?: boolean;
  /** Leaving a field sends its number even when it is the one that the server has. */
  savesAlways?: boolean;
}

export const digits = (text: string): string => text.replace(/\D/g, '');

const wholeNumber = (text: string) => (/^\d+$/.test(text) ? Number(text) : undefined);

/** The number that the server has, as text; empty where it has none. */
export const savedText = (field: HTMLInputElement): string => field.defaultValue;
const savedNumber = (field: HTMLInputElement) => Number(savedText(field)) || 0;
const rounded = (quantity: number) => Math.round(quantity * 100) / 100;

interface Wish {
  quantity: number;
  /** As a number, not as one more or one less than there was. */
  isTyped: boolean;
}

/**
 * Makes the fields of the class `quantity` in a place work, also those that are drawn later. Each tap on a sign counts, also
 * while an earlier one is on its way, and shows at once: who sees nothing taps again. Until the server has it the number is
 * pale, and one that can't be saved gives way to the former.
 */
export function bindQuantities(place: string | HTMLElement | JQuery, options: QuantityOptions): void {
  const { save, saved, current, typing, read = wholeNumber, show = String, savesAlways, canBeNegative } = options;
  /** What the person wants, until the server has it. */
  const wanted = new Map<HTMLInputElement, Wish>();
  const typed = new WeakSet<HTMLInputElement>();
  /** Numbers that the server may have all the same, though nobody could find out. */
  const inDoubt = new WeakMap<HTMLInputElement, number>();

  function showWanted(field: HTMLInputElement): void {
    const wish = wanted.get(field);
    $(field).toggleClass('text-3', Boolean(wish));
    if (!typed.has(field)) field.value = wish ? show(wish.quantity, field) : field.defaultValue;
  }

  function change(field: HTMLInputElement, wish: Wish): void {
    const isUnderWay = wanted.has(field);
    wanted.set(field, wish);
    showWanted(field);
    // The bill must not go out before the last number is there.
    if (!isUnderWay) void track(sendWanted(field));
  }

  /** The server has this number now. */
  function take(field: HTMLInputElement, quantity: number, line: ServerRecord): void {
    const change = quantity - savedNumber(field);
    inDoubt.delete(field);
    field.defaultValue = show(quantity, field);
    showWanted(field);
    saved?.(field, change, line);
  }

  function lookUpOf(quantity: number, field: HTMLInputElement, line: ServerRecord): LookUp | undefined {
    const before = savedNumber(field);
    // The same number as before tells nothing.
    if (!current || quantity === before) return undefined;
    return {
      async service() {
        const now = await current(line, field);
        return { success: now !== undefined, msg: '', data: now };
      },
      found: ({ data }) => data === quantity,
    };
  }

  /** Brings in what a colleague has changed since the field was drawn. False when the person's own number gives way. */
  async function heedColleague(field: HTMLInputElement, line: ServerRecord): Promise<boolean> {
    if (!current) return true;
    const now = await current(line, field);
    if (now === undefined) return false;
    const change = rounded(now - savedNumber(field));
    if (!change) return true;
    const isOwn = now === inDoubt.get(field);
    take(field, now, line);
    const { quantity, isTyped } = wanted.get(field)!;
    // She has entered it once more, or wants another number in its place.
    if (isOwn) return quantity !== now;
    const question = { msg: `同事刚把数量改为 ${now}，仍要改为 ${quantity} 吗？`, sureText: '仍要修改' };
    if (isTyped) return quantity !== now && Boolean(await VekApiUI.confirmPop(question));
    void VekApiUI.showToast(`同事刚把数量改为 ${now}`);
    const sum = rounded(quantity + change);
    wanted.set(field, { quantity: sum, isTyped });
    showWanted(field);
    return sum >= 0 || Boolean(canBeNegative);
  }

  async function sendWanted(field: HTMLInputElement): Promise<void> {
    const line = lineOf(field);
    let sent: number;
    do {
      if (!(await heedColleague(field, line))) break;
      sent = wanted.get(field)!.quantity;
      if (!(await save(sent, field, line, lookUpOf(sent, field, line)))) {
        inDoubt.set(field, sent);
        break;
      }
      take(field, sent, line);
    } while (wanted.get(field)!.quantity !== sent);
    wanted.delete(field);
    showWanted(field);
  }

  function leave(field: HTMLInputElement): void {
    const isTyped = typed.delete(field);
    const quantity = read(field.value.trim());
    const isNew = isTyped && (wanted.has(field) || field.value.trim() !== field.defaultValue);
    if (quantity !== undefined && (isNew || (savesAlways && !wanted.has(field)))) change(field, { quantity, isTyped: isNew });
    else showWanted(field);
  }

  function step(field: HTMLInputElement, by: number): void {
    const { quantity, isTyped } = wanted.get(field) ?? { quantity: savedNumber(field), isTyped: false };
    const next = rounded(quantity + by);
    if (next < 0 && !canBeNegative) void VekApiUI.showToast('数量不能小于0');
    else change(field, { quantity: next, isTyped });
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
