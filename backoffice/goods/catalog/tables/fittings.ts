import { tables } from '../../../server/database';
import { random } from '../../../server/random';

/** Records that a customer has tried something on. */
interface Fitting {
  id: string;
  storeId: string;
  clerkId: string;
  /** Id of a SKU, or of a whole style. */
  goodsId: string;
  at: string;
  tags: string[];
  remark: string;
}

declare module '../../../server/database' {
  interface Database {
    fittings: Fitting[];
  }
}

const feedback: [tags: string[], remark: string][] = [
  [['价格偏高'], '想等活动再来'],
  [['尺码偏小'], '大一码没货了'],
  [['廓形不好', '颜色不搭'], ''],
];

tables({
  fittings(db) {
    const chance = random('fittings');
    // Customers try on only the first goods on the shelf.
    const shelves = new Map(
      db.stores.map(({ id }) => [id, db.stock.filter(({ storeId, onHand }) => storeId === id && onHand > 0).slice(0, 160)]),
    );
    return db.entries
      .filter(() => chance.chance(0.7))
      .map(({ storeId, clerkId, at }, nth) => {
        const [tags, remark] = chance.chance(0.4) ? chance.pick(feedback) : [[], ''];
        const goodsId = chance.pick(shelves.get(storeId)!).skuId;
        return { id: String(430001 + nth), storeId, clerkId, goodsId, at, tags: [...tags], remark };
      });
  },
});
