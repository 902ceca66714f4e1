// The goods of a document, with their sums.
import { $, type ServerRecord, Vek } from 'core';
import { draw, flag, list, money, number, text, worded } from 'kit';
import { checks } from './_flow';

/** The types of documents whose prices have to be approved. */
const typesWithLines = [0, 40, 160];

function kindOf(line: ServerRecord): [type: string, name: string, look: string] {
  if (flag(line, 'BILLSUB_FREE')) return ['2', '赠送商品', 'success'];
  return flag(line, 'BILLSUB_UP_RATE') ? ['1', '正常销售', ''] : ['0', '特殊折扣', 'warning'];
}

/** The price of all pieces of a line, in yuan. */
const sumOf = (line: ServerRecord, price: string) => number(line, price) * number(line, 'BILLSUB_NUMS');

function lineFields(line: ServerRecord): ServerRecord {
  const [CLOTHING_TYPE, CLOTHING_TYPE_TEXT, look] = kindOf(line);
  const [price, asked] = [number(line, 'BILLSUB_SPECIAL_JPRICE'), number(line, 'BILLSUB_SPECIAL_PRICE')];
  return {
    CLOTHING_TYPE,
    CLOTHING_TYPE_TEXT,
    look,
    tagPrice: money(number(line, 'BILLSUB_XPRICE')),
    price: money(price),
    askedPrice: asked === price ? '' : money(asked),
    BILLSUB_SPECIAL_JRATE: number(line, 'BILLSUB_SPECIAL_JRATE'),
    BILLSUB_SPECIAL_RATE: number(line, 'BILLSUB_SPECIAL_RATE'),
    BILLSUB_SPECIAL_SSUM: money(sumOf(line, 'BILLSUB_SPECIAL_PRICE')),
  };
}

/**
 * The sums of a document. The number of goods and their tag prices leave out gifts; the present and requested amounts include
 * them.
 */
function summaryOf(header: ServerRecord, lines: ServerRecord[]): ServerRecord {
  const total = (some: ServerRecord[], valueOf: (line: ServerRecord) => number) =>
    Vek.getFloatValue(some.reduce((sum, line) => sum + valueOf(line), 0));
  const [gifts, sold] = [true, false].map((isGift) => lines.filter((line) => flag(line, 'BILLSUB_FREE') === isGift));
  const tagged = total(sold, (line) => sumOf(line, 'BILLSUB_XPRICE'));
  const now = total(lines, (line) => Vek.getFloatValue(sumOf(line, 'BILLSUB_SPECIAL_JPRICE')));
  const asked = total(lines, (line) => Vek.getFloatValue(sumOf(line, 'BILLSUB_SPECIAL_PRICE')));
  const rate = (name: string) => Vek.getFloatValue(text(header, name) || 1);
  const askedRate = now || asked ? Vek.getFloatValue(asked / tagged) : rate('BILLSUB_SPECIAL_RATE');
  return {
    BILLSUB_NUMS: total(sold, (line) => number(line, 'BILLSUB_NUMS')),
    BILLSUB_FREE_NUMS: total(gifts, (line) => number(line, 'BILLSUB_NUMS')),
    BILLSUB_XSUM: money(tagged),
    BILLSUB_FREE_XSUM: money(total(gifts, (line) => sumOf(line, 'BILLSUB_XPRICE'))),
    BILLSUB_SPECIAL_JSUM: money(now),
    BILLSUB_SPECIAL_SSUM: money(asked),
    BILLSUB_SPECIAL_JRATE: tagged ? Vek.getFloatValue(now / tagged) : rate('BILLSUB_SPECIAL_JRATE'),
    BILLSUB_SPECIAL_RATE: tagged ? askedRate : '-',
    IS_SPECIAL_RATE: tagged && askedRate !== 1 ? '1' : '0',
  };
}

/** Shows the goods of a document, if its type has any. */
export function showLines(header: ServerRecord, { p0670_id, flow_type }: ServerRecord): void {
  if (!typesWithLines.includes(Number(flow_type))) return;
  $('.goods').removeClass('dn');
  $('.sums').empty();
  list({
    at: '.lines',
    row: 'line',
    service: worded(`${checks}.QueryBillSubService`, '获取指定单据明细信息失败'),
    query: { v1: { p0670_id, flow_type } },
    fields: lineFields,
    loaded: ({ rows }) => void (rows.length && draw('.sums', 'sums', summaryOf(header, rows))),
  });
}
