import type { ServerRecord } from 'core';
import { type LookUp, request, rowsOf, text } from 'kit';

export const queryRecords = 'MiraBrelService.drp.withdraw.QueryWithdrawRecord';

const idOf = (record: ServerRecord) => text(record, 'withdraw_id');
/** Banks and servers like to hide the others. */
const lastDigits = (number: string) => number.slice(-4);

/** Finds a withdrawal whose answer was lost: one of this role to this account that isn't in the records yet. */
export async function nextWithdrawal({ user_id, drp_role_code, account_number }: ServerRecord): Promise<LookUp> {
  const params = { pageindex: 1, pagesize: 15, role_code: drp_role_code, state: '2', user_id };
  const before = await request(queryRecords, params);
  const known = rowsOf(before.data).map(idOf);
  const isIt = (record: ServerRecord) =>
    !known.includes(idOf(record)) && lastDigits(text(record, 'ACCOUNT_NUMBER')) === lastDigits(account_number);
  return { service: queryRecords, params, found: ({ data }) => (before.success ? rowsOf(data).some(isIt) : undefined) };
}
