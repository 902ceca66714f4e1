import { getPosBillID } from 'core';
import { askAndClose } from './_asking';
import { isPresale, mode } from './_mode';
import { bill_id, depot_id } from './_sale';

/** The bill that the store's cashier has now: it tells what has come of a parking, or a taking back, that got no answer. */
export const findOpenBill = (): Promise<string | undefined> => getPosBillID(null, true, isPresale ? '2' : '0');

/** Has the clerk park the bill for the store's counter. True when that is done. */
export async function askToPark(): Promise<boolean> {
  const params = { bill_id, department_id: depot_id };
  return (
    (await askAndClose({ url: `${mode.folder}/keep_order`, name: 'keep_order', eventName: 'onKeepOrder', params })) !== undefined
  );
}
