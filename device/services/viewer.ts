/*
 * Shows one picture or video on a full-screen page with a close button. Both exported functions
 * build their element and hand it to the same helper, whose promise resolves without a value when
 * the page is closed.
 */
import type { Media } from '../contract';
import { h } from '../screen/dom';
import { showable } from '../files/files';
import { ask } from '../screen/layers';
import { button } from './simulated';

/** Shows a picture or video on the full screen until the user closes it. */
const show = (title: string, content: HTMLElement): Promise<void> =>
  ask<void>('page', undefined, (answer) =>
    h(
      'div',
      { className: 'viewer', role: 'dialog', 'aria-modal': true, 'aria-label': title },
      content,
      h(
        'header',
        {},
        button('关闭', () => answer()),
        h('span', { className: 'count' }, title),
      ),
    ),
  );

/**
 * Dragging is off, so that a mouse doesn't pull the picture out.
 */
export const showPicture = (path: string, title: string): Promise<void> =>
  show(title, h('img', { src: showable(path), alt: '', draggable: false }));

export const playVideo: Media['playVideo'] = ({ url, title = '视频' }) =>
  show(title, h('video', { src: showable(url), controls: true, autoplay: true, playsInline: true }));
