import { $, type RequestResult, Vek, VekApi, withVerdict } from 'core';
import { request, text } from 'kit';
import { isPresale, mode } from '../_mode';
import { isSqbPay } from '../_payTypes';
import { bill_id, depot_id } from '../_sale';
import { changeWords, findChange } from '../_seenBill';
import { isResumed, keepPayment, pay_type, payinfo, payments } from './_facts';
import { isPaid, show, wait } from './_submission';

/** A link by which the customer pays on his own phone. */
export interface Link {
  /** The address in the link's QR code. */
  paylink: string;
  timestamp: number;
  seconds: number;
  expire: number;
  /** The payment service's own number of the order, which only some links have. */
  out_trade_no?: string;
  bill_id: string;
}

/** How long a link can be paid. */
const linkSeconds = 600;
/** The pause before the server is asked again whether the link is paid. */
const pollMilliseconds = 15_000;

const ofPayment = { bill_id, depot_code: depot_id };

const ask = async (name: string, params: object) => withVerdict(await request(`${payments}Input_${name}`, params));

const Paylink = {
  checkPayStatus: () => ask('ExceptionRepay', { system_type: 19, p0670_id: bill_id, depot_code: depot_id }),
  wappayOrder: () => ask('Wappay', { op_type: 1, ...ofPayment }),
  aliPayOrder: () => ask('Wappay', { op_type: 3, ...ofPayment }),
  cancelPay: (out_trade_no = '') =>
    ask('PreOrderClose', { ...ofPayment, scene: pay_type === 'ALIPAY' ? 'NATIVE' : 'H5', out_trade_no }),
};

function readStored(): Link | undefined {
  const stored = Vek.getJson(VekApi.storage('link_info'));
  return bill_id && stored.paylink && String(stored.bill_id) === bill_id ? stored : undefined;
}

/** The link that may be paid: one that this page has made, or that the app had made before it ended. */
export let link = readStored();
/** Whether the customer has a link that isn't closed. He must not be asked for the money in another way meanwhile. */
export let isLinkOut = Boolean(link);
/** The latest link, even when it is closed. */
let lastLink = link;
let isPolling = false;

const reasonOf = ({ msg, errMessage }: RequestResult, failure: string): string => msg || errMessage || failure;

/** Asks whether the link is paid; if so the bill is submitted. */
export async function checkLink(): Promise<RequestResult & { isUnpaid: boolean }> {
  const result = await Paylink.checkPayStatus();
  if (result.success) VekApi.fire('PaySuccess');
  return { ...result, isUnpaid: ['ORDERNOTEXIST', 'ACQ.TRADE_NOT_EXIST'].includes(result.msg) };
}

/** Why the bill can't be paid as it was settled, if so. An order whose money is collected once more doesn't change. */
export async function findOutdated(): Promise<string | undefined> {
  const changed = bill_id ? await findChange(payinfo) : undefined;
  return changed && `${changeWords[changed]}，请${isResumed ? `到“${mode.name}”重新结账` : '返回重新结算'}`;
}

const isInSight = () => $('.state .qr').length > 0;

/** Asks again and again whether the link is paid, for as long as it may be, and whichever tab is shown. */
export async function checkPayLinkTask(): Promise<void> {
  if (isPolling) return;
  isPolling = true;
  const isOwed = () => link && !isPaid;
  while (isOwed()) {
    await wait(pollMilliseconds);
    const isUnpaid = isOwed() && (await checkLink()).isUnpaid;
    const outdated = isUnpaid && isInSight() && (await findOutdated());
    if (outdated && isInSight()) show('outdated', outdated);
  }
  isPolling = false;
}

/** Gives the customer this link. It is stored, so that a restart finds it again. */
export function handOut(given: Link): void {
  if (isPaid) return;
  link = lastLink = given;
  isLinkOut = true;
  VekApi.storage('link_info', JSON.stringify(given));
  keepPayment();
  void checkPayLinkTask();
}

// The functions that close a link answer why it is still open: "" when it is closed, undefined when it was paid.

export async function cancelLink(): Promise<string | undefined> {
  const result = await Paylink.cancelPay(lastLink?.out_trade_no);
  if (result.data === 'PAYSUCCESS') VekApi.fire('PaySuccess');
  if (isPaid) return undefined;
  // If the link was closed before, it doesn't matter that the server refuses to close it again.
  if (!result.success && link) return reasonOf(result, '取消支付失败');
  link = undefined;
  isLinkOut = false;
  VekApi.storage('link_info', '');
  return '';
}

/** A link of these pay types can't be closed. If nobody is paying it, it is left alone, and the page goes on watching it. */
async function cancelSQBPay(): Promise<string | undefined> {
  const { isUnpaid, msg, data } = await checkLink();
  if (isPaid) return undefined;
  if (isUnpaid) isLinkOut = false;
  if (isUnpaid) return '';
  if (msg && msg !== 'ORDERPAYING') return msg;
  return (typeof data === 'string' && data) || (msg ? '顾客正在付款，请稍候' : '暂时查不到付款结果，请重试');
}

export async function closeLink(): Promise<string | undefined> {
  if (!lastLink) return '';
  return isSqbPay(pay_type) ? cancelSQBPay() : cancelLink();
}

/** Locks the bill while the customer pays. Answers why that failed; "" when all went well. */
export async function lockBill(): Promise<string> {
  const result = await Paylink.wappayOrder();
  return result.success ? '' : reasonOf(result, '生成收款码失败');
}

const linkOf = (paylink: string, timestamp: number): Link => ({
  paylink,
  timestamp,
  seconds: linkSeconds,
  expire: timestamp + linkSeconds * 1000,
  bill_id,
});

async function makeAlipayLink(): Promise<Link | string> {
  const result = await Paylink.aliPayOrder();
  if (!result.success) return reasonOf(result, '生成收款码失败');
  const paylink = text(result.data, 'QrCode');
  if (!paylink) return '收款码获取失败，请联系管理员检查！';
  return { ...linkOf(paylink, Date.now()), out_trade_no: text(result.data, 'out_trade_no') };
}

/** Makes a link to a page of the brand's server, where the other pay types are paid. */
async function makePageLink(): Promise<Link | string> {
  const result = await request('getAppConfig', { key: 'PayUrl' });
  // Without this answer the link might lead to the wrong server, where it could not be paid.
  if (result.unanswered && result.msg) return result.msg;
  const configured = result.success && typeof result.data === 'string' && result.data;
  const base = (configured || VekApi.appConfig().api_url || '').replace(/\/?$/, '/');
  const timestamp = Date.now();
  const address = `${base}public/mobilepay/${depot_id}/${bill_id}/${timestamp}?act=${pay_type}`;
  return linkOf(isPresale ? address : `${address}&depot_id=${depot_id}&bill_id=${bill_id}&key=${timestamp}`, timestamp);
}

/** Makes a new link. Answers why that failed: "" when all went well, undefined when the former link was paid. */
export async function createPayLinkCode(): Promise<string | undefined> {
  const unclosed = await closeLink();
  if (unclosed !== '') return unclosed;
  const made = (await lockBill()) || (await (pay_type === 'ALIPAY' ? makeAlipayLink() : makePageLink()));
  if (typeof made === 'string') return made;
  handOut(made);
  return '';
}
