import { VekApiUI } from 'core';

/**
 * Whether the user still looks at this page. During a request she can go to another tab of the main window, as the
 * overlay doesn't cover the tabs. A window that opened then would cover the other tab.
 */
export async function isInFront(): Promise<boolean> {
  const { window, frame } = device.page;
  if (device.windows.names().at(-1) !== window) return false;
  const { status, data } = await VekApiUI.callFunction(window, '', 'currentFrame');
  return !status || data === frame;
}
