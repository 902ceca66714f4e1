import { $ } from 'core';
import '../../base';

/** Makes the page a window that always shows this content, with whatever its opener gave it. */
export function show(content: string, more = {}): void {
  $('body').addClass('window-page').html('<div id="header"></div><div id="content"></div><div id="footer"></div>');
  Object.assign(device.page.params, { content, ...more });
}
