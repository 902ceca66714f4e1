import type { Keyboard } from '../contract';
import type { Client } from '../windows/client';

/** The soft keyboard follows the focus: it goes when the input loses it, and comes when the input has it again. */
export function keyboardFor({ document }: Client): Keyboard {
  let last: HTMLElement | null = null;
  return {
    toggle() {
      const now = document.activeElement as HTMLElement | null;
      if (now?.matches('input, textarea, [contenteditable]')) {
        last = now;
        now.blur();
      } else {
        last?.focus();
      }
    },
  };
}
