import { VekApiUI } from 'core';
import { save } from 'kit';

const { wName, fName } = device.page.params;

type Saving = Pick<Parameters<typeof save>[0], 'service' | 'params'>;

/**
 * Saves or deletes the entry that the page is about, tells the page that lists it, and closes. `what` begins the toast:
 * "新增家属信息" is followed by "成功" or "失败".
 */
export async function keep(saving: Saving, what: string, event: string, isNew = false): Promise<void> {
  const isDone = await save({ ...saving, done: `${what}成功`, failed: `${what}失败`, close: true });
  if (isDone) VekApiUI.sendEvent(event, isNew, wName, fName);
}
