import type { Dialogs } from '../contract';
import { $, h, move } from './dom';

/**
 * Shows a short message, which replaces an earlier one. It stays when the page that sent it closes, so that a page can
 * report a success and close.
 */
export const toast: Dialogs['toast'] = ({ text, duration = 3000, at = 'middle' }) => {
  const place = $('#toasts');
  const message = h('div', { className: `toast ${at}`, role: 'status' }, text);
  place.replaceChildren(message);
  void move(
    message,
    [
      { opacity: 0, transform: 'scale(.96)' },
      { opacity: 1, transform: 'none' },
    ],
    { duration: 140 },
  );
  setTimeout(() => message.remove(), duration);
};

let warned = false;

/** Tells the user once that the browser can't store anything more. */
export function warnOnce(): void {
  if (warned) return;
  warned = true;
  toast({ text: '浏览器的存储空间已满或被禁用，新的内容只保留到应用关闭', duration: 6000, at: 'bottom' });
}
