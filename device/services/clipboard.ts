import type { Clipboard } from '../contract';

/** The text on the phone's own clipboard. Texts are also exchanged with the browser's clipboard if the browser allows it. */
let kept: string | null = null;

export const clipboard: Clipboard = {
  async write(text) {
    kept = text;
    await navigator.clipboard?.writeText(text).catch(() => undefined);
    return { ok: true };
  },
  async read() {
    const outside = await navigator.clipboard?.readText?.().catch(() => null);
    const text = outside || kept;
    return text === null || text === undefined ? { ok: false, error: '剪贴板是空的' } : { ok: true, text };
  },
};
