import type { Client } from './client';
import { drawn } from '../screen/dom';
import { topWindow } from './windows';

/** Makes a page scroll on a computer as on a phone: without visible scroll bars, and without bouncing at its ends. */
export function dress({ window, document, view }: Client): void {
  if (!drawn.matches) return;
  const sheet = new window.CSSStyleSheet();
  sheet.replaceSync(`* { scrollbar-width: ${view.look.scrollBars ? 'thin' : 'none'} } html { overscroll-behavior: none }`);
  document.adoptedStyleSheets = [sheet];
}

/** After a tap on the status bar, scrolls the pages of the top window to their top if they allow it. */
export function scrollToTop(): void {
  for (const { client, look } of topWindow()?.views() ?? []) {
    if (look.scrollToTop) client?.window.scrollTo({ top: 0, behavior: 'smooth' });
  }
}
