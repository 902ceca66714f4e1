// A bill's last step: it is submitted or deleted.
import { VekApiUI } from 'core';
import { save } from 'kit';

async function offerToLook(): Promise<void> {
  const msg = '没有收到答复，单据可能已经处理。请先到列表中核对，以免重复操作。';
  if (await VekApiUI.confirmPop({ msg, sureText: '去核对', cancelText: '留在这里' })) device.windows.close();
}

/** Makes the last step. True when it is made; the window then closes. */
export const endBill = async (step: Omit<Parameters<typeof save>[0], 'unsure' | 'close'>): Promise<boolean> =>
  Boolean(await save({ ...step, unsure: offerToLook, close: true }));
