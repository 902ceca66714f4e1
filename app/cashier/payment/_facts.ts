import { type ServerRecord, Vek, VekApi } from 'core';
import { mode } from '../_mode';
import { readParts, scannedTypes, toCollect } from '../_payTypes';
import { bill_id, depot_id } from '../_sale';

const { params } = device.page;

/** The app has ended since the payment was begun: no settlement lies below, only the home page. */
export const isResumed = 'timestamp' in params;

/** How the names of the payment services begin. */
export const payments = 'Dorv_Payment.dll/Dorv_Payment/Q71_';

export const pay_type: string = params.pay_type ?? '';

/** The amounts and pay types that the page was opened with. */
export const payinfo: ServerRecord = Vek.getJson(params.payinfo);
export const parts = readParts(payinfo.paytypes).filter(({ amount }) => amount);

/** What the customer pays; below 0 he gets money back. */
export const amount = toCollect(parts, payinfo);

/** Whether the customer pays by phone. Pages that collect an order's money again don't say so, but they name the pay type. */
export const isMobile: boolean = payinfo.mobilePay ?? scannedTypes.includes(pay_type);
export const billType = String(params.bill_type ?? '');
export const isRefund = amount < 0 || ['1', '3'].includes(billType);

/** Stores the payment. If the app ends before the sale is made, the main window finds its way back by this record. */
export function keepPayment(): void {
  if (!bill_id) return;
  const { USERID: user_id } = VekApi.getLoginUser();
  const record = { ...params, content: `${mode.folder}/shop_paycode`, user_id, department_id: depot_id, timestamp: Date.now() };
  VekApi.storage('_pay_info_', JSON.stringify(record));
}

/** Stores whether this phone is submitting the bill. If a restart finds the sale made, the phone may then have made it itself. */
export function noteSubmission(isUnderWay: boolean): void {
  params.isSubmitting = isUnderWay;
  keepPayment();
}

export function forgetPayment(): void {
  if (!bill_id) return;
  for (const key of ['_pay_info_', 'link_info']) VekApi.storage(key, '');
}
