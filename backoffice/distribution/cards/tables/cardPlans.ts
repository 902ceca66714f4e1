import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** An offer of stored-value cards. */
interface CardPlan {
  id: string;
  title: string;
  begin: string;
  end: string;
  /** Rich text. */
  content: string;
  /** In yuan: `amount` is what a card holds, `price` what it costs. */
  denominations: { id: string; amount: number; price: number }[];
}

/** The card for which a payment is made. `id` is the payment's id. */
interface CardSale {
  id: string;
  cardId: string;
}

declare module '../../../server/database' {
  interface Database {
    cardPlans: CardPlan[];
    cardSales: CardSale[];
  }
}

tables({
  cardPlans() {
    const picture = `<p><img src="/UploadFiles/DepotDisplay/Original/card-plan.svg" alt=""></p>`;
    const plan = (id: string, title: string, days: [number, number], content: string, prices: [number, number][]) => ({
      id,
      title,
      begin: day(days[0]),
      end: day(days[1]),
      content,
      denominations: prices.map(([amount, price], at) => ({ id: `${id}${at + 1}`, amount, price })),
    });
    const rules =
      '<h3>使用说明</h3><ul><li>全国门店通用，可与会员折扣同享；</li><li>自购买之日起两年内有效；</li><li>余额不兑现，退货时原路退回卡内。</li></ul>';
    return [
      plan('7701', '新季焕新储值卡', [-20, 70], `${picture}<p>换季添新衣，<b>储值即享折扣</b>。送亲友也合适。</p>${rules}`, [
        [500, 500],
        [1000, 980],
        [2000, 1900],
        [5000, 4650],
      ]),
      plan('7702', '节日礼赠卡', [-5, 25], `<p>附赠礼袋与贺卡，由店员当面写好祝福。</p>${rules}`, [
        [200, 200],
        [500, 500],
      ]),
      plan('7703', '企业团购卡', [-60, 300], '', [[1000, 950]]),
    ];
  },

  cardSales: () => [],
});
