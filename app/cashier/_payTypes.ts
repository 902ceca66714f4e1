import { type ServerRecord, Vek } from 'core';
import { money, text } from 'kit';
import { isPresale, mode } from './_mode';

/** A pay type with the amount that it takes of the bill. The amount is below 0 when the customer gets money back. */
export type Part = { code: string; name: string; amount: number; isMain: boolean };

/** Pay types for the customer's phone: the clerk scans his code, or he opens a link. */
export const scannedTypes = [
  'WXPAY',
  'ALIPAY',
  'JDPAY',
  'FUYOUWXPAY',
  'FUYOUALIPA',
  'SQBPAY',
  'SQBWXPAY',
  'SQBALIPAY',
  'SQBPAY_2',
  'SQBPAY_4',
  'SQBPAY_5',
  'SQBPAY_6',
  'SQBPAY_7',
  'SQBPAY_8',
  'SQBPAY_9',
  'SQBPAY_15',
  'SQBPAY_16',
  'SQBPAY_17',
  'SQBPAY_18',
  'SQBPAY_19',
  'SQBPAY_100',
  'SQBPAY_101',
];
export const isScanned = ({ code }: Part): boolean => scannedTypes.includes(code);
/** Pay types that go through the channel "SQB". */
export const isSqbPay = (code: string): boolean => scannedTypes.includes(code) && code.startsWith('SQB');

/** The wallet on the customer's phone that a pay type stands for, whichever channel the store uses. */
export const brandOf = (code: string): string | undefined => /^(?:SQB)?(WXPAY|ALIPAY)$/.exec(code)?.[1];

/** Pay types that are taken off before the clerk splits the bill, with the field that tells the other pages their amount. */
export const taken: Record<string, string> = {
  COUPON1: 'YHQSSUMS',
  COUPON2: 'DZQSSUMS',
  CASHCARD: 'CZKSSUMS',
  SCORE: 'JFDXSSUMS',
  VIPPURSE: 'VIPPURSESUMS',
};

/** Adds amounts without the rounding errors of binary numbers. */
export const add = (...amounts: number[]): number => amounts.reduce((sum, amount) => Vek.numOperate(sum, amount)!, 0);
export const sumOf = (parts: Part[]): number => add(...parts.map(({ amount }) => amount));

/** The bill's pay types as the server lists them. If none is marked as the main one, cash is. */
export function readParts(records: unknown): Part[] {
  const parts = (Array.isArray(records) ? records : []).map((record: ServerRecord) => ({
    code: text(record, 'PAY_TYPE'),
    name: text(record, 'PAY_TYPE_NAME'),
    amount: Number(text(record, 'SUMS')) || 0,
    isMain: text(record, mode.mainPayType) === '1',
  }));
  const hasMain = parts.some(({ isMain }) => isMain);
  return parts.map((part) => ({ ...part, isMain: part.isMain || (!hasMain && part.code === 'CASH') }));
}

/** Rounds an amount as the store rounds the money that it receives. */
export const roundedFor = (amount: number, { _5012_, _5013_ }: ServerRecord): number =>
  Number(Vek.getFloatValue(amount, _5013_, _5012_));
/** Rounds a pay type's amount. One that would become 0 stays as it is, or its pay type would vanish from the bill. */
export const asReceived = (amount: number, payinfo: ServerRecord): number => roundedFor(amount, payinfo) || amount;

/** What the customer pays; below 0 he gets money back. `PSUMS` is then 0 in a sale, because that is how it is submitted. */
export const toCollect = (parts: Part[], { PSUMS }: ServerRecord): number =>
  Number(PSUMS) || Math.min(0, sumOf(ordinaryOf(parts)));

/** The amount with its currency; empty for 0. */
export const yuan = (amount: number): string => (Number(amount) ? money(amount) : '');
/** What is taken off the bill; empty for 0. A presale shows the bare number. */
export const deduction = (amount: number): string | number => (isPresale ? amount || '' : yuan(-amount));

/** The pay types between which the clerk splits the bill. */
export const ordinaryOf = (parts: Part[]): Part[] => parts.filter(({ code }) => !(code in taken));
