import { tables } from '../../../server/database';

/** Classes of styles that malls plan their activities by. */
export interface GoodsGroup {
  id: string;
  name: string;
  classCodes: string[];
}

/** How a mall settles one part of a group's goods. */
export interface GoodsPlan {
  id: string;
  name: string;
  /** For goods below their tag price, or for the others. */
  isReduced: boolean;
  /** What the mall keeps, in percent. */
  share: number;
}

declare module '../../../server/database' {
  interface Database {
    goodsGroups: GoodsGroup[];
    goodsPlans: GoodsPlan[];
  }
}

tables({
  goodsPlans: () => [
    { id: '5401', name: '正价商品', isReduced: false, share: 22.5 },
    { id: '5402', name: '折扣商品', isReduced: true, share: 16 },
  ],

  goodsGroups: (db) =>
    db.styleClasses.map(({ code, name }, at) => ({ id: String(5301 + at), name: `${name}组`, classCodes: [code] })),
});
