// The box in which goods are typed or scanned into a bill. A page has one:
//
//     <div class="input-con sticky"><div class="input-con-main">
//       <div class="ipt-panel"><input class="ipt" id="sku" placeholder="款号或条码" enterkeyhint="done"></div>
//       <button type="button" class="input-btn icon-scan" tap="scan" aria-label="扫码"></button>
//     </div></div>
import { $, getStyleOrClothingByCode, openScanner, selectText, VekApiUI } from 'core';
import { covered, queue } from 'kit';
import { track } from './changes';
import { outdate } from './quantities';

export interface Code {
  /** The code as it was typed, in capitals. */
  code: string;
  /** The id of the SKU or style that the code means; "" when it is unknown. */
  id: string;
  /** 0 a SKU, 1 a style. */
  type: 0 | 1 | '';
  msg?: string;
}

export interface CodeBox {
  /** Takes a code, or else what stands in the box. */
  take(code?: string): Promise<void>;
  /** Opens the camera's scanner, whose code is taken in the same way. */
  scan(): void;
}

interface Options<T> {
  /** Reads what else counts for an entry, at that moment: by the time the code is known, the clerk may have changed it. */
  note?: () => T;
  /** Whether an entry opens something. Leaving the box then does nothing, because a tap elsewhere must not open anything. */
  opens?: boolean;
}

/**
 * Leads the codes of a hand scanner, which types them, into this box. A clerk who scans a piece a second doesn't look whether the
 * cursor still stands there.
 */
export function takeKeys(box: JQuery<HTMLInputElement>): void {
  document.addEventListener('keydown', ({ key, target }) => {
    if (key.length === 1 && key !== ' ' && !$(target as Element).is('input, textarea')) box.trigger('focus');
  });
}

/**
 * Makes the box `#sku` work. Each entry is booked once, whether the clerk leaves the box, presses Enter or scans. The box is
 * emptied at once for the next entry. A code for which `book` answers false, as after a failure, comes back into the box.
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
    // A clerk who scans quickly is ahead of the server, so the codes wait for their turn.
    const turn = entries.run(() => find(code, noted));
    // A clerk who leaves meanwhile wants nothing opened any more, so the window doesn't wait for that.
    return opens ? turn : track(turn);
  }

  takeKeys(box);
  box
    // This comes when the box is left with a new code, but not for one that has only come back. Enter sends that one again.
    .on('change', () => void (opens || take()))
    .on('keydown', ({ key }) => void (key === 'Enter' && take()))
    .on('keyup', ({ key }) => void (key === 'Enter' && box.trigger('blur')))
    // A code may have come back, which the next one replaces.
    .on('focus', selectText);
  return { take, scan: () => void openScanner((key) => void take(key)) };
}

/** The SKU's id, for bills that take single pieces. Undefined when the code means something else, which is shown. */
export function skuOf({ id, type }: Code): string | undefined {
  if (id && type === 0) return id;
  void VekApiUI.showToast('请扫描正确的商品条码');
  return undefined;
}
