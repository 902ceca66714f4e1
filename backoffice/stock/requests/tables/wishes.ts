import { stockOf } from '../../../goods/shelves';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';

/** Goods that a store wants to order ("1") or to return ("2"), and that aren't on a bill yet. */
interface PendingSku {
  storeId: string;
  kind: string;
  skuId: string;
  quantity: number;
}

/** A store's request to sell some styles at a lower price. A store has only one open request, to which all wishes are added. */
export interface PromotionRequest {
  id: string;
  storeId: string;
  userId: string;
  date: string;
  kind: string;
  state: '未提交' | '已提交' | '已同意' | '不同意';
  /** The store's suggestion, and the approver's opinion. */
  suggestion: string;
  opinion: string;
  styleColorIds: string[];
}

declare module '../../../server/database' {
  interface Database {
    pendingSkus: PendingSku[];
    promotionRequests: PromotionRequest[];
  }
}

/** The style colours of which a store has enough pieces. */
function heldBy(db: Database, storeId: string): string[] {
  const held = db.stock.filter((stock) => stock.storeId === storeId && stock.onHand > 2);
  return [...new Set(held.map(({ skuId }) => db.skus.find(({ id }) => id === skuId)!.styleColorId))];
}

const suggestions = ['建议第二件半价，带动连带', '库存较深，建议八折清货', ''];

tables({
  // The demo clerk's store has marked some goods of each kind. Goods to return have to be in stock.
  pendingSkus(db) {
    const styleColorIds = heldBy(db, '101');
    return ['1', '2'].flatMap((kind, place) =>
      [3, 8, 14].flatMap((at) =>
        db.skus
          .filter(({ styleColorId }) => styleColorId === styleColorIds[at + place])
          .filter(({ id }) => kind === '1' || stockOf(db, '101', id).onHand > 0)
          .slice(0, 3)
          .map(({ id: skuId }, nth) => ({ storeId: '101', kind, skuId, quantity: kind === '1' ? nth + 1 : 1 })),
      ),
    );
  },

  promotionRequests: (db) =>
    db.stores
      .filter(({ kind }) => kind === 'store')
      .flatMap(({ id: storeId }, place) => {
        const styleColorIds = heldBy(db, storeId);
        const clerks = db.users.filter((user) => user.storeId === storeId);
        return (['未提交', '已提交', '已同意', '不同意', '已同意', '已同意'] as const).map((state, at): PromotionRequest => {
          const isJudged = state === '已同意' || state === '不同意';
          return {
            id: String(4900001 + place * 10 + at),
            storeId,
            userId: clerks[at % clerks.length]!.id,
            date: day(-at * 6),
            kind: '促销',
            state,
            suggestion: suggestions[at % suggestions.length]!,
            opinion: isJudged ? (state === '已同意' ? '同意，按建议执行两周' : '新品暂不参加促销') : '',
            styleColorIds: styleColorIds.slice(at * 4, at * 4 + 2 + (at % 3)),
          };
        });
      }),
});
