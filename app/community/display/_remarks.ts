// What a reviewer writes to the items of a report. It is saved whenever he leaves a field.
import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { elementOf } from './_items';
import type { DisplayPlanItem } from './_report';

interface Remarks {
  /** Asks for all remarks as the server has them now. */
  read: () => Promise<RequestResult>;
  /** The one of this item in such a reply. */
  remarkIn: (found: RequestResult, itemId: string) => string;
  send: (itemId: string, remark: string) => Promise<unknown>;
  /** Called when a colleague has written too: he may have done more. */
  refresh: () => unknown;
}

interface Remark {
  /** What the server had when it was last heard, and what was sent since: that may have arrived. */
  known: string[];
  /** What the server lacks. */
  written?: string;
  hasFailed?: boolean;
}

export function keepRemarks({ read, remarkIn, send, refresh }: Remarks) {
  const remarks = new Map<string, Remark>();
  let saving: Promise<unknown> = Promise.resolve();
  const unsaved = () => [...remarks].filter(([, { written }]) => written !== undefined);

  const show = (itemId: string, remark = '', hasFailed = false) =>
    elementOf({ itemId }).find('.review > textarea').val(remark).toggleClass('failed', hasFailed);

  /** Two reviewers may be at the same report: whether the colleague's remark stays. */
  async function staysTheirs({ known, written }: Remark, theirs: string): Promise<boolean> {
    if (theirs === written || known.includes(theirs)) return false;
    refresh();
    if (written === known[0]) return true;
    const msg = `同事刚写了评语“${theirs}”，要换成您写的吗？`;
    return theirs !== '' && !(await VekApiUI.confirmPop({ msg, sureText: '换成我的', cancelText: '保留' }));
  }

  /** Answers what the server has then, if that is known. */
  async function settle(itemId: string, remark: Remark, theirs: string): Promise<string | undefined> {
    const { known, written = '' } = remark;
    if (await staysTheirs(remark, theirs)) return theirs;
    known.push(written);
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
      if (kept !== undefined) remark.known = [kept];
      // The person may be writing on.
      if (remark.written !== written) continue;
      if (kept !== undefined) delete remark.written;
      show(itemId, kept ?? written, remark.hasFailed);
    }
  }

  return {
    /** Fills the item's field with what the server has, or with what it lacks. */
    draw(item: DisplayPlanItem, review: ServerRecord): void {
      const itemId = text(item, 'itemId');
      const former = remarks.get(itemId);
      if (former?.written !== undefined) return void show(itemId, former.written, former.hasFailed);
      remarks.set(itemId, { known: [text(review, 'remark')] });
      show(itemId, text(review, 'remark'));
    },

    write(field: HTMLTextAreaElement): void {
      const remark = remarks.get($(field).closest('.display-item').attr('item_id')!);
      if (remark) remark.written = field.value;
    },

    /** Sends what the server lacks, in turn, and answers whether it has all. */
    async save(): Promise<boolean> {
      saving = saving.then(saveAll);
      await saving;
      return !unsaved().length;
    },

    forget: () => remarks.clear(),
  };
}
