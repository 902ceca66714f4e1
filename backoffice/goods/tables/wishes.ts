import { tables } from '../../server/database';

/** A style that a clerk is to recommend: "0" for the day, "2" for the month. */
export interface Featured {
  clerkId: string;
  styleId: string;
  storeId: string;
  kind: string;
}

/** Goods that a store wants ("1") or gives back ("2"), until they become a stock bill. */
export interface PendingSku {
  storeId: string;
  kind: string;
  skuId: string;
  quantity: number;
}

export interface PromotionRequest {
  id: string;
  storeId: string;
  styleColorId: string;
  userId: string;
  date: string;
  state: string;
}

declare module '../../server/database' {
  interface Database {
    featured: Featured[];
    pendingSkus: PendingSku[];
    promotionRequests: PromotionRequest[];
  }
}

tables({
  featured: (db) =>
    db.users
      .filter(({ type }) => type === '2')
      .flatMap(({ id: clerkId, storeId }, at) =>
        db.styles
          .slice(at % 20, (at % 20) + 3)
          .map(({ id: styleId }, nth) => ({ clerkId, styleId, storeId, kind: nth ? '0' : '2' })),
      ),
  pendingSkus: () => [],
  promotionRequests: () => [],
});
