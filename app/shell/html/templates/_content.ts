import { VekApiUI } from 'core';

/**
 * Calls a function of the window's content page. A page defines only the functions that it needs, so a missing one
 * isn't an error.
 */
export async function callContent(method: string, ...args: unknown[]): Promise<any> {
  return (await VekApiUI.callFunction(device.page.window, 'content', method, args)).data;
}
