import { $, VekApiUI } from 'core';
import { isReturn } from '../_sale';

/** The tap that has ended the typing reaches its button before the loading overlay covers it. */
const tapLasts = 300;

/** Covers the page a moment later, while a request runs that was started by leaving a box. */
export async function coveredSoon<T>(asked: Promise<T>, message?: string): Promise<T> {
  const covering = setTimeout(() => VekApiUI.loader.show(message), tapLasts);
  const answer = await asked;
  clearTimeout(covering);
  VekApiUI.loader.hide(100);
  return answer;
}

/** A box for a number that goes on the bill when the box is left. `apply` answers false when it hasn't. */
export function entry(selector: string, apply: (code: string) => Promise<boolean>) {
  let last: { code: string; done: Promise<boolean> } | undefined;
  return {
    enter(): void {
      const box = $(selector);
      const code = String(box.val()).trim();
      box.val(code);
      if (!code || isReturn() || code === last?.code) return;
      // A scanner enters the next number before the server has answered.
      const done = Promise.resolve(last?.done).then(() => apply(code));
      last = { code, done };
      void done.finally(() => last?.done === done && (last = undefined));
    },

    /** Who taps on from the box wants its number on the bill first. False when that has come to nothing. */
    isDone: async (): Promise<boolean> => last?.done ?? true,
  };
}
