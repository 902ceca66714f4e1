import { mode } from './_mode';
import { askAndClose } from './_questions';
import { bill_id, depot_id } from './_sale';

/** Has the clerk park the bill for the store's counter. True when that is done. */
export async function askToPark(): Promise<boolean> {
  const params = { bill_id, department_id: depot_id };
  return (
    (await askAndClose({ url: `${mode.folder}/keep_order`, name: 'keep_order', eventName: 'onKeepOrder', params })) !== undefined
  );
}
