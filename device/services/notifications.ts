import type { DeviceEvent, JsonRecord, Notifications } from '../contract';
import { $, h, move } from '../screen/dom';
import { raise } from '../windows/events';
import { openApp } from '../screen/foreground';
import { memory } from '../storage/store';

interface Notice {
  title: string;
  text: string;
  extra?: JsonRecord;
}

/** The elements that show each notification. */
const posted = new Map<string, HTMLElement[]>();
let last = 0;

function clear(id: string): void {
  posted.get(id)?.forEach((shown) => shown.remove());
  posted.delete(id);
}

/**
 * Shows a notification over the app for a few seconds, and on the home screen until the user taps or removes it. A tap
 * opens the app and sends the event.
 */
export function post({ title, text, extra }: Notice, event: DeviceEvent = 'noticeclicked'): string {
  const id = String(++last);
  const kept = JSON.stringify(extra ?? {});
  const open = () => {
    clear(id);
    openApp();
    raise(event, null, JSON.parse(kept));
  };
  const content = () => [h('strong', {}, title || '店务通'), h('span', {}, text)];
  const banner = h('button', { type: 'button', className: 'banner', onclick: open }, ...content());
  $('#banners').append(banner);
  void move(banner, [{ transform: 'translateY(-120%)' }, { transform: 'none' }]);
  setTimeout(() => banner.remove(), 6000);

  const entry = h('button', { type: 'button', className: 'notice', onclick: open }, ...content());
  $('#notices').prepend(entry);
  posted.set(id, [banner, entry]);
  return id;
}

export function showBadge(): void {
  const count = Number(memory.get('badge') ?? 0);
  const badge = $('#badge');
  badge.textContent = count > 99 ? '99+' : String(count);
  badge.hidden = !count;
}

export const notifications: Notifications = {
  async post(notice) {
    // A browser lets a page vibrate the phone only after the user has touched the page.
    if (notice.vibrate && navigator.userActivation?.hasBeenActive) navigator.vibrate?.(notice.vibrate);
    return { ok: true, id: post(notice) };
  },
  cancel: (id) => (id === undefined ? [...posted.keys()] : [id]).forEach(clear),
  setBadge(count) {
    memory.set('badge', String(Math.max(0, Math.floor(count) || 0)));
    showBadge();
  },
};
