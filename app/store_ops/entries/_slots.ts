import { $, html } from 'core';

/** The parts of the day in hours, by the codes of the services. */
export const slots: Record<string, string> = { 1: '9-12', 2: '12-15', 3: '15-18', 4: '18-21', 5: '21-24' };

/**
 * Draws tabs for the whole day and its parts into the page's `<div class="slots"></div>`. Lists whose query reads `tab`
 * follow the choice.
 */
export function slotTabs(): void {
  const tabs = Object.entries({ 0: '全天', ...slots }).map(
    ([code, name]) => html`<div class="common-tab ${code === '0' && 'active'}" val="${code}" tap="">${name}</div>`,
  );
  $('.slots')
    .addClass('common-tabs')
    .html(html`${tabs}`);
}
