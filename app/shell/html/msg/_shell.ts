import { $ } from 'core';
import '../../base';

/** Turns the page into a window that always shows this content, with the parameters that the window got. */
export function show(content: string, more = {}): void {
  $('body').addClass('window-page').html('<div id="header"></div><div id="content"></div><div id="footer"></div>');
  Object.assign(device.page.params, { content, ...more });
}
