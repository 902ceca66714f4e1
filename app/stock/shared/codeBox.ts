// The box in which goods are typed or scanned into a bill. A page has one:
//
//     <div class="input-con sticky"><div class="input-con-main">
//       <div class="ipt-panel"><input class="ipt" id="sku" placeholder="款号或条码" enterkeyhint="done"></div>
//       <button type="button" class="input-btn icon-scan" tap="scan" aria-label="扫码"></button>
//     </div></div>
import { $, getStyleOrClothingByCode, openScanner, VekApiUI } from 'core';
import { covered, queue } from 'kit';
import { track } from './changes';
import { outdate } from './quantities';

export interface Code {
  /** As it was typed, in capitals. */
  code: string;
  /** The SKU or the style that it means; "" when nobody knows it. */
  id: string;
  /** 0 a SKU, 1 a style. */
  type: 0 | 1 | '';
  msg?: string;
}

export interface CodeBox {
  /** Takes a code, or else what stands in the box. */
  take(code?: string): Promise<void>;
  /** Opens the camera's scanner, whose code goes the same way. */
  scan(): void;
}

interface Options<T> {
  /** What else the page says at the moment of the entry: by the time the code is known, the person may have gone on. */
  note?: () => T;
  /** An entry opens something, which must not come up because the person has tapped elsewhere: leaving the box does nothing. */
  opens?: boolean;
}

/**
 * A hand scanner types its codes. They go into this box wherever the last tap was: who scans a piece a second doesn't look
 * whether the cursor still stands there.
 */
export function takeKeys(box: JQuery<HTMLInputElement>): void {
  document.addEventListener('keydown', ({ key, target }) => {
    if (key.length === 1 && key !== ' ' && !$(target as Element).is('input, textarea')) box.trigger('focus');
  });
}

/**
 * Makes the box `#sku` work. Each entry is booked once, whether it is left, confirmed or scanned: the box is empty at once
 * for the next one. What `book` answers with false, as after a failure, comes back into the box.
 */
export function codeBox<T = unknown>(
  book: (code: Code, noted: T) => unknown,
  { note = () => undefined as T, opens }: Options<T> = {},
): CodeBox {
  const box = $<HTMLInputElement>('#sku');
  const entries = queue();

  async function find(code: string, noted: T): Promise<void> {
    const asking = getStyleOrClothingByCode(code);
    const meaning = await (opens ? covered(asking) : asking);
    outdate();
    const isDone = meaning && (await book({ ...meaning, code }, noted)) !== false;
    if (!isDone && !box.val()) box.val(code);
  }

  function take(given?: string): Promise<void> {
    const code = String(given ?? box.val())
      .trim()
      .toUpperCase();
    if (given === undefined) box.val('').trigger('input');
    if (!code) return Promise.resolve();
    const noted = note();
    // Who scans quickly is ahead of the server.
    const turn = entries.run(() => find(code, noted));
    // Who leaves meanwhile wants nothing opened any more.
    return opens ? turn : track(turn);
  }

  takeKeys(box);
  // "change" comes once for each entry, on leaving the box or on Enter; never for what has only come back into it.
  box
    .on('change', () => void (opens || take()))
    .on('keyup', ({ key }) => {
      if (key !== 'Enter') return;
      box.trigger('blur');
      if (opens) void take();
    })
    // What has come back gives way to the next scan.
    .on('focus', () => void box.trigger('select'));
  return { take, scan: () => void openScanner((key) => void take(key)) };
}

/** For bills that take single pieces: the SKU's id, or nothing when the code means something else, which is told. */
export function skuOf({ id, type }: Code): string | undefined {
  if (id && type === 0) return id;
  void VekApiUI.showToast('请扫描正确的商品条码');
  return undefined;
}
