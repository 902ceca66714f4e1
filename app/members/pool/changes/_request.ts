import { $, html, type Markup, mayManage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { record, rowsOf, save, text, timeOf } from 'kit';
import { callPage } from '../_members';
import markup from './_request.html';
import { describeState, nameOfMemberState, topic } from './_states';

const { id: apply_id, preWin } = device.page.params;

$(document.body).prepend(markup);

/** Old records have the word "null" where there is no value. */
const known = (value: string) => (value === 'null' ? '' : value);

const change = (name: string, old: string, wanted: string): Markup =>
  html`<div class="fact"><span>${name}</span><b>${old}${wanted && html` <i class="icon-right"></i> <b class="text-accent">${wanted}</b>`}</b></div>`;

function lineOf(line: ServerRecord): Markup {
  const [old, wanted] = [known(text(line, 'old_value')), text(line, 'new_value')];
  switch (text(line, 'modify_code')) {
    case 'VIP_STATE':
      return change('会员状态', nameOfMemberState(old), nameOfMemberState(wanted));
    case 'BINDING_VAL':
      return change('微信', old || (wanted ? '' : '未绑定'), wanted);
    default:
      return change('手机号', old, wanted);
  }
}

const withCode = (name: string, code: string) => `${name}(${code})`;

function describe(found: ServerRecord): ServerRecord {
  const read = (name: string) => text(found, name);
  const birthday = read('new_birth');
  const approver = read('process_user_name');
  return {
    ...describeState(read('state')),
    member: withCode(read('vip_name'), read('card_id')),
    changes: html`${change('生日', read('old_birth'), birthday.includes('null') ? '' : birthday)}${rowsOf(found.subList).map(lineOf)}`,
    reason: read('remark') || '无',
    applicant: withCode(read('user_name'), read('user_code')),
    store: withCode(read('department_name'), read('department_user_id')),
    approver: approver === '()' ? '' : approver,
    process_date: timeOf(read('process_date')),
  };
}

/** Shows the request. While it waits, these buttons stand below it. */
export function showRequest(buttons?: Markup): void {
  VekApiUI.initLayout();
  if (buttons) $('.foot-bar').html(buttons);
  record({
    service: `${topic}.QueryVipModifyApplyDetailService`,
    query: { apply_id, department_id: VekApi.getLoginUser().DEPARTID },
    fields: describe,
    async loaded(found) {
      $('.foot-bar').toggleClass('dn', !buttons || text(found, 'state') !== '0');
      if (await mayManage()) $('.approver').removeClass('dn');
    },
  });
}

/** Ends the request with this state: "1" agreed, "2" refused, "3" withdrawn. True if that was saved. */
export async function finish(state: string, words: { confirm?: string; done: string }): Promise<boolean> {
  const saved = await save({
    service: `${topic}.UpdateVipModifyApplyStateService`,
    params: { apply_id, state },
    ...words,
    repeatable: true,
    close: true,
  });
  if (saved) callPage(preWin, 'refresh');
  return saved !== undefined;
}
