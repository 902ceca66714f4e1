import { $, VekApiUI } from 'core';
import { queue } from 'kit';
import { isReturn } from '../_sale';

/** How long the tap that has ended the typing takes to reach its button. The loading overlay waits for that. */
const tapMilliseconds = 300;

/** Covers the page during a request that was started by leaving a box, but not at once: the same tap has to reach its button. */
export async function coveredSoon<T>(asked: Promise<T>, message?: string): Promise<T> {
  const covering = setTimeout(() => VekApiUI.loader.show(message), tapMilliseconds);
  const answer = await asked;
  clearTimeout(covering);
  VekApiUI.loader.hide(100);
  return answer;
}

/** A box whose number is put on the bill by `apply` when the clerk leaves it. `apply` answers false when that fails. */
export function entry(selector: string, apply: (code: string) => Promise<boolean>) {
  const codes = queue();
  let last: { code: string; done: Promise<boolean> } | undefined;
  return {
    enter(): void {
      const box = $(selector);
      const code = String(box.val()).trim();
      box.val(code);
      if (!code || isReturn() || code === last?.code) return;
      // A scanner may enter the next number before the server has answered.
      const done = codes.run(() => apply(code));
      last = { code, done };
      void done.finally(() => last?.done === done && (last = undefined));
    },

    /** Waits until the number in the box is on the bill. False when it could not be added. */
    isDone: async (): Promise<boolean> => last?.done ?? true,
  };
}
