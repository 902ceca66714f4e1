import { tables } from '../../server/database';
import { random } from '../../server/random';

export interface Brand {
  id: string;
  name: string;
  logo: string;
  groupCode: string;
  companyId: string;
}

export interface Named {
  id: string;
  name: string;
}

interface Color extends Named {
  /** The colour in which the pictures are painted. */
  paint: string;
}

/** A kind of clothes. It decides a style's name, price, sizes and picture. */
export interface StyleClass {
  code: string;
  name: string;
  /** The shape that the pictures show. */
  shape: 'top' | 'shirt' | 'knit' | 'coat' | 'down' | 'dress' | 'trousers' | 'skirt' | 'bag' | 'scarf' | 'hat';
  sizes: 'letters' | 'waist' | 'one';
  price: number;
  /** 1 warm season, 2 cold season, 0 all year. */
  season: 0 | 1 | 2;
}

export interface Style {
  /** The code that staff type: eight capital letters and digits. */
  id: string;
  name: string;
  brandId: string;
  classCode: string;
  /** "1" men, "2" women. */
  sexCode: string;
  tagPrice: number;
  salePrice: number;
  yearCode: string;
  /** "1" spring to "4" winter. */
  seasonCode: string;
  isGift: boolean;
  /** Several pieces under one code. Such a style can only be sold at the counter. */
  isSet?: boolean;
  /** The style is made to measure, so the customer's measurements have to be known before the sale. */
  isMeasured?: boolean;
  fabric: string;
  description: string;
}

/** A style in one colour and version; `id` joins the ids of style, colour and version, each of fixed length. */
export interface StyleColor {
  id: string;
  styleId: string;
  colorId: string;
  versionId: string;
  picture: string;
  tagPrice: number;
  /** Ids of the users who follow the style colour. */
  followerIds: string[];
}

/** A style colour in one size; `id` joins the ids of style, colour, size and version. */
export interface Sku {
  id: string;
  styleId: string;
  styleColorId: string;
  colorId: string;
  sizeId: string;
  versionId: string;
  barcode: string;
  price: number;
}

/** A store's stock of a SKU; `id` joins the ids of store and SKU. */
export interface Stock {
  id: string;
  storeId: string;
  skuId: string;
  onHand: number;
  /** The part of `onHand` that isn't promised to a customer. */
  free: number;
  inTransit: number;
  quota: number;
}

const letterSizes = ['01', '02', '03', '04', '05'];
const waistSizes = ['26', '27', '28', '29', '30', '31'];
const words = ['简约', '复古', '通勤', '宽松', '修身', '休闲', '法式', '轻薄', '经典', '日常', '学院', '垂感'];
/** Styles with special conditions for selling, by their position among the styles. */
const special: Record<number, Partial<Style>> = {
  288: { name: '针织两件套', isSet: true },
  294: { name: '定制大衣', isMeasured: true },
};
const fabrics = ['棉100%', '棉95% 氨纶5%', '桑蚕丝92% 氨纶8%', '羊毛70% 聚酯纤维30%', '亚麻55% 棉45%', '聚酯纤维100%'];

declare module '../../server/database' {
  interface Database {
    brandCompanies: Named[];
    brandGroups: { code: string; name: string }[];
    brands: Brand[];
    versions: Named[];
    colors: Color[];
    sizes: Named[];
    styleClasses: StyleClass[];
    styles: Style[];
    styleColors: StyleColor[];
    skus: Sku[];
    stock: Stock[];
  }
}

tables({
  brandCompanies: () => [
    { id: '41', name: '沐禾品牌公司' },
    { id: '42', name: '北巷品牌公司' },
  ],

  brandGroups: () => [
    { code: 'W', name: '女装' },
    { code: 'M', name: '男装' },
    { code: 'A', name: '配饰' },
  ],

  brands: () =>
    (
      [
        ['1', '沐禾', 'W', '41'],
        ['2', '织野', 'W', '41'],
        ['3', '青屿', 'W', '42'],
        ['4', '北巷', 'M', '42'],
        ['5', '简序', 'M', '41'],
        ['6', '小满集', 'A', '41'],
      ] as const
    ).map(([id, name, groupCode, companyId]) => ({ id, name, logo: `Brand/${id}.svg`, groupCode, companyId })),

  versions: () => [
    { id: '0', name: '标准' },
    { id: '1', name: '加长' },
  ],

  colors: () =>
    (
      [
        ['001', '米白', '#f3ecdf'],
        ['002', '黑色', '#2b2b2e'],
        ['003', '雾灰', '#a9adb3'],
        ['004', '藏青', '#27375c'],
        ['005', '天蓝', '#8fb8dc'],
        ['006', '豆沙', '#b9817b'],
        ['007', '砖红', '#a9472f'],
        ['008', '墨绿', '#2f5145'],
        ['009', '抹茶', '#a8b98a'],
        ['010', '卡其', '#c2a878'],
        ['011', '焦糖', '#9c6234'],
        ['012', '燕麦', '#d8c9b0'],
        ['013', '藕粉', '#e6c3c0'],
        ['014', '鹅黄', '#ecd48b'],
        ['015', '雾紫', '#a99bbd'],
        ['016', '牛仔蓝', '#52759c'],
      ] as const
    ).map(([id, name, paint]) => ({ id, name, paint })),

  sizes: () => [
    ...['XS', 'S', 'M', 'L', 'XL'].map((name, at) => ({ id: letterSizes[at]!, name })),
    ...waistSizes.map((id) => ({ id, name: id })),
    { id: '00', name: '均码' },
  ],

  styleClasses: () => [
    { code: 'TX', name: 'T恤', shape: 'top', sizes: 'letters', price: 199, season: 1 },
    { code: 'CS', name: '衬衫', shape: 'shirt', sizes: 'letters', price: 359, season: 0 },
    { code: 'ZZ', name: '针织衫', shape: 'knit', sizes: 'letters', price: 429, season: 0 },
    { code: 'LQ', name: '连衣裙', shape: 'dress', sizes: 'letters', price: 699, season: 1 },
    { code: 'BQ', name: '半身裙', shape: 'skirt', sizes: 'letters', price: 399, season: 0 },
    { code: 'XK', name: '休闲裤', shape: 'trousers', sizes: 'waist', price: 459, season: 0 },
    { code: 'NZ', name: '牛仔裤', shape: 'trousers', sizes: 'waist', price: 499, season: 0 },
    { code: 'FY', name: '风衣', shape: 'coat', sizes: 'letters', price: 1299, season: 0 },
    { code: 'DY', name: '大衣', shape: 'coat', sizes: 'letters', price: 1899, season: 2 },
    { code: 'YR', name: '羽绒服', shape: 'down', sizes: 'letters', price: 1599, season: 2 },
    { code: 'BB', name: '手提包', shape: 'bag', sizes: 'one', price: 599, season: 0 },
    { code: 'WJ', name: '围巾', shape: 'scarf', sizes: 'one', price: 259, season: 2 },
    { code: 'MZ', name: '渔夫帽', shape: 'hat', sizes: 'one', price: 169, season: 0 },
  ],

  styles(db) {
    const chance = random('styles');
    const month = new Date().getMonth();
    const year = new Date().getFullYear();
    return Array.from({ length: 300 }, (_, at) => {
      const kind = db.styleClasses[at % db.styleClasses.length]!;
      const brand =
        kind.sizes === 'one' ? db.brands[5]! : db.brands[kind.shape === 'dress' || kind.shape === 'skirt' ? at % 3 : at % 5]!;
      // The first third of the styles is from this season, the others are from the two seasons before.
      const quarter = year * 4 + Math.floor(month / 3) - Math.floor(at / 100);
      const tagPrice = kind.price + chance.between(-3, 8) * 20;
      const word = chance.pick(words);
      const name = special[at]?.name ?? `${word}${kind.name}`;
      const fabric = chance.pick(fabrics);
      return {
        id: `${brand.groupCode}${kind.code}${String(10001 + at)}`,
        name,
        brandId: brand.id,
        classCode: kind.code,
        sexCode: brand.groupCode === 'M' ? '1' : '2',
        tagPrice,
        salePrice: at >= 200 ? Math.round(tagPrice * 0.7) : tagPrice,
        yearCode: String(Math.floor(quarter / 4)),
        seasonCode: String((quarter % 4) + 1),
        isGift: at % 60 === 59,
        fabric,
        description: `<p>${name}，${fabric}，${brand.name}出品。</p>`,
        ...special[at],
      };
    });
  },

  styleColors(db) {
    const chance = random('styleColors');
    return db.styles.flatMap((style, at) => {
      const first = chance.between(0, db.colors.length - 1);
      return Array.from({ length: 2 + (at % 3 === 0 ? 1 : 0) + (at % 3 === 1 ? 1 : 0) }, (_, nth) => {
        const colorId = db.colors[(first + nth * 5) % db.colors.length]!.id;
        // Every tenth style also has a longer version, in its first colour.
        const versionId = at % 10 === 0 && nth === 1 ? '1' : '0';
        const id = style.id + colorId + versionId;
        return {
          id,
          styleId: style.id,
          colorId,
          versionId,
          picture: `Style/Original/${id}.svg`,
          tagPrice: style.tagPrice,
          followerIds: [],
        };
      });
    });
  },

  skus(db) {
    const sizesOf = new Map(
      db.styleClasses.map(({ code, sizes }) => [code, { letters: letterSizes, waist: waistSizes, one: ['00'] }[sizes]]),
    );
    const styles = new Map(db.styles.map((style) => [style.id, style]));
    let serial = 0;
    return db.styleColors.flatMap(({ id: styleColorId, styleId, colorId, versionId }) => {
      const style = styles.get(styleId)!;
      return sizesOf.get(style.classCode)!.map((sizeId) => ({
        id: styleId + colorId + sizeId + versionId,
        styleId,
        styleColorId,
        colorId,
        sizeId,
        versionId,
        barcode: `69${String(10000000000 + ++serial * 37)}`,
        price: style.salePrice,
      }));
    });
  },

  stock(db) {
    const chance = random('stock');
    return db.stores.flatMap((store, place) => {
      const isStore = store.kind === 'store';
      // A store carries about four of ten style colours, a warehouse eight; some sizes are sold out.
      const carries = new Map(db.styleColors.map(({ id }, at) => [id, (at * 7 + place * 3) % 10 < (isStore ? 4 : 8)]));
      return db.skus
        .filter(({ styleColorId }) => carries.get(styleColorId))
        .map(({ id: skuId }) => {
          const onHand = chance.chance(0.12) ? 0 : chance.between(1, isStore ? 8 : 60);
          const free = Math.max(0, onHand - (chance.chance(0.15) ? 1 : 0));
          return {
            id: store.id + skuId,
            storeId: store.id,
            skuId,
            onHand,
            free,
            inTransit: chance.chance(0.1) ? 2 : 0,
            quota: free,
          };
        });
    });
  },
});
