import type { PromotionItem } from '../../promotions/activities/tables/promotions';
import { costOf, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Bill, BillLine } from '../tables/selling';
import { isReturn } from './open';

// A promotion lowers prices only if the bill earns several that exclude each other, and the clerk has chosen this one.

const digitsOf = (text: string): number => Number(/\d+/.exec(text)?.[0] ?? 0);

const classOf = (db: Database, { skuId }: BillLine): string => byId(db.styles, byId(db.skus, skuId)!.styleId)!.classCode;

/** What an offer does to a bill: the lines that get cheaper, and the part of their price that is left. */
interface Reduction {
  item: PromotionItem;
  lines: BillLine[];
  share: number;
  /** The offer as the clerk reads it: "减120元". */
  offer: string;
}

/** Works out what an offer takes off, by the mode of the offer; undefined when the bill doesn't earn the offer. */
const reductions: Record<string, (db: Database, bill: Bill, item: PromotionItem) => Omit<Reduction, 'item'> | undefined> = {
  /** An amount off, from a certain total on. */
  1000(db, bill, { steps, mainClasses }) {
    const lines = bill.lines.filter((line) => !mainClasses || mainClasses.includes(classOf(db, line)));
    const due = lines.reduce((sum, line) => sum + costOf(line), 0);
    const step = steps.filter(({ condition }) => digitsOf(condition) <= due).at(-1);
    return step && { lines, share: 1 - digitsOf(step.offer) / due, offer: step.offer };
  },

  /** A discount for buying goods of two kinds together. */
  1100(db, bill, { steps, mainClasses, secondClasses }) {
    const groups = [mainClasses, secondClasses].map((classes) =>
      bill.lines.filter((line) => classes?.includes(classOf(db, line))),
    );
    const { offer } = steps[0]!;
    return groups.every(({ length }) => length) ? { lines: groups.flat(), share: digitsOf(offer) / 100, offer } : undefined;
  },
};

const runsToday = (db: Database, bill: Bill, { promotionId }: PromotionItem): boolean => {
  const { begin, end, storeIds } = byId(db.promotions, promotionId)!;
  return begin <= day() && (!end || day() <= end) && (!storeIds.length || storeIds.includes(bill.storeId));
};

/** The offers that this bill earns and that exclude each other; none when it earns only one. */
export function competingOffers(db: Database, bill: Bill): Reduction[] {
  if (isReturn(bill) || bill.lines.some(({ isReturn: comesBack, isGift }) => comesBack || isGift)) return [];
  const earned = db.promotionItems
    .filter((item) => runsToday(db, bill, item))
    .flatMap((item) => {
      const reduction = reductions[item.modeId]?.(db, bill, item);
      return reduction ? { item, ...reduction } : [];
    });
  return earned.length > 1 ? earned : [];
}

/** Takes the chosen offer off the bill. A price that was changed after the offer stays as it is. */
export function takeBackOffer(bill: Bill): void {
  for (const { lineId, before, after } of bill.promotedPrices ?? []) {
    const line = bill.lines.find(({ id }) => id === lineId);
    if (line?.price === after) line.price = before;
  }
  delete bill.promotedPrices;
}

export function applyOffer({ lines, share }: Reduction, bill: Bill): void {
  bill.promotedPrices = lines.map((line) => {
    const before = line.price;
    line.price = round(before * share);
    return { lineId: line.id, before, after: line.price };
  });
}
