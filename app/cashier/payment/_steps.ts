import { VekApiUI } from 'core';

/** Whether a request that starts or ends a payment is on its way. */
export let isBusy = false;

export const askToWait = (): undefined => void VekApiUI.showToast('正在处理付款，请稍候');

/**
 * Starts or ends a payment, one step at a time. The server may handle two requests in either order, and a cancel that overtakes
 * its payment cancels nothing. A step that comes meanwhile is dropped, and the clerk is told.
 */
export async function alone<T>(step: () => Promise<T>): Promise<T | undefined> {
  if (isBusy) return askToWait();
  isBusy = true;
  try {
    return await step();
  } finally {
    isBusy = false;
  }
}
