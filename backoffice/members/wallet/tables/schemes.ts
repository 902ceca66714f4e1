import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A member who pays more than `above` and at most `upTo` yuan gets this many percent on top. */
interface BonusTier {
  id: string;
  above: number;
  upTo: number;
  percent: number;
}

/** An offer for top-ups: with fixed amounts, or with tiers for an amount that the member chooses. */
export interface TopUpScheme {
  id: string;
  title: string;
  cover: string;
  begin: string;
  end: string;
  /** The stores that don't take part. */
  exceptStoreIds: string[];
  /** Empty: the scheme is for holders of every card. */
  cardTypeIds: string[];
  topUpText: string;
  useText: string;
  amounts: { id: string; price: number; credited: number }[];
  tiers: BonusTier[];
}

/** The top-up for which a payment is made. `id` is the payment's id. */
export interface TopUp {
  id: string;
  memberId: string;
  /** How much the wallet gets for the money. */
  credited: number;
}

declare module '../../../server/database' {
  interface Database {
    topUpSchemes: TopUpScheme[];
    topUps: TopUp[];
  }
}

const useText = '全国门店通用，可与会员折扣同享。\n余额不兑现、不转让，退货时原路退回钱包。';

function scheme(
  id: string,
  title: string,
  prices: [price: number, credited: number][],
  more?: Partial<TopUpScheme>,
): TopUpScheme {
  return {
    id,
    title,
    cover: '',
    begin: day(-60),
    end: day(120),
    exceptStoreIds: [],
    cardTypeIds: [],
    topUpText: '充值金额与赠送金额即时到账。',
    useText,
    amounts: prices.map(([price, credited], at) => ({ id: `${id}${at + 1}`, price, credited })),
    tiers: [],
    ...more,
  };
}

tables({
  topUpSchemes: (db) =>
    [
      scheme('7501', '会员储值有礼', [], {
        topUpText: '单笔充值超过100元即有赠送，充得越多送得越多。',
        exceptStoreIds: [db.stores.filter(({ kind }) => kind === 'store').at(-1)!.id],
        tiers: [
          { id: '75011', above: 100, upTo: 500, percent: 10 },
          { id: '75012', above: 500, upTo: 2000, percent: 12 },
          { id: '75013', above: 2000, upTo: 20000, percent: 15 },
        ],
      }),
      scheme('7502', '新季充值礼', [
        [300, 320],
        [500, 550],
        [1000, 1120],
      ]),
      scheme(
        '7503',
        '周年庆限时充值',
        [
          [888, 1000],
          [1688, 2000],
        ],
        { begin: day(-3), end: day(11), topUpText: '周年庆期间有效，售完即止。' },
      ),
      scheme(
        '7504',
        '金卡尊享储值',
        [
          [3000, 3500],
          [5000, 6000],
          [10000, 12500],
        ],
        { cardTypeIds: ['53', '54', '55'], topUpText: '' },
      ),
      scheme('7505', '上季清仓充值', [[200, 230]], { begin: day(-150), end: day(-90) }),
    ].map((one, at) => ({ ...one, cover: db.styleColors[at * 7]!.picture })),

  topUps: () => [],
});
