/*
 * Simulates sharing to WeChat: a page shows a card of what would be sent, and the user picks the
 * outcome that the app receives.
 */
import type { Share } from '../contract';
import { h } from '../screen/dom';
import { showable } from '../files/files';
import { memory } from '../storage/store';
import { button, cancelled, simulatedPage } from './simulated';

const places = { session: '微信好友', timeline: '朋友圈', favorite: '微信收藏' };

export const share: Share = {
  // Counts as installed unless the stored choice is exactly `missing`, so also when nothing is
  // stored.
  installed: () => memory.get('wechat') !== 'missing',
  async send({ to, title, description, text, thumb, picture, url, miniProgram }) {
    if (!share.installed()) return { ok: false, error: '没有安装微信' };
    // The full picture wins over the thumbnail. In the card, likewise, the description goes before
    // the text and the mini program's path before the link.
    const shown = picture ?? thumb;
    // One result for both leaving the page and choosing "not sent".
    const unsent = cancelled('已取消分享');
    return simulatedPage<Awaited<ReturnType<Share['send']>>>('微信', unsent, (answer) => [
      h('p', { className: 'soft' }, `发送到：${places[to]}`),
      h(
        'div',
        { className: 'card' },
        shown ? h('img', { src: showable(shown), alt: '' }) : null,
        h(
          'div',
          {},
          title ? h('strong', {}, title) : null,
          h('p', {}, description ?? text ?? ''),
          h('small', {}, miniProgram?.path ?? url ?? ''),
        ),
      ),
      h(
        'div',
        { className: 'choices' },
        button('已发送', () => answer({ ok: true }), 'primary'),
        button('没有发送', () => answer(unsent)),
        button('发送失败', () => answer({ ok: false, error: '发送失败', code: 3 })),
      ),
    ]);
  },
};
