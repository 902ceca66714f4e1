import type { ServerRecord } from 'core';
import { rowsOf } from 'kit';
import { ask } from './_checks';
import { mode } from './_mode';
import { askAndClose } from './_questions';
import { bill_id, depot_id } from './_sale';

/** The lines that still have to be bound to an activity of the store's mall. Undefined after a failure, which is shown. */
export async function findUnbound(store = depot_id): Promise<ServerRecord[] | undefined> {
  const found = await ask('BAQ0', '验证需绑定商场活动货品失败', { depot_id: store });
  return found && rowsOf(found);
}

/** Has the clerk bind these goods to the mall's activities. True when she says that she is done. */
export async function askToBind(skus: ServerRecord[]): Promise<boolean> {
  const params = { skus, bill_id, department_id: depot_id };
  const question = { url: `${mode.folder}/bindShopActivity`, name: 'bindShopActivity', eventName: 'onBindShopActivity', params };
  return (await askAndClose(question)) === '1';
}
