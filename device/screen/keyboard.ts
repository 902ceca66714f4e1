import type { Keyboard } from '../contract';
import type { Client } from '../windows/client';

/**
 * The browser shows the soft keyboard while an input has the focus. So the keyboard is hidden by taking the focus away,
 * and shown by giving it back.
 */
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
