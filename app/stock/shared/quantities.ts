// The quantity fields of bill lines. Their markup, where the two signs may be left out and `value` is what the server has:
//
//     <div class="stepper">
//       <i tap="" repeat role="button" aria-label="减一"></i>
//       <input class="ipt quantity" inputmode="numeric" value="${num}" aria-label="数量">
//       <i tap="" repeat role="button" aria-label="加一"></i>
//     </div>
import { $, type ServerRecord, VekApiUI } from 'core';
import { mayReplace } from 'kit';
import { lineOf } from './fields';
import { inTurn, track } from './changes';

interface QuantityOptions {
  /**
   * Saves the number for the line or cell in which the field stands, by `send` of `changes.ts`. After false the field shows the
   * server's number again.
   */
  save: (quantity: number, field: HTMLInputElement, line: ServerRecord) => Promise<boolean>;
  /**
   * Reads the number that the server has now, because a colleague may work on the same bill. Undefined after a failure, which is
   * shown; nothing is changed then.
   */
  current?: (line: ServerRecord, field: HTMLInputElement) => Promise<number | undefined>;
  /** Called when the server has the number and the field shows it. `change` is the difference to the former number. */
  saved?: (field: HTMLInputElement, change: number, line: ServerRecord) => void;
  /** Removes from a text, while it is typed, what isn't allowed: `digits` does so, for instance. */
  typing?: (text: string, field: HTMLInputElement) => string;
  /**
   * Reads the number that was typed; undefined brings the former one back. Only whole numbers from 0 count unless told otherwise.
   */
  read?: (text: string) => number | undefined;
  /** How a number is shown. */
  show?: (quantity: number) => string;
  /** Whether the signs also lead below 0. */
  canBeNegative?: boolean;
  /** Whether leaving a field sends its number even when the server has it already. */
  savesAlways?: boolean;
}

export const digits = (text: string): string => text.replace(/\D/g, '');

const wholeNumber = (text: string) => (/^\d+$/.test(text) ? Number(text) : undefined);

/** The number that the server has, as text; empty where it has none. */
export const savedText = (field: HTMLInputElement): string => field.defaultValue;
const savedNumber = (field: HTMLInputElement) => Number(savedText(field)) || 0;
const rounded = (quantity: number) => Math.round(quantity * 100) / 100;

/** Fields whose number may lack a piece that was scanned since. */
const outdated = new WeakSet<Element>();
/** To be called before a scanned piece is booked: a line in which somebody is typing isn't redrawn, and may lack the piece. */
export const outdate = (): void => void $('.quantity').each((_, field) => void outdated.add(field));

interface Wish {
  quantity: number;
  /** Whether the number was typed, and not reached by taps on the signs. */
  isTyped: boolean;
}

/**
 * Makes the fields of the class `quantity` in a place work, also those that are drawn later. Each tap on a sign counts, also
 * while an earlier one is on its way, and shows at once: otherwise the clerk would tap again. A number is pale until the server
 * has it. One that can't be saved is replaced by the former one.
 */
export function bindQuantities(place: string | HTMLElement | JQuery, options: QuantityOptions): void {
  const { save, saved, current, typing, read = wholeNumber, show = String, savesAlways, canBeNegative } = options;
  /** The numbers that the clerk wants, until the server has them. */
  const wanted = new Map<HTMLInputElement, Wish>();
  const typed = new WeakSet<HTMLInputElement>();
  /** Numbers that could not be saved. The server may have them all the same, if only the answer was lost. */
  const inDoubt = new WeakMap<HTMLInputElement, number>();

  function showWanted(field: HTMLInputElement): void {
    const wish = wanted.get(field);
    $(field).toggleClass('text-3', Boolean(wish));
    if (!typed.has(field)) field.value = wish ? show(wish.quantity) : field.defaultValue;
  }

  function change(field: HTMLInputElement, wish: Wish): void {
    const isUnderWay = wanted.has(field);
    wanted.set(field, wish);
    showWanted(field);
    // The bill has to wait for the last number.
    if (!isUnderWay) void track(sendWanted(field));
  }

  /** Takes over the number that the server has now. */
  function take(field: HTMLInputElement, quantity: number, line: ServerRecord): void {
    const change = quantity - savedNumber(field);
    inDoubt.delete(field);
    field.defaultValue = show(quantity);
    showWanted(field);
    saved?.(field, change, line);
  }

  /** Takes over what has changed on the server since the field was drawn. False when the clerk's own number isn't to be saved. */
  async function heedServer(field: HTMLInputElement, line: ServerRecord): Promise<boolean> {
    if (!current) return true;
    let now: number | undefined;
    let isOwn = false;
    do {
      isOwn = outdated.delete(field) || isOwn;
      now = await inTurn(() => current(line, field));
      // A piece that was scanned meanwhile may be missing in the answer, so the server is asked again.
    } while (outdated.has(field));
    if (now === undefined) return false;
    const known = savedNumber(field);
    const change = rounded(now - known);
    if (!change) return true;
    const wasSent = now === inDoubt.get(field);
    take(field, now, line);
    const { quantity, isTyped } = wanted.get(field)!;
    // The change is the clerk's own, so her new number counts without a question.
    if (wasSent || (isTyped && isOwn)) return quantity !== now;
    if (isTyped) return quantity !== now && mayReplace('数量', String(known), String(now), String(quantity));
    const sum = rounded(quantity + change);
    if (!isOwn) void VekApiUI.showToast(`数量有变化，现在是 ${sum}`);
    wanted.set(field, { quantity: sum, isTyped });
    showWanted(field);
    return sum >= 0 || Boolean(canBeNegative);
  }

  async function sendWanted(field: HTMLInputElement): Promise<void> {
    const line = lineOf(field);
    let sent: number;
    do {
      if (!(await heedServer(field, line))) break;
      sent = wanted.get(field)!.quantity;
      if (sent === savedNumber(field) && !savesAlways && !inDoubt.has(field)) break;
      if (await save(sent, field, line)) take(field, sent, line);
      else inDoubt.set(field, sent);
    } while (wanted.get(field)!.quantity !== sent);
    wanted.delete(field);
    showWanted(field);
  }

  function leave(field: HTMLInputElement): void {
    const isTyped = typed.delete(field);
    const quantity = read(field.value.trim());
    const isNew = isTyped && (wanted.has(field) || inDoubt.has(field) || field.value.trim() !== field.defaultValue);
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
      // The text is written back only when it differs, because that moves the cursor to the end.
      if (text !== field.value) field.value = text;
    })
    // Typing replaces the number, also after the keyboard's arrows. An iPhone would lose the selection when the finger lifts.
    .on('focusin click', '.quantity', ({ currentTarget }) => currentTarget.select())
    .on('mouseup', '.quantity', (event) => event.preventDefault())
    .on('keyup', '.quantity', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', '.quantity', ({ currentTarget }) => leave(currentTarget))
    .on('click', '.stepper:has(.quantity) > i', ({ currentTarget: sign }) =>
      step($(sign).siblings<HTMLInputElement>('.quantity')[0], $(sign).is(':first-child') ? -1 : 1),
    );
}
