import { type ServerRecord, VekApi } from 'core';
import { dayOf, type LookUp, number, oneOrMany, text } from 'kit';
import type { OpenBills } from './ending';

const size = 10;

/** What a person writes on a new bill. Not every kind has all of it, nor does every list tell it. */
const written = [
  ['SET_DEPARTMENT_ID', 'GET_DEPARTMENT_ID', 'BILL_TYPE', 'BILL_SELLTYPE', 'BILL_STYLE_SORT', 'BILL_REMARK'],
  ['BILL_CNEE', 'BILL_CNEE_TEL', 'BILL_CNEE_ADDR', 'LOGITICS_BILL'],
].flat();

const isBlank = (bill: ServerRecord) =>
  !number(bill, 'BILL_NUM') && text(bill, 'BILL_CREATE_NAME') === VekApi.getLoginUser().USERNAME;

function hasHead(bill: ServerRecord, sent: ServerRecord): boolean {
  const areKnown = (field: string) => [bill, sent].every((one) => VekApi.getVal(one, field, '1') !== undefined);
  const day = dayOf(text(sent, 'BILL_SETDATE'));
  return (
    (!day || dayOf(text(bill, 'BILL_SETDATE')) === day) &&
    written.every((field) => !areKnown(field) || text(bill, field) === text(sent, field))
  );
}

/**
 * Finds the bill that was made when no answer has come: her own with this head, on which nothing stands yet. If it isn't the
 * new one, it serves as well.
 */
export const newBill = ({ service, query }: OpenBills, sent: ServerRecord): LookUp => ({
  service,
  params: query({ depot_id: text(sent, 'depot_id'), page: 1, size, start: 0, end: size }),
  found({ data }) {
    const bills = oneOrMany(data);
    const blank = bills.filter(isBlank);
    const made = blank.find((bill) => hasHead(bill, sent));
    if (made) return { V_BILL_NO: text(made, 'P0670_ID') };
    return !blank.length && bills.length < size ? false : undefined;
  },
});
