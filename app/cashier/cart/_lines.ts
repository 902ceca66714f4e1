import { $, createRows, definePage, loadImageUrl, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, money, number, text } from 'kit';
import { isReturn, takesBack } from '../_sale';
import { canPrice, floorTerm, hasLineClerks, settings } from './_settings';

/** Runs a function of the window around the cart, which has the totals and the buttons. */
export const callWindow = (method: string, ...args: unknown[]): void =>
  void VekApiUI.callFunction(device.page.window, '', method, args);

/** A line of the bill: one SKU with its quantity. */
export type Line = {
  id: string;
  sku: string;
  styleColor: string;
  name: string;
  color: string;
  size: string;
  picture: string;
  quantity: number;
  /** The quantity that the server has. It differs from `quantity` while a change is on its way. */
  savedQuantity: number;
  tagPrice: number;
  price: number;
  /** The price divided by the price on the tag. */
  rate: number;
  isGift: boolean;
  /** Whether the goods come back from an earlier sale. */
  isReturn: boolean;
  remark: string;
  clerkId: string;
  clerkName: string;
  /** Where in the mall the goods were bought, and under which of the mall's activities. Empty for none. */
  floorId: string;
  floorName: string;
  activityId: string;
  activityName: string;
  /** What the server has to say about the SKU. */
  status: string;
  /** What the store has, may order by its two quotas, and may sell. */
  supply: { inStock: string; quota: number; bdiQuota: number; saleable: number };
  /** Whether the line counts in the totals. Unticked lines are sold all the same. */
  isTicked: boolean;
  /** Whether the line shows its details. */
  isOpen?: boolean;
  stock?: { free: number; onHand: number; allChannels: number };
};

const idOf = (record: ServerRecord, ...names: string[]) =>
  names.map((name) => text(record, name)).find((id) => id && id !== '0') ?? '';

function tagPriceOf(record: ServerRecord): number {
  const pieces = number(record, 'BILLSUB_NUMS');
  return number(record, 'BILLSUB_XPRICE') || (pieces && Math.abs(Vek.getFloatValue(number(record, 'XSUM') / pieces)));
}

/** What the server says of a line. */
export function readLine(record: ServerRecord) {
  return {
    id: text(record, 'BILLSUB_ID'),
    sku: text(record, 'CLOTHING_ID'),
    styleColor: text(record, 'STYCOLVER_ID'),
    name: text(record, 'STYLE_NAME'),
    color: text(record, 'COLOR_NAME'),
    size: text(record, 'SIZE_NAME'),
    picture: text(record, 'STYCOLVER_IMG'),
    quantity: number(record, 'BILLSUB_NUMS'),
    savedQuantity: number(record, 'BILLSUB_NUMS'),
    tagPrice: tagPriceOf(record),
    price: Number(text(record, 'BILLSUB_SPRICE')),
    rate: number(record, 'BILLSUB_RATE', 6),
    isGift: text(record, 'BILLSUB_FREE') === '1',
    isReturn: text(record, 'BILLSUB_RETURN') === '1',
    remark: text(record, 'BILLSUB_REMARK'),
    clerkId: text(record, 'CLERK_ID'),
    clerkName: text(record, 'CLERK_NAME'),
    floorId: idOf(record, 'LOCATION_ID'),
    floorName: text(record, 'LOCATION_NAME'),
    activityId: idOf(record, 'P0320_ID', 'ACTION_ID'),
    activityName: text(record, 'ACTION_NAME'),
    status: text(record, 'SKU_STATUS'),
    supply: {
      inStock: text(record, 'STOCK_NUM', 'STOCK_KC'),
      quota: number(record, 'STOCK_QUOTA_NUM'),
      bdiQuota: number(record, 'STOCK_BDI_QUOTA_NUM'),
      saleable: number(record, 'CANSALES_NUMS'),
    },
  };
}

let all: Line[] = [];
/** The lines on the screen. */
export const allLines = (): Line[] => all;
export const tickedLines = (): Line[] => all.filter(({ isTicked }) => isTicked);

/** An amount as the store rounds it. */
const rounded = (value: number) => Number(Vek.getFloatValue(value, settings.decimals, settings.rounding));

/** The number of pieces in these lines, and their amount. */
export function totals(counted: Line[]): { pieces: number; amount: number } {
  let [pieces, amount] = [0, 0];
  for (const { quantity, price } of counted) {
    pieces = Vek.getFloatValue(pieces + quantity);
    amount = rounded(amount + rounded(price) * quantity);
  }
  return { pieces, amount };
}

/** Whether the bill has more pieces of this SKU than the store can hand over or have sent. */
export function isShort({ sku, stock }: Line): boolean {
  const { pieces } = totals(all.filter((line) => line.sku === sku));
  return !!stock && pieces > stock.free && pieces > stock.allChannels;
}

/** Returned goods keep the activity under which they were sold. */
export const canJoinActivity = (line: Line): boolean => !isReturn() && !(takesBack() && line.isReturn);

export const shownRow = (id?: string) =>
  $('.styles')
    .children()
    .filter((_, row) => row.dataset.billsub_id === id);

function createLines(shown: Line[]): HTMLElement[] {
  const rows = createRows(VekApiUI.getTemplateByID('line'), shown, lines.fieldsOf);
  for (const row of rows) {
    // Pictures that are on the screen already stay: they would flicker if they were loaded again.
    for (const pictures of ['.row-pic', '.style-allot']) {
      const loaded = shownRow(row.dataset.billsub_id).find(pictures);
      if (loaded.length) $(row).find(pictures).replaceWith(loaded);
    }
  }
  loadImageUrl(rows);
  return rows;
}

let toldPieces: number | undefined;

export const lines = definePage({
  /** What the template of a line shows besides its own fields. */
  fieldsOf: (line: Line) => ({
    ...line.supply,
    price: money(line.price),
    tagPrice: money(line.tagPrice),
    ticked: line.isTicked ? 'checked' : '',
    state: line.isOpen ? 'open' : '',
    discount: line.price < line.tagPrice && !line.isGift ? Vek.getFloatValue(line.rate, 3) : '',
    isBack: line.quantity < 0,
    isShort: isShort(line),
    hasClerk: hasLineClerks() && !!line.clerkName,
    needsClerk: hasLineClerks() && !line.clerkName,
    floorTerm: floorTerm(),
    needsFloor: settings.needsFloor === '1' && !line.floorName && !isReturn(),
    offersFloor: settings.needsFloor !== '1' && !line.floorName && !isReturn(),
    offersActivity: !line.activityName && canJoinActivity(line),
    canPrice: canPrice() && !line.isGift,
    canCount: !line.isReturn,
    canDelete: !isReturn(),
    free: line.stock?.free ?? '-',
    onHand: line.stock?.onHand ?? '-',
    allChannels: line.stock?.allChannels ?? '-',
  }),

  /** Shows the bill's lines. Lines that were there before keep their records, and with them their ticks. */
  setStyles(records: ServerRecord[]) {
    const former = new Map(all.map((line) => [line.id, line]));
    all = records.map((record) => {
      const line = readLine(record);
      return Object.assign(former.get(line.id) ?? { isTicked: true }, line);
    });
    const rows = createLines(all);
    const list = $('.styles').removeClass('loading').empty().append(rows);
    if (!rows.length) draw(list, 'empty');
    $('.add-bar .btn')
      .toggleClass('primary', !rows.length)
      .toggleClass('soft', rows.length > 0);
    lines.doChangeTotal();
  },

  /** Shows what has changed in a line. */
  redraw(line: Line) {
    shownRow(line.id).replaceWith(createLines([line]));
    lines.doChangeTotal();
  },

  doChangeTotal() {
    const { pieces, amount } = totals(tickedLines());
    callWindow('changeTotal', pieces, amount, all.length);
    // The main window counts anew after each of these events, so only a new number is sent.
    if (pieces !== toldPieces) VekApiUI.sendEvent('posNums', { num: pieces }, device.page.window, device.page.frame);
    toldPieces = pieces;
  },

  /** Brings a line into view. */
  showLine(id: string) {
    shownRow(id)[0]?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  },

  onVekOpSelectedChange(line: Line) {
    line.isTicked = !line.isTicked;
    lines.redraw(line);
  },
});
