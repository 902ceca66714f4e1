// One item of the plan, which the inspector rates within the list.
import { $, createRows, html, onSlideIcoClick, onVekOpClick, Vek } from 'core';
import { mediaOf, number, text } from 'kit';
import { type MediaBoxes, mediaBoxes } from '../shared/mediaBoxes';
import { isChecked, isScored, type PlanItem, pointsOf, Result } from '../shared/planItems';
import { createItemSaving } from './_itemSaving';
import { type Entry, keptEntries } from './_keptEntries';
import { scoresUpTo } from './_scores';

interface ItemFormOptions {
  report_id: string;
  /** The name of the item's group. */
  type_name: string;
  /** Called after each save of the item, even if it failed. */
  saveEnded: () => void;
}

export interface ItemForm {
  id: string;
  fullScore: number;
  /** The points that the server has for the item. */
  score(): number;
  /** True when the item is rated and the server has that rating. */
  isEvaluated(): boolean;
  /** True when the inspector has rated the item, even if only the phone has that rating. */
  isRated(): boolean;
  /** True when the last try to save the item has failed. */
  isUnsaved(): boolean;
  /** True when the server may have something for the item, even if it is only a remark. */
  isBegun(): boolean;
  hasFailed(): boolean;
  isScored(): boolean;
  /** Ends when no save is under way any more. */
  settled(): Promise<unknown>;
  /** Tries again to save what could not be saved. */
  saveUnsaved(): Promise<void>;
  toggle(): Promise<void>;
  /** Unfolds the item and brings it into view. */
  reveal(): Promise<void>;
  toggleOthers(isShown?: boolean): void;
  areOthersShown(): boolean;
}

const looks: Record<string, string> = { [Result.toMend]: 'danger', [Result.inReview]: 'waiting', [Result.mended]: 'success' };

/**
 * An item is "begun" when the server may have something for it, for example a remark, but no rating. It is "unsaved" when its last
 * save has failed, or was cut off by the end of the app.
 */
type State = 'untouched' | 'begun' | 'rated' | 'unsaved';

/** An item that is to count needs a score. */
const isRating = ({ isCounted, score }: Entry) => !isCounted || score !== undefined;

/** `element` is the item's row. Its details are drawn only when the inspector first opens them. */
export function createItemForm(element: JQuery, item: PlanItem, options: ItemFormOptions): ItemForm {
  const fullScore = number(item, 'TOTAL_SCORE');
  const id = text(item, 'PLAN_DETAIL_ID');
  const kept = keptEntries(options.report_id).of(id);
  const unsaved = kept?.isSaved ? undefined : kept;
  /** The server has the entry, but its score is a 0 that nobody has given. */
  const isUnscored = Boolean(kept?.isSaved) && !number(item, 'SCORE');
  /** The score that the server has. The plan may have had other steps when the inspector gave it. */
  const given = Vek.isNumber(text(item, 'SCORE')) && !isUnscored ? number(item, 'SCORE') : undefined;
  /** What the inspector has entered. */
  const entry: Entry = unsaved ?? {
    score: given,
    isCounted: isScored(item),
    result: text(item, 'RESULT') || Result.passed,
    remark: text(item, 'REMARK'),
    media: mediaOf(text(item, 'IMGS'), text(item, 'VIDEO_URL')),
  };

  /** The points that the server has. */
  let reached = isScored(item) ? given : undefined;
  let state: State = 'untouched';
  if (unsaved) state = 'unsaved';
  else if (isChecked(item)) state = isUnscored ? 'begun' : 'rated';

  const details = element.find('.vek-slide-con');
  let boxes: MediaBoxes | undefined;
  let othersShown = entry.media.length > 0 || Boolean(entry.remark) || entry.result === Result.toMend;

  /** `reason` is why the server has refused the item. */
  function mark(reason = ''): void {
    const tag =
      state === 'unsaved'
        ? html`<i class="tag danger" tap="">未保存，点击重试</i>`
        : state === 'rated' && html`<i class="tag ${looks[entry.result] ?? ''}">已评</i>`;
    element
      .attr({ check: state === 'rated' ? '1' : '0', result: entry.result })
      .find('.item-mark')
      .html(html`${tag}`);
    const rate = reached && Vek.getFloatValue((reached / fullScore) * 100);
    const points = pointsOf({ SCORE: reached ?? '-', TOTAL_SCORE: fullScore, SCORE_RATE: rate ?? '' });
    element.find('.row-line').first().html(points).next().text(reason).toggleClass('dn', !reason);
  }

  const saving = createItemSaving(item, {
    ...options,
    upload: () => boxes!.upload(),
    entered: () => ({ ...entry, media: boxes!.shown() }),
    ended(saved, reason) {
      if (!saved) state = 'unsaved';
      else {
        reached = saved.isCounted ? saved.score : undefined;
        state = isRating(saved) ? 'rated' : 'begun';
      }
      mark(reason);
      options.saveEnded();
    },
  });

  function saveChange(): void {
    if (!boxes) draw();
    entry.remark = String(details.find('textarea').val());
    if (state === 'untouched') state = 'begun';
    saving.start();
  }

  function show(): void {
    details.find('.scored').toggleClass('dn', !entry.isCounted);
    details.find('.others').toggleClass('dn', !othersShown);
    details.find('.others-toggle').toggleClass('open', othersShown);
  }

  function draw(): void {
    const chips = scoresUpTo(fullScore, number(item, 'INTERVAL_SCORE')).map(
      (one) => html`<span class="vek-op ${one === entry.score && 'checked'}" tap="" val="${one}">${one}</span>`,
    );
    details.empty().append(createRows($('#details').html(), [item], () => ({ scores: html`${chips}`, REMARK: entry.remark })));
    details.find('.not-scored > .vek-op').toggleClass('checked', !entry.isCounted);
    details.find(`.result > [val="${entry.result}"]`).addClass('checked');
    boxes = mediaBoxes(details.find('.media'), { media: entry.media, changed: saveChange });
    show();
  }

  const onChip = (group: string, change: (value: string, isChosen: boolean) => void) =>
    details.on('click', `${group} > .vek-op`, ({ currentTarget }) => {
      onVekOpClick(currentTarget, (isChosen) => change(currentTarget.getAttribute('val') ?? '', isChosen));
      saveChange();
    });
  onChip('.scores', (value) => (entry.score = Number(value)));
  onChip('.result', (value) => (entry.result = value));
  onChip('.not-scored', (_, isChosen) => {
    entry.isCounted = !isChosen;
    othersShown ||= entry.isCounted;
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
    isEvaluated: () => state === 'rated',
    isRated: () => state === 'rated' || (state === 'unsaved' && isRating(entry)),
    isUnsaved: () => state === 'unsaved',
    isBegun: () => state !== 'untouched',
    hasFailed: () => entry.result === Result.toMend,
    isScored: () => entry.isCounted,
    settled: saving.settled,
    async saveUnsaved() {
      // If a photo is still being taken, it is saved by itself as soon as it is there.
      await boxes?.settled();
      if (state === 'unsaved') saveChange();
      await saving.settled();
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
