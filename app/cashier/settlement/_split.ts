import { type ServerRecord, Vek } from 'core';
import { add, ordinaryOf, type Part, readParts, sumOf, taken } from '../_payTypes';
import { takesBack } from '../_sale';

/** What the payment is told of the bill. It travels on from page to page, and is kept while a payment is under way. */
export const payinfo: ServerRecord = { ...Vek.getJson(device.page.params.payinfo) };

/** The bill's pay types, in the server's order. */
export let parts: Part[] = [];
/** Those that the clerk divides the bill between, and what they have to bring in. */
export const ordinary = (): Part[] => ordinaryOf(parts);
export const toPay = (): number => sumOf(ordinary());

/** An amount as the store rounds what it receives. */
export const money = (amount: number): number => Number(Vek.getFloatValue(amount, payinfo._5013_, payinfo._5012_));

/** Takes the split as the server has it, and adds it up. */
export function readSplit(records: ServerRecord[]): void {
  parts = readParts(records);
  const main = parts.filter(({ isMain }) => isMain).at(-1);
  Object.assign(payinfo, {
    paytypes: records,
    ...Object.fromEntries(Object.entries(taken).map(([code, field]) => [field, sumOf(parts.filter((part) => part.code === code))])),
    OTHERPAYSUMS: money(add(sumOf(parts), -toPay())),
    PSUMS: money(takesBack() ? toPay() : Math.max(0, toPay())),
    ZLSUMS: 0,
    _d_pay_type: main?.code,
    _d_pay_sums: main?.amount,
    _pays_: Object.fromEntries(parts.map(({ code, amount }) => [code, amount])),
  });
}

/** What no pay type covers yet. Less than the store's smallest coin counts as nothing. */
export function missing(): number {
  const rest = add(Number(payinfo.SSUMS) || 0, -sumOf(parts));
  return Math.abs(rest) < 10 ** -Number(payinfo._5013_ || 2) ? 0 : rest;
}
