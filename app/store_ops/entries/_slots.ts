import { $, html } from 'core';

/** Hours of the shop's day, by the codes of the services. */
export const slots: Record<string, string> = { 1: '9-12', 2: '12-15', 3: '15-18', 4: '18-21', 5: '21-24' };

/** Tabs for the whole day and its slots, in the page's `<div class="slots"></div>`: a list whose query reads `tab` follows. */
export function slotTabs(): void {
  const tabs = Object.entries({ 0: '全天', ...slots }).map(
    ([code, name]) => html`<div class="common-tab ${code === '0' && 'active'}" val="${code}" tap="">${name}</div>`,
  );
  $('.slots')
    .addClass('common-tabs')
    .html(html`${tabs}`);
}
