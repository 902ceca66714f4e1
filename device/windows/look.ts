import type { Client } from './client';
import { drawn } from '../screen/dom';
import { topWindow } from './windows';

/** A page on a desk scrolls as on a phone: its scroll bars take no room, and it ends where it ends. */
export function dress({ window, document, view }: Client): void {
  if (!drawn.matches) return;
  const sheet = new window.CSSStyleSheet();
  sheet.replaceSync(`* { scrollbar-width: ${view.look.scrollBars ? 'thin' : 'none'} } html { overscroll-behavior: none }`);
  document.adoptedStyleSheets = [sheet];
}

/** A tap on the status bar brings the pages of the top window that want it back to their beginning. */
export function scrollToTop(): void {
  for (const { client, look } of topWindow()?.views() ?? []) {
    if (look.scrollToTop) client?.window.scrollTo({ top: 0, behavior: 'smooth' });
  }
}
