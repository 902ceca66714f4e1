import { expect, test } from '../../tools/testing';

test('fields are read in any letter case, rows out of any wrapping, and money has one form', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const read = await page.evaluate(() => {
    const { flag, money, number, oneOrMany, recordOf, rowsOf, text } = kit;
    const record = { VIP_NAME: '林', isWechatVip: 1, Sums: '12.345', phone: '', mobile: 0, gone: null };
    return {
      texts: [text(record, 'vip_name'), text(record, 'phone', 'mobile'), text(record, 'gone'), text(null, 'x')],
      numbers: [number(record, 'sums'), number(record, 'SUMS', 0), number(record, 'vip_name')],
      flags: [flag(record, 'iswechatvip'), flag(record, 'mobile'), flag({ on: 'false' }, 'on')],
      rows: [rowsOf({ data: '{"v1":[null,{"a":1}]}' }), rowsOf('x'), oneOrMany({ a: 1 }), oneOrMany('[]')],
      records: [recordOf('[{"a":1}]'), recordOf({ v1: { a: 1 } }), recordOf({}), recordOf([null])],
      amounts: [1280, '1611.5', -20, 0, -0.001, null, ''].map(money),
    };
  });
  expect(read).toEqual({
    texts: ['林', '0', '', ''],
    numbers: [12.35, 12, 0],
    flags: [true, false, false],
    rows: [[{ a: 1 }], [], [{ a: 1 }], []],
    records: [{ a: 1 }, { a: 1 }, undefined, undefined],
    amounts: ['¥1,280', '¥1,611.50', '-¥20', '¥0', '¥0', '-', '-'],
  });
});
