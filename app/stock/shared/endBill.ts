import { save } from 'kit';

const mayBeDone = '没有收到答复，单据可能已经处理。请先到列表中核对，以免重复操作。';

/** Submits or deletes a bill. True when that is done; the window then closes. */
export const endBill = async (step: Omit<Parameters<typeof save>[0], 'unsure' | 'close'>): Promise<boolean> =>
  Boolean(
    await save({
      ...step,
      close: true,
      unsure: {
        question: { msg: mayBeDone, sureText: '去核对', cancelText: '留在这里' },
        open: () => device.windows.close(),
      },
    }),
  );
