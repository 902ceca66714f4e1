import type { Media } from '../contract';
import { h, later } from '../dom';
import { showable } from '../files';
import { ask } from '../layers';
import { toast } from '../toast';
import { saveToAlbum } from './media';
import { button } from './simulated';

/** Pictures side by side, full-screen: a swipe or the arrow keys go from one to the next. */
export const view: Media['view'] = ({ pictures, index = 0, watermark, canSave, canShare, onChange, onShare }) =>
  ask<void>('page', undefined, (answer) => {
    let shown = Math.max(0, Math.min(index, pictures.length - 1));
    const count = h('span', { className: 'count' });
    const tell = () => (count.textContent = pictures.length > 1 ? `${shown + 1} / ${pictures.length}` : '');
    const strip = h('div', {
      className: 'strip', tabIndex: 0,
      onscroll: () => {
        const now = Math.round(strip.scrollLeft / strip.clientWidth);
        if (now === shown || !pictures[now]) return;
        shown = now;
        tell();
        onChange?.(shown);
      },
    }, ...pictures.map((path) => h('div', {}, h('img', { src: showable(path), alt: '', draggable: false }))));
    tell();
    later(() => strip.scrollTo({ left: strip.clientWidth * shown, behavior: 'instant' }));

    const save = async () => {
      const result = await saveToAlbum(pictures[shown]);
      toast({ text: result.ok ? '已保存到相册' : result.error, duration: 1500 });
    };
    return h('div', { className: 'viewer', role: 'dialog', 'aria-modal': true, 'aria-label': '图片' },
      strip,
      watermark ? h('div', { className: 'watermark', 'aria-hidden': true }, ...Array.from({ length: 24 }, () => h('span', {}, watermark))) : null,
      h('header', {}, button('关闭', () => answer()), count),
      h('footer', {}, canSave ? button('保存', save) : null, canShare ? button('分享', () => onShare?.(shown)) : null));
  });

export const playVideo: Media['playVideo'] = ({ url, title = '' }) =>
  ask<void>('page', undefined, (answer) =>
    h('div', { className: 'viewer', role: 'dialog', 'aria-modal': true, 'aria-label': title || '视频' },
      h('video', { src: showable(url), controls: true, autoplay: true, playsInline: true }),
      h('header', {}, button('关闭', () => answer()), h('span', { className: 'count' }, title))));
