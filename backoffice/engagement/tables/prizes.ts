/*
 * Fills the tables of prizes and of the orders that staff have placed for them. Each prize comes
 * from a row of `goods`, and its picture is drawn and put into `db.files` at the same moment. The
 * orders are made from users, stores and prizes, so those tables must be filled first. In turn
 * `rewards.ts` reads the orders and books each one as spent gold.
 */
import { readFileSync } from 'node:fs';
import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** A prize that staff can buy with their gold. */
interface Prize {
  id: string;
  /** The id of the prize's place in the catalogue. Some calls use it instead of the prize's own id. */
  entryId: string;
  name: string;
  picture: string;
  gold: number;
  /** The price in a shop, in yuan. */
  marketPrice: number;
  /** HTML. */
  text: string;
}

/**
 * An order with its delivery address. The address is kept in the order itself rather than looked
 * up through the user.
 */
export interface PrizeOrder {
  no: string;
  userId: string;
  prizeId: string;
  at: string;
  quantity: number;
  /**
   * The gold for the whole order: `rewards.ts` books this amount as spent without multiplying it
   * by `quantity`.
   */
  gold: number;
  shipped: boolean;
  /**
   * Like `courierNo`, "" until the order is shipped.
   */
  shippedAt: string;
  courierNo: string;
  contact: string;
  tel: string;
  province: string;
  city: string;
  district: string;
  street: string;
}

declare module '../../server/database' {
  interface Database {
    prizes: Prize[];
    prizeOrders: PrizeOrder[];
  }
}

/**
 * The position of a row decides the prize's id, entry id and background colour, so a row inserted
 * in the middle renumbers all prizes after it. The icon must be the name of a Phosphor icon.
 */
const goods: [name: string, icon: string, gold: number][] = [
  ['陶瓷马克杯', 'coffee', 40],
  ['晴雨两用伞', 'umbrella', 60],
  ['降噪耳机', 'headphones', 880],
  ['双肩通勤包', 'backpack', 360],
  ['帆布手提袋', 'tote', 30],
  ['香氛洗手液', 'hand-soap', 35],
  ['便携充电宝', 'battery-charging', 180],
  ['桌面台灯', 'lamp', 150],
  ['恒温电吹风', 'hair-dryer', 520],
  ['手冲咖啡豆', 'coffee-bean', 55],
  ['手工曲奇礼盒', 'cookie', 48],
  ['干花香薰', 'flower-lotus', 65],
  ['不粘炖锅', 'cooking-pot', 260],
  ['USB小风扇', 'fan', 45],
  ['静音闹钟', 'alarm', 38],
  ['无线鼠标', 'mouse-simple', 90],
  ['城市骑行月卡', 'bicycle', 25],
  ['电影兑换券', 'film-strip', 50],
  ['畅销书任选一本', 'book-open', 42],
  ['智能手表', 'watch', 1200],
  ['真丝丝巾礼盒', 'gift', 220],
  ['偏光太阳镜', 'sunglasses', 190],
  ['轻便跑鞋', 'sneaker', 480],
  ['登机行李箱', 'suitcase-rolling', 760],
  ['记事本套装', 'notebook', 20],
  ['绿植盆栽', 'potted-plant', 32],
  ['蓝牙音箱', 'speaker-hifi', 300],
  ['露营帐篷', 'tent', 650],
  ['机械键盘', 'keyboard', 420],
  ['水果礼盒', 'orange', 80],
];
const paints = ['#dbe7f5', '#f6e3d3', '#e2efdc', '#efe0ee', '#f7ecc9', '#dceeee'];

/** A picture of a prize: an icon on coloured paper. */
function drawPrize(icon: string, at: number): string {
  // The path is relative to the working directory, and an icon without a file throws, which stops
  // the filling of the table.
  const drawing = readFileSync(`node_modules/@phosphor-icons/core/assets/duotone/${icon}-duotone.svg`, 'utf8');
  // Removes the icon's own svg tags, so that its paths can take colour and position from the group
  // below. Phosphor icons are 256 wide and high, and 112 + 256 + 112 = 480 centres them.
  const paths = drawing.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '');
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 480 480" width="480" height="480"><path fill="${paints[at % paints.length]}" d="M0 0h480v480H0z"/><g fill="#39424e" transform="translate(112 112)">${paths}</g></svg>`;
}

tables({
  prizes: (db) =>
    goods.map(([name, icon, gold], at) => {
      const id = String(9301 + at);
      const picture = `Style/Original/prize${id}.svg`;
      // The key must equal the prize's `picture`, since that is the path by which the drawing can
      // be found.
      db.files.set(picture, { type: 'image/svg+xml', content: Buffer.from(drawPrize(icon, at)) });
      const text = `<p><b>${name}</b></p><p>由总部统一采购，下单后三个工作日内寄出。</p><ul><li>颜色随机，不支持退换</li><li>收到后请当面验货</li></ul>`;
      return { id, entryId: String(8801 + at), name, picture, gold, marketPrice: gold * 0.9, text };
    }),

  prizeOrders(db) {
    const chance = random('prize orders');
    // At least three clerks are needed: the first gets no order, the second gets four, and the
    // others share the rest in turn.
    const clerks = db.users.filter((user) => user.type === '2' && user.enabled && !user.hasLeft);
    const small = db.prizes.filter(({ gold }) => gold <= 60);
    return Array.from({ length: 60 }, (_, at) => {
      // The manager has ordered several prizes, the demo clerk none yet.
      const user = at < 4 ? clerks[1]! : clerks[2 + ((at - 4) % (clerks.length - 2))]!;
      const store = db.stores.find(({ id }) => id === user.storeId)!;
      const prize = chance.pick(small);
      // The manager's four orders are 1, 10, 19 and 28 days old, so the newest is still unshipped
      // and the others are shipped.
      const ago = at < 4 ? at * 9 + 1 : chance.between(1, 120);
      // Shipping is dated two days after the order. As only orders older than three days count as
      // shipped, that date is in the past: an order from 4 days ago left 2 days ago.
      const shipped = ago > 3;
      return {
        no: `JB${day(-ago).replaceAll('-', '')}${String(101 + at)}`,
        userId: user.id,
        prizeId: prize.id,
        at: `${day(-ago)} ${chance.between(10, 20)}:${chance.between(10, 59)}:00`,
        quantity: 1,
        gold: prize.gold,
        shipped,
        shippedAt: shipped ? `${day(2 - ago)} 16:30:00` : '',
        courierNo: shipped ? `SF${chance.between(100000000, 999999999)}${chance.between(1000, 9999)}` : '',
        contact: user.name,
        tel: user.mobile,
        province: store.province,
        city: store.city,
        district: store.district,
        street: store.address,
      };
    });
  },
});
