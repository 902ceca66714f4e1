import type { IncomingMessage, ServerResponse } from 'node:http';
import { linkMilliseconds } from '../cashier/bills/open';
import { fitsBill } from '../cashier/bills/payments';
import type { Payment } from '../cashier/tables/selling';
import type { Database } from '../server/database';
import { send } from '../server/http';
import { byId } from '../server/lookup';

export const isPayPage = ({ pathname }: URL): boolean => pathname.startsWith('/shop/pay/');

/** The payments without a bill, by the word for their kind in the link. `of` is the member or the card. */
const directSales = (db: Database) =>
  new Map<string, { id: string; of: string }[]>([
    ['wallet', db.topUps.map(({ id, memberId }) => ({ id, of: memberId }))],
    ['card', db.cardSales.map(({ id, cardId }) => ({ id, of: cardId }))],
  ]);

/** The payment to which a pay link belongs. A link that is older than the payment's latest one no longer works. */
function paymentOf(db: Database, { pathname }: URL): Payment | undefined {
  const [, kind = '', id] = /\/(wallet|card)\/?(\d*)$/.exec(pathname) ?? [];
  const sales = directSales(db).get(kind);
  // "/shop/pay/wallet" opens the newest top-up, for testers who can't scan the screen of a simulated phone.
  if (sales) return byId(db.payments, (id ? byId(sales, id) : sales.at(-1))?.id ?? '');
  const [, billId, madeAt] = /\/public\/mobilepay\/[^/]+\/([^/]+)\/(\d+)$/.exec(pathname) ?? [];
  const [, tradeNo] = /\/alipay\/(\w+)$/.exec(pathname) ?? [];
  return db.payments.find(({ link, ...payment }) => {
    if (!link) return false;
    const isItsOwn = tradeNo ? link.tradeNo === tradeNo : payment.billId === billId && Number(madeAt) >= link.openedAt;
    return isItsOwn && Date.now() - (tradeNo ? link.openedAt : Number(madeAt)) <= linkMilliseconds;
  });
}

/**
 * Whether a payment without a bill is still owed. It isn't if a later payment for the same member or card was made, for example
 * because the customer showed a payment code after all.
 */
function isOwed(db: Database, { id }: Payment): boolean {
  const sales = [...directSales(db).values()].find((some) => byId(some, id)) ?? [];
  const [sale, ...later] = sales.slice(sales.findIndex((one) => one.id === id));
  return !!sale && later.every((other) => other.of !== sale.of || byId(db.payments, other.id)!.state === 'waiting');
}

/** The page that a customer sees after scanning a pay link: the amount, and a button that pays it. */
export function answerPayPage(db: Database, request: IncomingMessage, response: ServerResponse, address: URL): void {
  const payment = paymentOf(db, address);
  const isPayable = payment?.state === 'waiting' && (fitsBill(db, payment) || isOwed(db, payment));
  if (isPayable && request.method === 'POST') payment.state = 'paid';

  let content = '<h1>付款链接已失效</h1><p>请向店员索取新的二维码。</p>';
  if (payment?.state === 'paid') content = `<h1>支付成功</h1><p>已支付 ¥${payment.amount}</p>`;
  else if (isPayable) {
    content = `<h1>¥${payment.amount}</h1><p>${byId(db.stores, payment.storeId)!.name}</p>
<form method="post"><button style="font: inherit; padding: 10px 48px">确认支付</button></form>`;
  }
  send(
    response,
    'text/html; charset=utf-8',
    `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width">
<title>付款</title><body style="font: 16px/1.6 sans-serif; padding: 24px; text-align: center">${content}`,
  );
}
