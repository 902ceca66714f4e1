// A reviewer's remarks on the items of a report. A remark is saved whenever the reviewer leaves its field.
import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { mayReplace, queue, text } from 'kit';
import { elementOf } from './_items';
import type { DisplayPlanItem } from './_report';

interface Remarks {
  /** Loads all remarks from the server. */
  read: () => Promise<RequestResult>;
  /** The remark on this item in such a reply. */
  remarkIn: (found: RequestResult, itemId: string) => string;
  send: (itemId: string, remark: string) => Promise<unknown>;
  /** Called when the server has another remark than before: other things may have changed too. */
  refresh: () => unknown;
}

interface Remark {
  /** The server's remark, as last read. */
  known: string;
  /** What the reviewer has typed, until it is saved. */
  written?: string;
  hasFailed?: boolean;
}

export function keepRemarks({ read, remarkIn, send, refresh }: Remarks) {
  const remarks = new Map<string, Remark>();
  const saving = queue();
  const unsaved = () => [...remarks].filter(([, { written }]) => written !== undefined);

  const show = (itemId: string, remark = '', hasFailed = false) =>
    elementOf({ itemId }).find('.review > textarea').val(remark).toggleClass('failed', hasFailed);

  /**
   * Saves one remark. `now` is the server's remark. Answers what the server then has; undefined when the remark could not be
   * saved.
   */
  async function settle(itemId: string, remark: Remark, now: string): Promise<string | undefined> {
    const { known, written = '' } = remark;
    remark.known = now;
    if (now !== known) refresh();
    if (written === now || !(await mayReplace('评语', known, now, written))) return now;
    return (await send(itemId, written)) ? written : undefined;
  }

  async function saveAll(): Promise<void> {
    if (!unsaved().length) return;
    const now = await read();
    if (!now.success) void VekApiUI.showToast(now.msg || '评语保存失败');
    for (const [itemId, remark] of unsaved()) {
      const { written } = remark;
      const kept = now.success ? await settle(itemId, remark, remarkIn(now, itemId)) : undefined;
      remark.hasFailed = kept === undefined;
      if (kept !== undefined) remark.known = kept;
      // The reviewer may have gone on writing during the request.
      if (remark.written !== written) continue;
      if (kept !== undefined) delete remark.written;
      show(itemId, kept ?? written, remark.hasFailed);
    }
  }

  return {
    /** Fills the item's field with the server's remark, or with a typed one that isn't saved yet. */
    draw(item: DisplayPlanItem, review: ServerRecord): void {
      const [itemId, known] = [text(item, 'itemId'), text(review, 'remark')];
      const former = remarks.get(itemId);
      if (former?.written === undefined) {
        remarks.set(itemId, { known });
        return void show(itemId, known);
      }
      // The server may have saved the remark although the request failed.
      if (former.hasFailed) former.known = known;
      show(itemId, former.written, former.hasFailed);
    },

    write(field: HTMLTextAreaElement): void {
      const remark = remarks.get($(field).closest('.display-item').attr('item_id')!);
      // If the reviewer only taps into the field, nothing needs saving.
      if (remark && field.value !== (remark.written ?? remark.known)) remark.written = field.value;
    },

    /** Sends the unsaved remarks one after the other, and answers whether all are saved. */
    async save(): Promise<boolean> {
      await saving.run(saveAll);
      return !unsaved().length;
    },

    forget: () => remarks.clear(),
  };
}
