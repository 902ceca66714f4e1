import { type ServerRecord, Vek, VekApi } from 'core';
import { mode } from '../_mode';
import { ordinaryOf, readParts, scannedTypes, sumOf } from '../_payTypes';
import { bill_id, depot_id } from '../_sale';

const { params } = device.page;

/** What is to be paid, as the page was told. */
export const payinfo: ServerRecord = Vek.getJson(params.payinfo);
export const parts = readParts(payinfo.paytypes).filter(({ amount }) => amount);

/** What the customer pays; below 0 he gets money back. */
export const amount = parts.length ? sumOf(ordinaryOf(parts)) : Number(payinfo.PSUMS) || 0;

/** Pages that collect an order's money again don't say that it comes from the customer's phone, but they say how. */
export const isMobile: boolean = payinfo.mobilePay ?? scannedTypes.includes(params.pay_type);
export const billType = String(params.bill_type ?? '');

/** With this record the main window finds its way back to the payment, should the app end before the sale does. */
export function keepPayment(): void {
  if (!bill_id) return;
  const { USERID: user_id } = VekApi.getLoginUser();
  const record = { ...params, content: `${mode.folder}/shop_paycode`, user_id, department_id: depot_id, timestamp: Date.now() };
  VekApi.storage('_pay_info_', JSON.stringify(record));
}

export function forgetPayment(): void {
  if (!bill_id) return;
  for (const key of ['_pay_info_', 'link_info']) VekApi.storage(key, '');
}
