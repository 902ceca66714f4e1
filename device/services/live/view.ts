import type { Rectangle } from '../../contract';
import { h, lay } from '../../screen/dom';
import type { Client } from '../../windows/client';

/** Shows a video over the window's page and below its frames. */
export function showBelowFrames(client: Client, rect: Rectangle, picture: HTMLElement): HTMLElement {
  const view = h('div', { className: 'live-view' }, picture);
  lay(view, rect);
  client.view.window.element.append(view);
  return view;
}
