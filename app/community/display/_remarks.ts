// What a reviewer writes to the items of a report. It is saved whenever he leaves a field.
import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { mayReplace, queue, text } from 'kit';
import { elementOf } from './_items';
import type { DisplayPlanItem } from './_report';

interface Remarks {
  /** Asks for all remarks as the server has them now. */
  read: () => Promise<RequestResult>;
  /** The one of this item in such a reply. */
  remarkIn: (found: RequestResult, itemId: string) => string;
  send: (itemId: string, remark: string) => Promise<unknown>;
  /** Called when a remark is another by now: more may have changed. */
  refresh: () => unknown;
}

interface Remark {
  /** What the server last answered. */
  known: string;
  /** What the server lacks. */
  written?: string;
  hasFailed?: boolean;
}

export function keepRemarks({ read, remarkIn, send, refresh }: Remarks) {
  const remarks = new Map<string, Remark>();
  const saving = queue();
  const unsaved = () => [...remarks].filter(([, { written }]) => written !== undefined);

  const show = (itemId: string, remark = '', hasFailed = false) =>
    elementOf({ itemId }).find('.review > textarea').val(remark).toggleClass('failed', hasFailed);

  /** Answers what the server has then, if that is known. */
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
      // The person may be writing on.
      if (remark.written !== written) continue;
      if (kept !== undefined) delete remark.written;
      show(itemId, kept ?? written, remark.hasFailed);
    }
  }

  return {
    /** Fills the item's field with what the server has, or with what it lacks. */
    draw(item: DisplayPlanItem, review: ServerRecord): void {
      const [itemId, known] = [text(item, 'itemId'), text(review, 'remark')];
      const former = remarks.get(itemId);
      if (former?.written === undefined) {
        remarks.set(itemId, { known });
        return void show(itemId, known);
      }
      // What could not be saved may have arrived all the same.
      if (former.hasFailed) former.known = known;
      show(itemId, former.written, former.hasFailed);
    },

    write(field: HTMLTextAreaElement): void {
      const remark = remarks.get($(field).closest('.display-item').attr('item_id')!);
      // Who only looks into the field changes nothing.
      if (remark && field.value !== (remark.written ?? remark.known)) remark.written = field.value;
    },

    /** Sends what the server lacks, in turn, and answers whether it has all. */
    async save(): Promise<boolean> {
      await saving.run(saveAll);
      return !unsaved().length;
    },

    forget: () => remarks.clear(),
  };
}
