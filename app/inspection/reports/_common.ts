// What the pages behind the reports share.
import { html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';

/** The service that answers the same figures by retail companies. */
export const byCompany = (service: string): string => service.replace(/Service$/, 'ByDealerService');

/** These parameters of the page, to be handed on. A parameter that the page lacks is empty. */
export const given = (...names: string[]): ServerRecord =>
  Object.fromEntries(names.map((name) => [name, text(device.page.params, name)]));

export const strong = (value: unknown): Markup => html`<b class="figure">${value}</b>`;

/** "湖滨路店(HZ01)" */
export const storeLine = (store: ServerRecord): string =>
  `${text(store, 'department_name')}(${text(store, 'department_user_id')})`;

/** What one inspector did at one store: "巡店3次,评价21条". Only some visits have evaluations. */
export const visitsOf = (row: ServerRecord, hasEvaluations = false): Markup =>
  html`巡店${strong(text(row, 'check_depot_nums'))}次${hasEvaluations && html`,评价${strong(text(row, 'content_nums'))}条`}`;

/** What an inspector found at a store without a plan. */
export const findingsOf = (row: ServerRecord): Markup =>
  html`提报整改${strong(text(row, 'rectify_item'))}项，已整改完成${strong(text(row, 'is_rectify_item'))}项`;

/** The parameters of a calendar about one inspector at one store. The row names both. */
export const calendarOf = (row: ServerRecord): ServerRecord => ({
  department_id: text(row, 'department_id'),
  user_id: text(row, 'user_id'),
  depotName: text(row, 'department_name'),
  depotCode: text(row, 'department_user_id'),
});
