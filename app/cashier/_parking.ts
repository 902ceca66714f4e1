import { getPosBillID } from 'core';
import type { LookUp } from 'kit';
import { askAndClose } from './_asking';
import { isPresale, mode } from './_mode';
import { bill_id, depot_id } from './_sale';

/** Finds out by the bill that the store's cashier has now what has come of a parking, or a taking back, without an answer. */
export const openBillIs = (isSuch: (id: string) => boolean): LookUp => ({
  async service() {
    const data = await getPosBillID(null, true, isPresale ? '2' : '0');
    return { success: Boolean(data), msg: '', data };
  },
  found: ({ data }) => isSuch(data),
});

/** Has the clerk park the bill for the store's counter. True when that is done. */
export async function askToPark(): Promise<boolean> {
  const params = { bill_id, department_id: depot_id };
  return (
    (await askAndClose({ url: `${mode.folder}/keep_order`, name: 'keep_order', eventName: 'onKeepOrder', params })) !== undefined
  );
}
