import { type Ask, Refusal } from '../../server/service';
import { memberOf } from '../detail/member';

interface Row {
  id: string;
  memberId: string;
}

/** The rows of a table that belong to the member whom the call names. */
export function ownRows<T extends { memberId: string }>(ask: Ask, rows: T[]): T[] {
  const { id } = memberOf(ask);
  return rows.filter(({ memberId }) => memberId === id);
}

/** The row with this id, whichever member it belongs to. */
export function namedRow<T extends Row>(rows: T[], id: string): T {
  const row = rows.find((one) => one.id === id);
  if (!row) throw new Refusal('该记录已被删除');
  return row;
}

/** Adds a row when the call's id is 0, and changes it otherwise. */
export function keepRow<T extends Row>(ask: Ask, rows: T[], id: string, fields: Omit<T, 'id' | 'memberId'>): void {
  const { id: memberId } = memberOf(ask);
  if (!Number(id)) rows.push({ ...fields, id: ask.db.newId(), memberId } as T);
  else Object.assign(namedRow(ownRows(ask, rows), id), fields);
}

export const dropRow = <T extends Row>(rows: T[], id: string): void => void rows.splice(rows.indexOf(namedRow(rows, id)), 1);
