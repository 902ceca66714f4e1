// One item of the plan, which the inspector rates within the list.
import { $, createRows, html, onSlideIcoClick, onVekOpClick, Vek } from 'core';
import { mediaOf, number, save, text } from 'kit';
import { type MediaBoxes, mediaBoxes } from '../shared/mediaBoxes';
import { isChecked, isScored, type PlanItem, pointsOf, Result } from '../shared/planItems';
import { type Entry, memoryOf } from './_memory';
import { scoresUpTo } from './_scores';

interface ItemFormOptions {
  report_id: string;
  /** The name of the item's group. */
  type_name: string;
  /** Called when the item was saved, or could not be saved. */
  settled: () => void;
}

export interface ItemForm {
  id: string;
  fullScore: number;
  /** The points that the server has for the item. */
  score(): number;
  /** True when the item is rated and the server has that rating. */
  isEvaluated(): boolean;
  /** True when the server may have something for the item, even if it is only a remark. */
  isBegun(): boolean;
  hasFailed(): boolean;
  isScored(): boolean;
  /** Ends when no save is on its way any more. */
  settle(): Promise<unknown>;
  /** Tries again to save what could not be saved. Answers whether the server then has everything. */
  keep(): Promise<boolean>;
  toggle(): Promise<void>;
  /** Unfolds the item and brings it into view. */
  reveal(): Promise<void>;
  toggleOthers(isShown?: boolean): void;
  areOthersShown(): boolean;
}

const looks: Record<string, string> = { [Result.toMend]: 'danger', [Result.inReview]: 'waiting', [Result.mended]: 'success' };

/** `element` is the item's row. Its details are drawn only when the inspector first opens them. */
export function createItemForm(element: JQuery, item: PlanItem, options: ItemFormOptions): ItemForm {
  const fullScore = number(item, 'TOTAL_SCORE');
  const id = text(item, 'PLAN_DETAIL_ID');
  const memory = memoryOf(options.report_id);
  const kept = memory.entry(id);
  const unsaved = kept?.isSaved ? undefined : kept;
  const isStillUnscored = Boolean(kept?.isSaved) && !number(item, 'SCORE');
  /** The score that the server has. The plan may have had other steps when the inspector gave it. */
  const given = Vek.isNumber(text(item, 'SCORE')) && !isStillUnscored ? number(item, 'SCORE') : undefined;
  const details = element.find('.vek-slide-con');
  let boxes: MediaBoxes | undefined;

  const media = unsaved?.media ?? mediaOf(text(item, 'IMGS'), text(item, 'VIDEO_URL'));
  // What the inspector has entered.
  let { score, isCounted, result, remark }: Entry = unsaved ?? {
    score: given,
    isCounted: isScored(item),
    result: text(item, 'RESULT') || Result.passed,
    remark: text(item, 'REMARK'),
  };
  let othersShown = media.length > 0 || Boolean(remark) || result === Result.toMend;

  /** The points that the server has. */
  let reached = isScored(item) ? given : undefined;
  let isLost = Boolean(unsaved);
  let isBegun = isChecked(item) || isLost;
  let isKnown = isChecked(item) && !isLost && !isStillUnscored;
  let running: Promise<void> | undefined;
  let isDue = false;

  function mark(): void {
    const tag = isLost
      ? html`<i class="tag danger" tap="">未保存，点击重试</i>`
      : isKnown && html`<i class="tag ${looks[result] ?? ''}">已评</i>`;
    element
      .attr({ check: isKnown ? '1' : '0', result })
      .find('.item-mark')
      .html(html`${tag}`);
    const rate = reached && Vek.getFloatValue((reached / fullScore) * 100);
    const points = pointsOf({ SCORE: reached ?? '-', TOTAL_SCORE: fullScore, SCORE_RATE: rate ?? '' });
    element.find('.row-line').first().html(points);
  }

  /** Makes the phone remember what the inspector has entered so far. */
  function keepEntry() {
    const entry = { score, isCounted, result, remark, media: boxes!.shown() };
    memory.keep(id, entry);
    return entry;
  }

  async function send(): Promise<boolean> {
    const sent = await boxes!.upload();
    // The phone now remembers which photos are uploaded, so that they aren't uploaded again.
    const entry = keepEntry();
    if (!sent) return false;
    const params = {
      report_id: options.report_id,
      plan_detail_id: id,
      type_name: options.type_name.trim(),
      item_name: text(item, 'ITEM_NAME').trim(),
      item_remark: `检查标准：${text(item, 'ITEM_REMARK')}`.trim(),
      total_score: fullScore,
      score: score ?? 0,
      remark,
      upload_img: text(item, 'UPLOAD_IMG'),
      result: [Result.passed, Result.toMend].includes(result) ? result : '',
      is_score: isCounted ? '1' : '0',
      imgs: sent.photos,
      video_url: sent.videos,
    };
    const service = 'MiraBrelService.checkDepot.SaveCheckDepotReportItemsService';
    const saved = await save({ service, params, failed: () => '保存失败', repeatable: true, quiet: true });
    if (!saved) return false;
    reached = entry.isCounted ? entry.score : undefined;
    // What was changed during the save must still be saved. Photos that were left out are kept for another try, in case the app
    // ends.
    if (!isDue && entry.media.every(({ stored }) => stored))
      memory.keep(id, entry.isCounted && entry.score === undefined ? { ...entry, isSaved: true } : undefined);
    return true;
  }

  async function work(): Promise<void> {
    while (isDue) {
      isDue = false;
      isLost = !(await send());
      isKnown = !isLost && (!isCounted || score !== undefined);
      mark();
      options.settled();
    }
  }

  /**
   * Only one save runs at a time, and each takes the item as it is by then. Otherwise a slow photo could bring back an older
   * score.
   */
  function saveChange(): void {
    if (!boxes) draw();
    remark = String(details.find('textarea').val());
    keepEntry();
    isBegun = isDue = true;
    running ??= work().finally(() => (running = undefined));
  }

  function show(): void {
    details.find('.scored').toggleClass('dn', !isCounted);
    details.find('.others').toggleClass('dn', !othersShown);
    details.find('.others-toggle').toggleClass('open', othersShown);
  }

  function draw(): void {
    const chips = scoresUpTo(fullScore, number(item, 'INTERVAL_SCORE')).map(
      (one) => html`<span class="vek-op ${one === score && 'checked'}" tap="" val="${one}">${one}</span>`,
    );
    details.empty().append(createRows($('#details').html(), [item], () => ({ scores: html`${chips}`, REMARK: remark })));
    details.find('.not-scored > .vek-op').toggleClass('checked', !isCounted);
    details.find(`.result > [val="${result}"]`).addClass('checked');
    boxes = mediaBoxes(details.find('.media'), { media, changed: saveChange });
    show();
  }

  const onChip = (group: string, change: (value: string, isChosen: boolean) => void) =>
    details.on('click', `${group} > .vek-op`, ({ currentTarget }) => {
      onVekOpClick(currentTarget, (isChosen) => change(currentTarget.getAttribute('val') ?? '', isChosen));
      saveChange();
    });
  onChip('.scores', (value) => (score = Number(value)));
  onChip('.result', (value) => (result = value));
  onChip('.not-scored', (_, isChosen) => {
    isCounted = !isChosen;
    othersShown ||= isCounted;
    show();
  });
  details.on('change', 'textarea', saveChange);
  details.on('click', '.icon-clear', () => {
    details.find('textarea').val('');
    saveChange();
  });
  details.on('click', '.others-toggle', () => form.toggleOthers());
  element.on('click', '.item-mark > [tap]', saveChange);

  const form: ItemForm = {
    id,
    fullScore,
    score: () => reached ?? 0,
    isEvaluated: () => isKnown,
    isBegun: () => isBegun,
    hasFailed: () => result === Result.toMend,
    isScored: () => isCounted,
    settle: async () => running,
    async keep() {
      // If a photo is still being taken, it is saved by itself as soon as it is there.
      await boxes?.settled();
      if (isLost) saveChange();
      await running;
      return !isLost;
    },
    areOthersShown: () => othersShown,

    async toggle() {
      if (!boxes) draw();
      await onSlideIcoClick(element);
    },

    async reveal() {
      if (!details.is(':visible')) await form.toggle();
      element[0]!.scrollIntoView({ block: 'center' });
    },

    toggleOthers(isShown = !othersShown) {
      othersShown = isShown;
      show();
    },
  };
  mark();
  return form;
}
