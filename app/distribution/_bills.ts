import { $, type ServerRecord, Vek, VekApiUI } from 'core';
import { rowsOf, shortTime, text } from 'kit';
import { amountOf, colorOf } from './_amounts';
import markup from './_bills.html';

/** Adds the template for a bill with its earnings. The page's style sheet imports `_bills.css`. */
export const addBillRow = (): void => void $(document.body).append(markup);

/** Puts the returns and exchanges of a bill right behind it, including returns of exchanged goods. */
export const withReturns = (bills: ServerRecord[], name: string, rank = ''): ServerRecord[] =>
  bills.flatMap((bill) => [{ ...bill, rank }, ...withReturns(rowsOf(Vek.getVal(bill, name, '1')), name, 'later')]);

export const returnTypes: Record<string, string> = { 1: '退', 2: '换' };

export const billFields = (bill: ServerRecord, earned: string) => ({
  BILL_FSUMS: amountOf(bill, 'BILL_FSUMS'),
  BILL_SETDATE: shortTime(text(bill, 'BILL_SETDATE')),
  earned: amountOf(bill, earned),
  colorName: colorOf(text(bill, earned)),
  returned: returnTypes[text(bill, 'RETURN_TYPE')] ?? '',
});

/** Opens a bill, with everybody's earnings from it. */
export const openBill = (bill: ServerRecord, role_code: string): void =>
  VekApiUI.openWindow('base', 'bill_detail', {
    title: '单据详情',
    content: 'html/kqf/bill_detail',
    p0670_id: text(bill, 'p0670_id'),
    role_code,
    type: text(bill, 'type'),
  });
