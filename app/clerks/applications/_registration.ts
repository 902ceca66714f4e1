/*
 * Builds the request and the facts with which a page shows one registration. `showRegistration`
 * reads the id from the page's parameters, turns the answer into the `applicant` block, and lets
 * the caller add fields and react through its hooks.
 */
import { html, type Markup, type ServerRecord } from 'core';
import { dayOf, record, text } from 'kit';

export const services = 'mira-service-mobile/api/mobile/register';

export const isWaiting = (application: ServerRecord): boolean => text(application, 'state') === '0';

/**
 * Codes other than 0 and 1, and a missing one, fall through to 店铺用户 in `applicantOf`.
 */
const userTypes: Record<string, string> = { 0: '总部用户', 1: '分支用户' };

export const factsOf = (facts: Record<string, string>): Markup =>
  html`${Object.entries(facts).map(([name, value]) => html`<div class="fact"><span>${name}</span><b>${value}</b></div>`)}`;

const applicantOf = (application: ServerRecord) =>
  factsOf({
    账号: text(application, 'userCode'),
    用户类型: userTypes[text(application, 'userType')] ?? '店铺用户',
    姓名: text(application, 'userName'),
    手机号码: text(application, 'userMobile'),
    性别: text(application, 'userSex') === '1' ? '男' : '女',
    申请日期: dayOf(text(application, 'aplDate')),
  });

interface Hooks {
  fields?: (application: ServerRecord) => ServerRecord;
  loaded?: (application: ServerRecord) => void;
}

/** Shows the registration whose id the page has been given. */
export const showRegistration = ({ fields, loaded }: Hooks) =>
  record({
    service: `${services}/get/detail/user`,
    query: { aplId: device.page.params.applyId, method_type: 'GET' },
    // The hook's fields are spread last, so one named `applicant` would replace the block built
    // here.
    fields: (application) => ({ applicant: applicantOf(application), ...fields?.(application) }),
    loaded,
    keepsEntries: true,
  });
