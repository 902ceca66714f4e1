import { $, definePage, VekApiUI } from 'core';

const { errorMsg, errorCode, description, failedUrl, backIndex } = device.page.params;

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (String(errorCode) === '-6') page.showLoadFailure();
    else if (errorMsg) $('#message').text(errorMsg);
  },

  showLoadFailure() {
    $('.nodata').addClass('failed load-failure');
    if (description) $('#message').text(`错误：${description}\n\n网址：${failedUrl ?? ''}`);
  },

  onKeyBackCall() {
    if (backIndex === true) device.windows.closeAbove('index');
  },
});
