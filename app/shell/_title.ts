import { $, VekApiUI } from 'core';

const doubleTapMilliseconds = 1000;

export const showTitle = (title: string): void => void $('.title-con [data-type="title"]').text(title);

export function showSubTitle(subTitle?: string): void {
  $('.title-con [data-type="sub-title"]').text(subTitle ?? '');
  $('.title-con').attr('haveSubTitle', subTitle ? '1' : '0');
}

/** Makes a double tap on the window's title scroll the page in this frame to its top. */
export function onTitleDoubleTap(frameName: () => string): void {
  let last = -Infinity;
  $(document).on('click', '.title-con', ({ timeStamp }) => {
    const isSecond = timeStamp - last < doubleTapMilliseconds;
    last = isSecond ? -Infinity : timeStamp;
    if (isSecond) void VekApiUI.callFunction(device.page.window, frameName(), 'onSrcollTopCall');
  });
}
