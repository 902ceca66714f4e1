import { number, save, text } from 'kit';
import type { MediaBoxes } from '../shared/mediaBoxes';
import { type PlanItem, Result } from '../shared/planItems';
import { type Entry, keptEntries } from './_keptEntries';

interface ItemSavingOptions {
  report_id: string;
  /** The name of the item's group. */
  type_name: string;
  /** Uploads the photos and videos that the server lacks. */
  upload: MediaBoxes['upload'];
  /** What the inspector has entered by now. */
  entered: () => Entry;
  /** Called after each save with the entry that the server has now, or without an entry, but with the server's reason. */
  ended: (saved?: Entry, reason?: string) => void;
}

interface ItemSaving {
  /** Saves what the inspector has entered, after the save that may be under way. */
  start(): void;
  /** Ends when no save is under way any more. */
  settled(): Promise<void>;
}

/** Saves an item of the plan each time the inspector has changed it. Until the server has the entry, the phone keeps it. */
export function createItemSaving(item: PlanItem, options: ItemSavingOptions): ItemSaving {
  const { report_id, type_name, upload, entered, ended } = options;
  const id = text(item, 'PLAN_DETAIL_ID');
  const entries = keptEntries(report_id);
  let isDue = false;
  /** Why the server has refused the last save. */
  let reason = '';
  let running: Promise<void> | undefined;

  /** Answers the entry that was saved; undefined after a failure. */
  async function send(): Promise<Entry | undefined> {
    const sent = await upload();
    const entry = entered();
    // The phone now remembers which photos are uploaded, so that they aren't uploaded again.
    entries.keep(id, entry);
    if (!sent) return undefined;
    const { score, isCounted, result, remark, media } = entry;
    const params = {
      report_id,
      plan_detail_id: id,
      type_name: type_name.trim(),
      item_name: text(item, 'ITEM_NAME').trim(),
      item_remark: `检查标准：${text(item, 'ITEM_REMARK')}`.trim(),
      total_score: number(item, 'TOTAL_SCORE'),
      score: score ?? 0,
      remark,
      upload_img: text(item, 'UPLOAD_IMG'),
      result: [Result.passed, Result.toMend].includes(result) ? result : '',
      is_score: isCounted ? '1' : '0',
      imgs: sent.photos,
      video_url: sent.videos,
    };
    const service = 'MiraBrelService.checkDepot.SaveCheckDepotReportItemsService';
    const failed = (msg: string) => {
      reason = msg;
      return '保存失败';
    };
    if (!(await save({ service, params, failed, repeatable: true, quiet: true }))) return undefined;
    // A change that was made during the save must still be saved. Photos that were left out are kept for another try, in case
    // the app ends.
    if (!isDue && media.every(({ stored }) => stored))
      entries.keep(id, isCounted && score === undefined ? { ...entry, isSaved: true } : undefined);
    return entry;
  }

  async function work(): Promise<void> {
    while (isDue) {
      isDue = false;
      reason = '';
      ended(await send(), reason);
    }
  }

  return {
    start() {
      entries.keep(id, entered());
      isDue = true;
      // Only one save runs at a time. Otherwise a slow photo could bring back an older score.
      running ??= work().finally(() => (running = undefined));
    },
    settled: async () => running,
  };
}
