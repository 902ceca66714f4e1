import type { IncomingMessage, ServerResponse } from 'node:http';
import { linkLasts } from '../cashier/bills/open';
import { fitsBill } from '../cashier/bills/payments';
import type { Payment } from '../cashier/tables/selling';
import type { Database } from '../server/database';
import { send } from '../server/http';
import { byId } from '../server/lookup';

export const isPayPage = ({ pathname }: URL): boolean => pathname.startsWith('/shop/pay/');

/** What is paid without a bill, by the part of its link, and for whom or what. */
const directSales = (db: Database) =>
  new Map<string, { id: string; of: string }[]>([
    ['wallet', db.topUps.map(({ id, memberId }) => ({ id, of: memberId }))],
    ['card', db.cardSales.map(({ id, cardId }) => ({ id, of: cardId }))],
  ]);

/** The payment that a link is good for. One that was made before the payment's link was last opened is a former one. */
function paymentOf(db: Database, { pathname }: URL): Payment | undefined {
  const [, kind = '', id] = /\/(wallet|card)\/?(\d*)$/.exec(pathname) ?? [];
  const sales = directSales(db).get(kind);
  // Who can't scan the screen of a simulated phone opens "/shop/pay/wallet": that is the newest top-up.
  if (sales) return byId(db.payments, (id ? byId(sales, id) : sales.at(-1))?.id ?? '');
  const [, billId, madeAt] = /\/public\/mobilepay\/[^/]+\/([^/]+)\/(\d+)$/.exec(pathname) ?? [];
  const [, tradeNo] = /\/alipay\/(\w+)$/.exec(pathname) ?? [];
  return db.payments.find(({ link, ...payment }) => {
    if (!link) return false;
    const isItsOwn = tradeNo ? link.tradeNo === tradeNo : payment.billId === billId && Number(madeAt) >= link.openedAt;
    return isItsOwn && Date.now() - (tradeNo ? link.openedAt : Number(madeAt)) <= linkLasts;
  });
}

/**
 * Whether a payment without a bill is still owed. A customer may open the QR code and then show her own code: what was
 * begun later and paid leaves nothing to pay.
 */
function isOwed(db: Database, { id }: Payment): boolean {
  const sales = [...directSales(db).values()].find((some) => byId(some, id)) ?? [];
  const [sale, ...later] = sales.slice(sales.findIndex((one) => one.id === id));
  return !!sale && later.every((other) => other.of !== sale.of || byId(db.payments, other.id)!.state === 'waiting');
}

/** What the customer sees who has scanned a pay link: the amount, and a button that pays it. */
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
