/*
 * Shows one store change application as a card. `showStoreChange` requests it by the page's id,
 * and `cardOf` builds the facts; the outcome tag and the confirming remark appear only when the
 * caller says the application is decided.
 */
import { html, type Markup, type ServerRecord } from 'core';
import { record, text } from 'kit';

export const services = 'mira-service-mobile/api/mobile/storechange/app';

export const outcomeOf = (application: ServerRecord): Markup =>
  text(application, 'AUT_STATE') === '1' ? html`<i class="tag success">同意</i>` : html`<i class="tag danger">拒绝</i>`;

function cardOf(application: ServerRecord, isDecided: boolean): Markup {
  // Joins a pair of fields by their common prefix: `NEW_DEPARTMENT` reads `NEW_DEPARTMENT_NAME`
  // and `NEW_DEPARTMENT_CODE` and gives, for example, "杭州城西店 (HZ02)".
  const named = (of: string) => `${text(application, `${of}_NAME`)} (${text(application, `${of}_CODE`)})`;
  const facts = [
    ['调出店铺', named('OLD_DEPARTMENT')],
    ['调入店铺', named('NEW_DEPARTMENT')],
    ['申请备注', text(application, 'REMARK') || '无'],
    ['申请日期', text(application, 'APL_DATE')],
    ...(isDecided ? [['确认备注', text(application, 'AUT_REMARK') || '无']] : []),
  ];
  return html`<div class="card-head"><div class="card-title">${named('USER')}</div>${isDecided && outcomeOf(application)}</div>
    <div class="card-body">${facts.map(([name, value]) => html`<div class="fact"><span>${name}</span><b>${value}</b></div>`)}</div>`;
}

/**
 * Shows the application whose id the page has been given. `isDecided` is needed because undecided ones may have the
 * `AUT_STATE` of a refusal.
 */
export const showStoreChange = (isDecided: boolean, loaded?: () => void) =>
  record({
    service: `${services}/query`,
    query: { aplId: device.page.params.applyId },
    fields: (application) => ({ card: cardOf(application, isDecided) }),
    loaded,
    keepsEntries: true,
  });
