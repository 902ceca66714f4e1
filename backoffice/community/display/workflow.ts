// How a store's report on a display task moves on: handed in, audited by the region, approved by head office.
import type { DisplayEffect, DisplayItem, DisplayReport, DisplayReview, ItemProgress } from './tables/displayTasks';

/** The states of a report, and of each of its items. */
export const Result = { toAudit: '0', toApprove: '1', auditFailed: '2', approved: '3', approvalFailed: '4' };

/** A review by "0" the regional auditor, "1" head office. */
export type ReviewKind = '0' | '1';
const audit: ReviewKind = '0';

export const isSubmitted = ({ rounds }: DisplayReport): boolean => rounds.length > 0;
export const isRejected = ({ state }: DisplayReport): boolean => state === Result.auditFailed || state === Result.approvalFailed;

/** The review that the report waits for; undefined while the report is with the store, and once it is approved. */
export function awaitedReview(report: DisplayReport): ReviewKind | undefined {
  if (!isSubmitted(report)) return undefined;
  return ({ [Result.toAudit]: '0', [Result.toApprove]: '1' } as const)[report.state];
}

/** An item that has passed the audit can't be audited again, and an approved item can't be reviewed at all. */
export const isJudged = ({ state }: ItemProgress, kind: ReviewKind): boolean =>
  state === Result.approved || (kind === audit && state === Result.toApprove);

/** The store can't change an item that has passed a review. */
export const isLocked = ({ state }: ItemProgress): boolean => state === Result.toApprove || state === Result.approved;

/** The places for photos and videos: one beside each sample, or one ("-1") for the item as a whole. */
export const placesOf = ({ samples }: DisplayItem): string[] => (samples.length ? samples.map(({ id }) => id) : ['-1']);

/** "0" nothing was uploaded yet, "1" something, "2" a photo or video in each place. */
export function uploadState(item: DisplayItem, effects: DisplayEffect[]): string {
  const places = placesOf(item);
  const filled = places.filter((place) => effects.some(({ itemId, sampleId }) => itemId === item.id && sampleId === place));
  return filled.length === places.length ? '2' : filled.length ? '1' : '0';
}

/**
 * Hands the report in. Each time starts a new round, which keeps the photos and videos of that moment. While the report still waits
 * for its audit, what the auditor has said so far goes on to the new round.
 */
export function submit(report: DisplayReport, at: string): void {
  const reviews = awaitedReview(report) ? report.rounds.at(-1)!.reviews.splice(0) : [];
  report.rounds.push({ at, effects: [...report.effects], reviews });
  Object.assign(report, { state: Result.toAudit, date: at });
}

/** The review of an item in the current round. If there is none yet, an empty one is added. */
export function reviewOf(report: DisplayReport, itemId: string, kind: ReviewKind): DisplayReview {
  const { reviews } = report.rounds.at(-1)!;
  const known = reviews.find((one) => one.itemId === itemId && one.kind === kind);
  if (known) return known;
  const review: DisplayReview = { itemId, kind, result: '', remark: '', media: [], userId: '', at: '' };
  reviews.push(review);
  return review;
}

/** The store has changed an item's photos: what the auditor has decided about the former ones no longer holds. */
export function reopen(report: DisplayReport, itemId: string): void {
  if (awaitedReview(report)) reviewOf(report, itemId, audit).result = '';
}

/** Ends a review. Items without a decision of their own get the report's. */
export function decide(report: DisplayReport, isPassed: boolean, userId: string, at: string): void {
  const kind = awaitedReview(report)!;
  const [passed, failed] = kind === audit ? [Result.toApprove, Result.auditFailed] : [Result.approved, Result.approvalFailed];
  for (const item of report.items.filter((one) => !isJudged(one, kind))) {
    const review = reviewOf(report, item.itemId, kind);
    Object.assign(review, { result: review.result || (isPassed ? '0' : '1'), userId, at });
    item.state = review.result === '0' ? passed : failed;
    if (review.result === '1') item.rejections++;
  }
  report.state = isPassed ? passed : failed;
  if (!isPassed) report.rejections++;
}
