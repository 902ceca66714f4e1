import { getSystemParameter, VekApi } from 'core';
import { isPresale, mode } from '../_mode';
import { depot_id, isReturn, read } from '../_sale';

const numbers = {
  /** How many clerks are credited with a sale: "0" one for each bill, "1" one for each line, "2" several for each line. */
  clerkSplit: '5066',
  /** "0": clerks may change prices. */
  priceLock: '5034',
  /** "1": quantities may be typed, for goods sold by length or weight. */
  typedQuantity: '1001',
  /** "1": nothing is given away. */
  noGifts: '5036',
  /** "1": each line tells where in the mall its goods were bought. */
  needsFloor: '5083',
  rounding: '5012',
  decimals: '5013',
  ...(isPresale && {
    /** "1": the bill tells how the customer was won. */
    needsChannel: '5092',
    needsShift: '5141',
  }),
};

/** What the store has set for its cashier. */
export const settings: { [name in keyof typeof numbers]?: string } = {};

const failures: Record<string, string> = {
  5066: '获取营业员业绩按SKU分配设置失败',
  5012: '获取收款金额四舍五入类型设置失败',
  5013: '获取收款金额小数位数设置失败',
};

/** Reads a setting. Answers why it is not known; "" when it is. A setting that was read before keeps its value. */
async function readSetting(name: keyof typeof numbers): Promise<string> {
  const [code, store] = [numbers[name]!, depot_id];
  let failure = '';
  const value = await getSystemParameter(code, store, null, (msg) => (failure = failures[code] ?? msg), false);
  if (value !== undefined && store === depot_id) settings[name] = value;
  // Core reads from here whether added goods get a clerk.
  VekApi._5066_ = settings.clerkSplit;
  return name in settings ? '' : failure;
}

/**
 * Reads all settings. The first answer is about the clerks' credit, without which no line can be shown. Once that is known, one
 * setting is read after the other: if they got no answer, all at once would leave the phone no connection for the sale.
 */
export function readSettings(): Promise<string>[] {
  const names = Object.keys(numbers) as (keyof typeof numbers)[];
  const isOpen = 'clerkSplit' in settings;
  let last = Promise.resolve('');
  return names.map((name) => (last = isOpen ? last.then(() => readSetting(name)) : readSetting(name)));
}

/** Forgets the settings, because each store has its own. */
export function forgetSettings(): void {
  for (const name of Object.keys(settings)) delete settings[name as keyof typeof settings];
}

/** One edition sells at groups of counters, where the others sell on floors. */
export const hasCounterGroups = (): boolean => VekApi.appConfig().channel === 'jov';
export const floorTerm = (): string => (hasCounterGroups() ? '购买柜组' : '购买楼层');

/** Whether prices and clerks are those of an earlier sale: in returns, and in exchanges for the same goods. */
export const followsSale = (): boolean => isReturn() || read('BILL_TYPE') === '10';
/** Each line has a clerk of its own. */
export const hasLineClerks = (): boolean => mode.lineClerkSplits.includes(settings.clerkSplit ?? '');
export const canPrice = (): boolean => settings.priceLock !== '1';
/** Whether the clerk may give a discount on the whole bill. */
export const canDiscount = (): boolean => settings.priceLock === '0' && !followsSale();
export const canGive = (): boolean => settings.noGifts !== '1' && !isReturn();
