import { goBack } from '../windows/back';
import { $, h } from './dom';
import { goHome, openApp } from './foreground';
import { scrollToTop } from '../windows/look';
import { showBadge } from '../services/notifications';

/** Draws everything around the app: the home screen below it, the status bar above, and the keys of the case. */
export function drawPhone(): void {
  const icon = h(
    'button',
    { type: 'button', className: 'icon', onclick: openApp },
    h('i', { 'aria-hidden': 'true' }),
    h('b', { id: 'badge' }),
    '店务通',
  );
  $('#home').append(h('div', { id: 'notices' }), icon);
  $('#status').append(h('span', { id: 'clock' }), h('i', { className: 'signal' }), h('i', { className: 'battery' }));
  $('#keys').append(
    h('button', { type: 'button', className: 'back-key', title: '返回 (Esc)', 'aria-label': '返回键', onclick: goBack }),
    h('button', { type: 'button', className: 'home-key', title: '主屏幕', 'aria-label': '主屏幕键', onclick: goHome }),
  );
  $('#status').addEventListener('click', scrollToTop);
  showBadge();
}
