import { $, VekApiUI } from 'core';

/** The longest pause within a double tap, in milliseconds. */
const longest = 1000;

export const showTitle = (title: string): void => void $('.title-con [data-type="title"]').text(title);

export function showSubTitle(subTitle?: string): void {
  $('.title-con [data-type="sub-title"]').text(subTitle ?? '');
  $('.title-con').attr('haveSubTitle', subTitle ? '1' : '0');
}

/** Two taps on the window's title bring the page in this frame back to its beginning. */
export function onTitleDoubleTap(frameName: () => string): void {
  let last = -Infinity;
  $(document).on('click', '.title-con', ({ timeStamp }) => {
    const isSecond = timeStamp - last < longest;
    last = isSecond ? -Infinity : timeStamp;
    if (isSecond) void VekApiUI.callFunction(device.page.window, frameName(), 'onSrcollTopCall');
  });
}
