import { $, type ServerRecord, Vek, VekApi } from 'core';
import { mode } from '../_mode';
import { readParts, scannedTypes, toCollect } from '../_payTypes';
import { bill_id, depot_id } from '../_sale';

const { params } = device.page;

/** The app has ended since the payment was begun: no settlement lies below, only the home page. */
export const isResumed = 'timestamp' in params;

/** How the names of the payment services begin. */
export const payments = 'Dorv_Payment.dll/Dorv_Payment/Q71_';

export const pay_type: string = params.pay_type ?? '';

/** What is to be paid, as the page was told. */
export const payinfo: ServerRecord = Vek.getJson(params.payinfo);
export const parts = readParts(payinfo.paytypes).filter(({ amount }) => amount);

/** What the customer pays; below 0 he gets money back. */
export const amount = toCollect(parts, payinfo);

/** Pages that collect an order's money again don't say that it comes from the customer's phone, but they say how. */
export const isMobile: boolean = payinfo.mobilePay ?? scannedTypes.includes(pay_type);
export const billType = String(params.bill_type ?? '');
export const isRefund = amount < 0 || ['1', '3'].includes(billType);

/** Keeps a record for the next start of the app. Where the phone has no room for it, the clerk is warned. */
export function keep(key: string, record: object): void {
  if (!VekApi.storage(key, JSON.stringify(record))) $('.unkept').removeClass('dn');
}

/** With this record the main window finds its way back to the payment, should the app end before the sale does. */
export function keepPayment(): void {
  if (!bill_id) return;
  const { USERID: user_id } = VekApi.getLoginUser();
  const record = { ...params, content: `${mode.folder}/shop_paycode`, user_id, department_id: depot_id, timestamp: Date.now() };
  keep('_pay_info_', record);
}

/** A restart that finds the sale made knows by this that the phone may have made it itself. */
export function noteSubmission(isUnderWay: boolean): void {
  params.isSubmitting = isUnderWay;
  keepPayment();
}

export function forgetPayment(): void {
  if (!bill_id) return;
  for (const key of ['_pay_info_', 'link_info']) VekApi.storage(key, '');
}
