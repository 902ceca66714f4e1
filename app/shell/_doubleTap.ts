import { $, VekApiUI } from 'core';

const longest = 1000;

/** Two taps on the window's title bring the page in this frame back to its beginning. */
export function onTitleDoubleTap(frameName: () => string): void {
  let last = -Infinity;
  $(document).on('click', '.title-con', ({ timeStamp }) => {
    const isSecond = timeStamp - last < longest;
    last = isSecond ? -Infinity : timeStamp;
    if (isSecond) void VekApiUI.callFunction(device.page.window, frameName(), 'onSrcollTopCall');
  });
}
