/*
 * Feeds replies in many shapes to `readReply` and checks the record made of them: the outcome and
 * its message, then the data, then the page totals. The tables pair a reply with what must come
 * out of it. The request decides the way through: `{}` has no page size, so fields around the rows
 * land on the result itself, while `paged` turns `data` into a page record.
 */
import { expect, test } from '@playwright/test';
import { readReply } from './replies';

const rows = [{ id: 1 }, { id: 2 }];
const paged = { pageIndex: 2, PAGESIZE: '10' };

test('tells success from failure', () => {
  // Only a clear no fails: 'ok' becomes NaN, which isn't below 1, but a null status becomes 0,
  // which is. Empty or zero message fields are passed over for the next one that says something.
  for (const [reply, success, msg] of [
    [[], true, ''],
    [{ SESSIONKEY: '1', msg: '好' }, true, '好'],
    [{ status: 1 }, true, ''],
    [{ status: 'ok' }, true, ''],
    [{ success: true, msg: '好' }, true, '好'],
    [{ data: null }, true, ''],
    [{ msg: '好', data: null }, true, '好'],
    [{ status: '0', msg: '不行' }, false, '不行'],
    [{ status: null }, false, ''],
    [{ success: '' }, false, ''],
    [{ success: 'false', message: '不行' }, false, '不行'],
    [{ success: false, errMessage: '', error: 0, msg: '不行' }, false, '不行'],
    [{ success: 0, msg: '{"message":"不行"}' }, false, '不行'],
    [{ success: false, msg: { MESSAGE: '不行' } }, false, '不行'],
  ] as [any, boolean, string][]) {
    expect.soft(readReply(reply, {}), JSON.stringify(reply)).toMatchObject({ success, msg });
  }
});

test('takes neither silence nor mere words for an outcome', () => {
  for (const [reply, msg] of [
    [{}, '没有收到答复'],
    [{ msg: '系统繁忙' }, '系统繁忙'],
    [{ code: 500, message: '系统繁忙' }, '系统繁忙'],
    [{ error: '{"message":"系统繁忙"}' }, '系统繁忙'],
  ] as [any, string][]) {
    expect.soft(readReply(reply, {}), JSON.stringify(reply)).toMatchObject({ success: false, unanswered: true, msg });
  }
  // `toMatchObject` overlooks extra fields, so the absence of `unanswered` needs a check of its
  // own.
  expect(readReply({ success: false, msg: '不行' }, {})).not.toHaveProperty('unanswered');
});

test('takes the data out of what stands around it', () => {
  for (const [data, read, more] of [
    [rows, rows, {}],
    [JSON.stringify({ data: rows, total: 12 }), rows, { total: 12 }],
    [{ datas: rows, summary: 5 }, rows, { summary: 5 }],
    [{ data: { data: rows, total: 3 } }, rows, { total: 3 }],
    ['12', '12', {}],
    [false, false, {}],
    ['null', 'null', {}],
    ['text', 'text', {}],
    [{ id: 7 }, { id: 7 }, {}],
    [{ success: false, data: [] }, [], { success: false }],
  ] as [any, any, object][]) {
    // The fields around the rows are copied over the outer ones, so an inner `success: false`
    // beats the outer true. The text 'null' parses to null, and the result then falls back to the
    // raw text.
    expect.soft(readReply({ success: true, data }, {}), JSON.stringify(data)).toMatchObject({ data: read, ...more });
  }
  expect(readReply({ status: 1, obj: rows }, {}).data).toEqual({ status: 1, obj: rows });
});

test('gives pages their totals, wherever the server counts', () => {
  const page = { data: rows, PAGECOUNT: 2, PAGEINDEX: 2, PAGESIZE: 10, TOTAL: 12 };
  for (const reply of [
    { data: JSON.stringify({ data: rows, total: 12 }) },
    { data: { data: { data: rows, total: 12 } } },
    { data: rows, total: 12 },
  ])
    expect.soft(readReply(reply, paged).data, JSON.stringify(reply)).toMatchObject(page);
  // From page 2 on, a form's request may bring the known total: 12 rows by 10 make 2 pages. With
  // `isForm` false that total is ignored, and without one in the reply TOTAL is 0.
  expect(readReply({ data: rows }, { ...paged, TOTAL: 12 }).data).toMatchObject(page);
  expect(readReply({ data: rows }, { ...paged, TOTAL: 12 }, false).data).toMatchObject({ TOTAL: 0 });
  expect(readReply({ data: 'null' }, paged).data).toMatchObject({ data: null, TOTAL: 0 });
});
