import { VekApiUI } from 'core';

/**
 * Whether the person still looks at this page. The overlay doesn't keep her from other tabs of the main window: who has gone
 * there while the server was asked wants no window over them.
 */
export async function isInFront(): Promise<boolean> {
  const { window, frame } = device.page;
  if (device.windows.names().at(-1) !== window) return false;
  const { status, data } = await VekApiUI.callFunction(window, '', 'currentFrame');
  return !status || data === frame;
}
