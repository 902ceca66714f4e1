import { html, VekApiUI } from 'core';

/** Shows what is chosen at the header's right. A tap on it runs the page's `onRightBtnClick`. */
export function setHeadRightText(name: string): void {
  const label = html`<span class="text-ov">${name}</span><i class="icon-down" style="font-size: 1.2rem"></i>`;
  const button = html`<div class="rig-text" role="button" style="max-width: 13rem; padding: 0 0.4rem">${label}</div>`;
  void VekApiUI.callFunction(device.page.window, '', 'setRightBtnHtml', String(html`<div class="rig-btn">${button}</div>`));
}
