import { html, type Markup, type ServerRecord, Vek } from 'core';
import { text } from 'kit';

/** Tags with what a clerk should know of a member: the birthday, or else the server's notices. */
export function noticesOf(member: ServerRecord): Markup[] {
  const notices = [text(member, 'birMsg') || Vek.getVal(member, 'VIP_NOTICES', '1') || []].flat();
  return notices.map((notice) => html`<i class="tag" title="${notice}">${notice}</i>`);
}
