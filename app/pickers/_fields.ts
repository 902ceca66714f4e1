import { $ } from 'core';

/** Puts a text into a field as if it had been typed, so that its clear icon comes and goes with it. */
export function fill(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** The icon beside a field empties it; the cursor stays there. Pages enter this as their function `clear`. */
export function clear(_record: unknown, icon: HTMLElement): void {
  const [field] = $(icon).closest('.input-con-main').find<HTMLInputElement>('.ipt');
  fill(field, '');
  field.focus();
}
