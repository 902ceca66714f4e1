import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A promotion of the store's own brand. */
interface Promotion {
  id: string;
  name: string;
  begin: string;
  /** Empty: the promotion has no end. */
  end: string;
  remark: string;
  /** Empty: the promotion runs in every store. */
  storeIds: string[];
}

/** One offer of a promotion. */
export interface PromotionItem {
  id: string;
  promotionId: string;
  /** 1001, 1100 and 1301 have main and second goods; 1200, 1201, 1400 and 1401 main goods and gifts; others only main goods. */
  modeId: string;
  modeName: string;
  /** What a customer has to buy, and what she gets for it. */
  steps: { condition: string; offer: string }[];
  /** Codes of the classes whose styles take part; null: the whole store. */
  mainClasses: string[] | null;
  secondClasses: string[] | null;
  /** The styles among which the customer can choose a gift; null: any style. */
  giftIds: string[] | null;
  /** The hours of the day in which the offer runs; null: all day. */
  hours: { from: string; to: string } | null;
  /** The days on which the offer runs; null: every day. */
  days: string[] | null;
  /** The members who can use the offer; null: everybody. */
  memberIds: string[] | null;
  /** The member's own discount is given in addition. */
  withMemberDiscount: boolean;
}

declare module '../../../server/database' {
  interface Database {
    promotions: Promotion[];
    promotionItems: PromotionItem[];
  }
}

const unlimited = { secondClasses: null, giftIds: null, hours: null, days: null, memberIds: null, withMemberDiscount: true };

tables({
  promotions: () => {
    const promotion = (id: string, name: string, begin: number, end: number | '', remark = '', storeIds: string[] = []) => ({
      id,
      name,
      begin: day(begin),
      end: end === '' ? '' : day(end),
      remark,
      storeIds,
    });
    return [
      promotion('7301', '换季满减', -8, 12, '与会员折扣可同享，不与优惠券同用'),
      promotion('7302', '套装搭配优惠', -20, 40, '主款与辅款各一件起，按套计算'),
      promotion('7303', '买就送丝巾', -3, 4, '赠品数量有限，送完即止'),
      promotion('7304', '新会员首单礼', -120, ''),
      promotion('7305', '年终全场折扣', 5, 15, '全场正价商品参加'),
      promotion('7306', '秋季上新礼遇', -60, -20),
      promotion('7307', '杭州周末专享', -10, 30, '仅限杭州门店周末', ['101', '102', '103']),
    ];
  },

  promotionItems: (db) => {
    const gifts = db.styles.filter(({ isGift }) => isGift).map(({ id }) => id);
    const month = new Date().getMonth();
    // All weekends in the months around the current one.
    const weekends = Array.from({ length: 120 }, (_, at) => at - 45)
      .map((ahead) => ({ ahead, date: new Date(new Date().getFullYear(), month, new Date().getDate() + ahead) }))
      .filter(({ date }) => date.getDay() % 6 === 0)
      .map(({ ahead }) => day(ahead));
    const vips = db.members.filter(({ storeId }) => storeId === '101').slice(0, 45);
    return [
      {
        ...unlimited,
        id: '74201',
        promotionId: '7301',
        modeId: '1000',
        modeName: '满额减',
        steps: [
          { condition: '满500元', offer: '减50元' },
          { condition: '满1000元', offer: '减120元' },
          { condition: '满2000元', offer: '减300元' },
        ],
        mainClasses: ['ZZ', 'DY', 'YR', 'WJ'],
      },
      {
        ...unlimited,
        id: '74202',
        promotionId: '7302',
        modeId: '1100',
        modeName: '组合优惠',
        steps: [{ condition: '主款1件 + 辅款1件', offer: '整套85折' }],
        mainClasses: ['FY', 'DY'],
        secondClasses: ['CS', 'ZZ', 'BQ'],
        withMemberDiscount: false,
      },
      {
        ...unlimited,
        id: '74203',
        promotionId: '7302',
        modeId: '1301',
        modeName: '第二件半价',
        steps: [{ condition: '主款1件', offer: '辅款1件半价' }],
        mainClasses: null,
        secondClasses: ['TX', 'MZ'],
        hours: { from: '10:00', to: '14:00' },
      },
      {
        ...unlimited,
        id: '74204',
        promotionId: '7303',
        modeId: '1200',
        modeName: '买就送',
        steps: [{ condition: '任意1件', offer: '送赠品1件' }],
        mainClasses: ['LQ', 'BQ'],
        giftIds: gifts,
      },
      {
        ...unlimited,
        id: '74205',
        promotionId: '7304',
        modeId: '1400',
        modeName: '新会员赠礼',
        steps: [{ condition: '首单满300元', offer: '送赠品1件' }],
        mainClasses: null,
        giftIds: gifts.slice(0, 2),
      },
      {
        ...unlimited,
        id: '74206',
        promotionId: '7305',
        modeId: '1000',
        modeName: '全场折扣',
        steps: [{ condition: '全场', offer: '88折' }],
        mainClasses: null,
      },
      {
        ...unlimited,
        id: '74207',
        promotionId: '7306',
        modeId: '1000',
        modeName: '新款礼遇',
        steps: [{ condition: '满800元', offer: '减80元' }],
        mainClasses: ['FY'],
      },
      {
        ...unlimited,
        id: '74208',
        promotionId: '7307',
        modeId: '1001',
        modeName: '周末满额折扣',
        steps: [
          { condition: '满2件', offer: '9折' },
          { condition: '满3件', offer: '8折' },
        ],
        mainClasses: ['CS', 'XK', 'NZ'],
        secondClasses: ['BB'],
        hours: { from: '12:00', to: '20:00' },
        days: weekends,
        memberIds: vips.map(({ id }) => id),
        withMemberDiscount: false,
      },
    ];
  },
});
