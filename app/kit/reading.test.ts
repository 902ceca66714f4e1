/*
 * Checks how server fields, rows, times and amounts are read and written, and how a state's name
 * gets its look. The first two tests run the functions inside an opened page, where `kit` exists,
 * and compare the plain results that come back; the last one calls `stateLook` directly. One call
 * collects many results, so a failure shows them side by side.
 */
import { expect, test } from '../../tools/testing';
import { stateLook } from './stateLook';

test('fields are read in any letter case, rows out of any wrapping, and money has one form', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const read = await page.evaluate(() => {
    const { figure, flag, money, number, oneOrMany, recordOf, rowsOf, text } = kit;
    // An empty text and null count as missing, but 0 is a value: `phone` is passed over and
    // `mobile` gives "0". "12.345" becomes 12.35, or 12 without decimals.
    const record = { VIP_NAME: '林', isWechatVip: 1, Sums: '12.345', phone: '', mobile: 0, gone: null };
    return {
      texts: [text(record, 'vip_name'), text(record, 'phone', 'mobile'), text(record, 'gone'), text(null, 'x')],
      numbers: [number(record, 'sums'), number(record, 'SUMS', 0), number(record, 'vip_name')],
      flags: [flag(record, 'iswechatvip'), flag(record, 'mobile'), flag({ on: 'false' }, 'on')],
      rows: [rowsOf({ data: '{"v1":[null,{"a":1}]}' }), rowsOf('x'), oneOrMany({ a: 1 }), oneOrMany('[]')],
      records: [recordOf('[{"a":1}]'), recordOf({ v1: { a: 1 } }), recordOf({}), recordOf([null])],
      amounts: [1280, '1611.5', -20, 0, -0.001, null, ''].map(money),
      figures: [1176, '-1089674.25', 999, '', null, '-', '12345万', '1,176'].map(figure),
    };
  });
  expect(read).toEqual({
    texts: ['林', '0', '', ''],
    numbers: [12.35, 12, 0],
    flags: [true, false, false],
    rows: [[{ a: 1 }], [], [{ a: 1 }], []],
    records: [{ a: 1 }, { a: 1 }, undefined, undefined],
    amounts: ['¥1,280', '¥1,611.5', '-¥20', '¥0', '¥0', '-', '-'],
    figures: ['1,176', '-1,089,674.25', '999', '', '', '-', '12345万', '1,176'],
  });
});

test('lists name the year of a time only when it is another one, and no time of day where there is none', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const written = await page.evaluate(() => {
    const year = new Date().getFullYear();
    // Midnight to the second counts as no time of day, so the third entry ends as "03-09", like
    // the second.
    const times = [`${year}-03-09 14:05:33`, `${year}/03/09`, `${year}-03-09 00:00:00`, '2019-03-09 09:30:00', '', null];
    return [times.map(kit.shortTime), kit.timeOf('2019-03-09 21:30:59')];
  });
  expect(written).toEqual([['03-09 14:05', '03-09', '03-09', '2019-03-09 09:30', '', ''], '2019-03-09 21:30']);
});

test('a state looks as its words say, whoever has refused or waits', () => {
  // The keys are the expected looks, '' meaning none: "待完成" waits, while "未完成" has no look.
  const looks = {
    danger: ['审核不通过', '未通过', '不同意', '已驳回', '待整改'],
    waiting: ['待审批', '待完成', '审批中', '未提交'],
    success: ['审核通过', '已同意', '整改完成', '已提交', '已审核'],
    '': ['未完成', '已撤回', '已结案', '未开始', ''],
  };
  for (const [look, names] of Object.entries(looks)) expect(names.map(stateLook), look).toEqual(names.map(() => look));
});
