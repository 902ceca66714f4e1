// The items of an inspection plan by their groups. The page's style sheet imports `planItems.css`.
import { $, createRows, definePage, html, loadImageUrl, type Markup, type ServerRecord, Vek } from 'core';
import { number, rowsOf, stateLook, text } from 'kit';
import { photosAndVideos } from './media';
import templates from './planItems.html';

$(document.body).append(templates);

export type PlanItem = ServerRecord;
export type PlanItemGroup = ServerRecord;

/** The codes of an item's `RESULT`. */
export const Result = { toMend: '0', passed: '1', inReview: '2', mended: '3' };

const marks: Record<string, string> = { [Result.toMend]: '待整改', [Result.inReview]: '待审核', [Result.mended]: '已整改' };

const raw = (item: PlanItem, name: string): unknown => Vek.getVal(item, name, '1');

/** Some items are looked at but give no points. An empty `IS_SCORE` says so too, but a missing one doesn't. */
export const isScored = (item: PlanItem): boolean => Number(raw(item, 'IS_SCORE') ?? 1) !== 0;

export const isChecked = (item: PlanItem): boolean => number(item, 'REPORT_ID') > 0;

/** The score that the item has reached; "-" for an item without points. */
export const scoreOf = (item: PlanItem): string =>
  !isScored(item) || ['-', '-/'].includes(text(item, 'SCORE')) ? '-' : String(number(item, 'SCORE'));

/** "8/10分，得分率80%" */
export function pointsOf(item: PlanItem): Markup {
  const rate = isScored(item) && raw(item, 'SCORE_RATE') !== 0 && text(item, 'SCORE_RATE');
  return html`<b class="figure">${scoreOf(item)}</b>/${text(item, 'TOTAL_SCORE')}分${rate && `，得分率${number(item, 'SCORE_RATE')}%`}`;
}

/** A tag that says what became of an item that didn't pass. */
export function markOf(item: PlanItem): Markup {
  const name = marks[text(item, 'RESULT')];
  return name ? html`<i class="tag ${stateLook(name)}">${name}</i>` : html``;
}

/** "3/12项，26/100分" */
export const figuresOf = (group: PlanItemGroup): Markup =>
  html`<b class="ch-item">${text(group, 'checked_num')}</b>/${text(group, 'plan_num')}项，<b class="ch-score">${text(group, 'checked_score')}</b>/${text(group, 'sum_score')}分`;

interface PlanItemsOptions {
  /** The id of the item's template. Without it a tap on an item runs the page's `openItem`. */
  item?: string;
  /** More fields for that template, beside the item's own. */
  fields?: (item: PlanItem) => ServerRecord;
  /** The markup beside the group's name. */
  figures?: (group: PlanItemGroup) => Markup | string;
  /** Finds the items of a group. Without this function they are in `result_data`. */
  items?: (group: PlanItemGroup) => unknown;
}

/**
 * Draws each group as a card with its items, and answers how many items there are. A tap within an item hands on the item's
 * record. An item's row has `check` "1" once the item has been rated.
 */
export function drawPlanItems(at: string | JQuery, groups: PlanItemGroup[], options: PlanItemsOptions = {}): number {
  const { item: template = 'check-type-item', fields, figures = figuresOf } = options;
  const { items = (group) => raw(group, 'result_data') } = options;
  const place = $(at as string)
    .removeClass('loading')
    .empty();
  let count = 0;
  for (const group of groups) {
    const [card] = createRows($('#check-type').html(), [group], () => ({ figures: figures(group) }));
    const rows = createRows($(`#${template}`).html(), rowsOf(items(group)), (item) => ({
      IS_CHECKED: isChecked(item) ? '1' : '0',
      points: pointsOf(item),
      mark: markOf(item),
      ...fields?.(item),
    }));
    count += rows.length;
    $(card!).find('.ch-type-items').append(rows).end().appendTo(place);
  }
  loadImageUrl(place);
  return count;
}

const verdicts: Record<string, string> = { '': '已通过', [Result.passed]: '已通过' };

interface FindingsOptions extends Pick<PlanItemsOptions, 'figures' | 'items'> {
  /** The text of the link in the line with the score; empty for no link. */
  link: (item: PlanItem) => string;
  open: (item: PlanItem) => unknown;
}

// Each place has its own `open`. With several reports in tabs, the report that came last needn't be the one that is shown.
definePage({ openFinding: (item: PlanItem, line: HTMLElement) => void $(line).closest('.findings').data('open')(item) });

/** Draws what an inspector found, only to be read. Each item unfolds its standard, score, remark, photos and videos. */
export function drawFindings(at: string | JQuery, groups: PlanItemGroup[], options: FindingsOptions): number {
  const { link, open, ...others } = options;
  $(at as string)
    .addClass('findings')
    .data('open', open);
  const fields = (item: PlanItem) => ({
    score: text(item, 'SCORE') + (isScored(item) ? '' : '(不参与评分)'),
    link: link(item),
    isFinal: !link(item),
    verdict: verdicts[text(item, 'RESULT')] ?? (marks[text(item, 'RESULT')] ? '待整改' : ''),
    ...photosAndVideos(text(item, 'IMGS'), text(item, 'VIDEO_URL')),
  });
  return drawPlanItems(at, groups, { ...others, item: 'finding', fields });
}
