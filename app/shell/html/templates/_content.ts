import { VekApiUI } from 'core';

/** Runs a function of the page that the window shows. Pages define those that they need: a missing one is no failure. */
export async function callContent(method: string, ...args: unknown[]): Promise<any> {
  return (await VekApiUI.callFunction(device.page.window, 'content', method, args)).data;
}
