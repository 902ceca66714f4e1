import { VekApiUI } from 'core';

const answered = { status: false, data: undefined as any };

/** Runs a function of the page that the window shows. Pages define those that they need: a missing one is no failure. */
export async function callContent(method: string, ...args: unknown[]): Promise<any> {
  const { data } = (await VekApiUI.callFunction(device.page.window, 'content', method, args)) ?? answered;
  return data;
}
