import { definePage, type ServerRecord, Vek } from 'core';
import { add, ordinaryOf, type Part, readParts, roundedFor, sumOf, taken } from '../_payTypes';
import { takesBack } from '../_sale';

/**
 * What the payment needs to know of the bill. Each page hands it on to the next, and it is stored while a payment is under way.
 */
export const payinfo: ServerRecord = { ...Vek.getJson(device.page.params.payinfo) };

/** The bill's pay types, in the server's order. */
export let parts: Part[] = [];
/** The pay type that takes the amount that the others leave. */
export const mainPart = (): Part | undefined => parts.filter(({ isMain }) => isMain).at(-1);
/** The amount that is left after coupons, points and the like. */
const toPay = (): number => sumOf(ordinaryOf(parts));

/** Rounds an amount as the store rounds the money that it receives. */
export const rounded = (amount: number): number => roundedFor(amount, payinfo);

export const nothingLeft = '已无可分配收款金额，请先调整其他方式的收款金额';

export const split = definePage({
  /** Takes the split as the server has it, and adds it up. */
  caclPosSums(records: ServerRecord[]) {
    parts = readParts(records);
    Object.assign(payinfo, {
      paytypes: records,
      ...Object.fromEntries(
        Object.entries(taken).map(([code, field]) => [field, sumOf(parts.filter((part) => part.code === code))]),
      ),
      OTHERPAYSUMS: rounded(add(sumOf(parts), -toPay())),
      PSUMS: rounded(takesBack() ? toPay() : Math.max(0, toPay())),
      ZLSUMS: 0,
      _d_pay_type: mainPart()?.code,
      _d_pay_sums: mainPart()?.amount,
      _pays_: Object.fromEntries(parts.map(({ code, amount }) => [code, amount])),
    });
  },
});

/**
 * The amount that no pay type covers yet. Less than the store's smallest coin counts as 0. So does a surplus, which is change.
 */
export function missing(): number {
  const due = Number(payinfo.SSUMS) || 0;
  const rest = add(due, -sumOf(parts));
  const decimals = Vek.isNumber(payinfo._5013_) && payinfo._5013_ >= 0 ? Number(payinfo._5013_) : 2;
  return Math.abs(rest) < 10 ** -decimals || (due >= 0 && rest < 0) ? 0 : rest;
}
