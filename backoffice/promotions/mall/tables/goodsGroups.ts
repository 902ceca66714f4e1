import { tables } from '../../../server/database';

/** A group of style classes, by which malls plan their activities. */
export interface GoodsGroup {
  id: string;
  name: string;
  classCodes: string[];
}

/** The terms on which a mall settles a part of a group's goods. */
export interface GoodsPlan {
  id: string;
  name: string;
  /** True: the plan is for goods below their tag price; false: for all others. */
  isReduced: boolean;
  /** The mall's share, in percent. */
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
