import { type ServerRecord, Vek } from 'core';
import { figure, text } from 'kit';
import { mode } from './_mode';

/** A way of paying, with what it takes of the bill. The amount is below 0 where the customer gets money back. */
export type Part = { code: string; name: string; amount: number; isMain: boolean };

/** Paid with the customer's phone: by a code that is scanned, or by a link. */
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
/** Through the channel Shouqianba. */
export const isSqbPay = (code: string): boolean => scannedTypes.includes(code) && code.startsWith('SQB');

/** The wallet in the customer's phone, whichever channel the store has to it. */
export const brandOf = (code: string): string | undefined => /^(?:SQB)?(WXPAY|ALIPAY)$/.exec(code)?.[1];

/** What pays before the bill is split, and the field that tells the other pages how much. */
export const taken: Record<string, string> = {
  COUPON1: 'YHQSSUMS',
  COUPON2: 'DZQSSUMS',
  CASHCARD: 'CZKSSUMS',
  SCORE: 'JFDXSSUMS',
  VIPPURSE: 'VIPPURSESUMS',
};

/** Money arithmetic without binary tails. */
export const add = (...amounts: number[]): number => amounts.reduce((sum, amount) => Vek.numOperate(sum, amount)!, 0);
export const sumOf = (parts: Part[]): number => add(...parts.map(({ amount }) => amount));

/** The pay types of a bill as the server lists them. Without a main one cash takes what the others leave. */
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

/** An amount as the store rounds what it receives. */
export const roundedFor = (amount: number, { _5012_, _5013_ }: ServerRecord): number =>
  Number(Vek.getFloatValue(amount, _5013_, _5012_));
/** The same for a pay type's part, which must not vanish while it is on the bill. */
export const asReceived = (amount: number, payinfo: ServerRecord): number => roundedFor(amount, payinfo) || amount;

/** What the customer pays, as it is submitted. Below 0 he gets money back: a sale is then submitted with 0. */
export const toCollect = (parts: Part[], { PSUMS }: ServerRecord): number =>
  Number(PSUMS) || Math.min(0, sumOf(ordinaryOf(parts)));

/** Nothing for 0. */
export const yuan = (amount: number): string => (Number(amount) ? `${amount < 0 ? '-' : ''}¥${figure(Math.abs(amount))}` : '');

/** Those that the clerk divides the bill between. */
export const ordinaryOf = (parts: Part[]): Part[] => parts.filter(({ code }) => !(code in taken));
