import { $, definePage, VekApiUI } from 'core';

const { errorMsg, errorCode, errorIcon, description, failedUrl, backIndex } = device.page.params;

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (String(errorCode) === '-6') return page.showLoadFailure();
    $('#icon').addClass(errorIcon || (errorMsg ? 'icon-info' : 'icon-waiting'));
    if (errorMsg) $('#message').text(errorMsg);
  },

  showLoadFailure() {
    $('.excuse').addClass('load-failure');
    $('#icon').addClass('icon-offline');
    if (description) $('#message').text(`错误：${description}\n\n网址：${failedUrl ?? ''}`);
  },

  onKeyBackCall() {
    if (backIndex === true) device.windows.closeAbove('index');
  },
});
