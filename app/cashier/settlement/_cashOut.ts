import { Lang, type ServerRecord, Vek } from 'core';
import { number, text } from 'kit';

export const pointsTerm = (): string => Lang.get('JI_FEN') ?? '积分';

/** A member's points, the store's rules for cashing them out, and the most that these allow on a bill. */
export interface PointsExchangeInfo {
  BILL_ID: string;
  VIP_ID: string;
  VIP_SCORE: number;
  VIPCARD_ID: string;
  VIP_NAME: string;
  /** The largest share of the amount that points may pay; 0 where the store has no ratio. */
  PERCENT: number;
  START_SCORE: number;
  /** Points for one yuan. */
  RATIO: number;
  MULTIPLE: number;
  EX_SUMS: number;
  EX_SCORE: number;
}

/** Removes the error of binary numbers from a product or quotient: 1.1 × 100 is 110. */
const exact = (value: number): number => Number(value.toPrecision(14));
const cutTo = (value: number, step: number): number => exact(Math.floor(exact(value / step)) * step);

/** Only multiples of this many points can be used; 0 when any number will do. */
const stepOf = ({ START_SCORE, MULTIPLE }: PointsExchangeInfo): number => exact(START_SCORE * MULTIPLE);

export const pointsFor = (amount: unknown, { RATIO }: PointsExchangeInfo): number => exact(Vek.getFloatValue(amount) * RATIO);
export const amountFor = (points: unknown, { RATIO }: PointsExchangeInfo): number =>
  Vek.getFloatValue(exact(Vek.getFloatValue(points) / RATIO));

function findFault({ VIP_SCORE, START_SCORE, RATIO, PERCENT }: PointsExchangeInfo): string | undefined {
  if (VIP_SCORE < START_SCORE) return `可用${pointsTerm()}未达到起税${pointsTerm()}值`;
  if (RATIO <= 0) return '配置错误：兑换系数必须大于0';
  return PERCENT > 100 ? '配置错误：最大抵现比例必须介于0与100之间' : undefined;
}

function mostPoints(info: PointsExchangeInfo, due: number): number {
  const { VIP_SCORE, PERCENT, RATIO } = info;
  const allowed = exact(((due * PERCENT) / 100) * RATIO);
  // Points pay whole yuan, unless the member can use all that she has.
  const points = allowed === VIP_SCORE ? allowed : cutTo(Math.min(allowed, VIP_SCORE), RATIO);
  return stepOf(info) > 0 ? cutTo(points, stepOf(info)) : points;
}

/**
 * The member's points and the store's rules for this bill, or why no points can be used. `due` is the amount before any points.
 */
export function exchangeInfo(BILL_ID: string, bill: ServerRecord, setting: unknown, due: number): PointsExchangeInfo | string {
  const info = {
    BILL_ID,
    VIP_ID: text(bill, 'VIP_ID'),
    VIP_SCORE: number(bill, 'VIP_SCORE'),
    VIPCARD_ID: text(bill, 'VIPCARD_ID'),
    VIP_NAME: text(bill, 'VIP_NAME'),
    PERCENT: Number(text(setting, 'PERCENT')) || 0,
    START_SCORE: number(setting, 'START_SCORE'),
    RATIO: number(setting, 'RATIO'),
    MULTIPLE: number(setting, 'MULTIPLE'),
    EX_SUMS: 0,
    EX_SCORE: 0,
  };
  if (info.PERCENT <= 0) return info;
  const fault = findFault(info);
  if (fault) return fault;
  const EX_SCORE = mostPoints(info, due);
  return { ...info, EX_SCORE, EX_SUMS: exact(EX_SCORE / info.RATIO) };
}

export const isOffStep = (points: number, info: PointsExchangeInfo): boolean =>
  stepOf(info) !== 0 && !Number.isInteger(exact(points / stepOf(info)));

/** Why these points can't be cashed out for this amount. */
export function faultOfEntry(amount: number, points: number, info: PointsExchangeInfo): string | undefined {
  if (isOffStep(points, info)) return `使用积分必须是${stepOf(info)}的倍数`;
  if (points < info.START_SCORE) return `使用积分不能小于${info.START_SCORE}`;
  const most = Vek.getFloatValue(info.EX_SUMS);
  return amount > most ? `抵现金额不能大于${most}` : undefined;
}
