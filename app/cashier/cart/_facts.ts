import { getSystemParameter, type ServerRecord, VekApi } from 'core';
import { mode } from '../_mode';

/** The store that the cart sells for. */
export const storeId = (): string => String(VekApi.data('department_id'));

const numbers = {
  /** Whom a sale is credited to: "0" one clerk a bill, "1" one a line, "2" several a line. */
  clerkSplit: '5066',
  /** "0": clerks may change prices. */
  priceLock: '5034',
  /** "1": quantities may be typed, for goods sold by length or weight. */
  typedQuantity: '1001',
  /** "1": nothing is given away. */
  noGifts: '5036',
  rounding: '5012',
  decimals: '5013',
  /** "1": a presale tells how the customer was won. */
  needsChannel: '5092',
};

/** What the store has set for its cashier. */
export const settings = {} as Record<keyof typeof numbers, string>;

/** False while a setting is unknown. One that was read before stays as it was. */
export async function readSettings(): Promise<boolean> {
  const names = Object.keys(numbers) as (keyof typeof numbers)[];
  await Promise.all(names.map(async (name) => {
    // One message for all of them is enough, and that is the caller's.
    const value = await getSystemParameter(numbers[name], storeId(), null, () => {});
    if (value !== undefined) settings[name] = value;
  }));
  // What adds goods to the bill reads there whether they get a clerk.
  VekApi._5066_ = settings.clerkSplit;
  return names.every((name) => name in settings);
}

/** The open bill without its lines. */
export const header = { id: '', type: '', setAt: '', remark: '', channel: '', channelName: '', seller: '' };

export function readHeader(id: string, record: ServerRecord): void {
  const read = (name: string) => String(VekApi.getVal(record, name, '1') ?? '');
  Object.assign(header, {
    id,
    type: read('BILL_TYPE'),
    setAt: `${read('BILL_SETDATE')} ${read('BILL_SETTIME')}`,
    remark: read('BILL_REMARK'),
    channel: read('BILL_SELLTYPE'),
    channelName: read('BILL_SELLTYPE_NAME'),
    seller: read('S_DEPARTMENT_ID'),
  });
}

/** On these bills goods come back, and nothing is sold. */
export const isReturn = (): boolean => ['1', '3'].includes(header.type);
/** Returns, and exchanges for the same goods: prices and clerks are those of the earlier sale. */
export const followsSale = (): boolean => isReturn() || header.type === '10';
/** Each line has a clerk of its own. */
export const hasLineClerks = (): boolean => mode.lineClerkSplits.includes(settings.clerkSplit);
export const canPrice = (): boolean => settings.priceLock !== '1';
/** The whole bill at once. */
export const canDiscount = (): boolean => settings.priceLock === '0' && !followsSale();
export const canGive = (): boolean => settings.noGifts !== '1' && !isReturn();
