import { definePage, html, type Markup, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, recordOf, text } from 'kit';
import { factsOf, showRegistration } from '../../applications/_registration';

const looks: Record<string, string> = { 0: 'danger', 1: 'success' };

/** A card for one of the two approvals. Before the approval is given, the card shows the text `waiting`. */
function stepOf(title: string, waiting: string, given: unknown): Markup {
  const step: ServerRecord | undefined = recordOf(given);
  const roles = Vek.getVal(step, 'roles', '1');
  const facts = factsOf({
    ...(Array.isArray(roles) && roles.length > 0 && { 职位: roles.join('，') }),
    备注: text(step, 'remark'),
    审核人: text(step, 'autUserName'),
    审核日期: dayOf(text(step, 'autDate')),
  });
  return html`<div class="card">
    <div class="card-head">
      <div class="card-title">${title}</div>
      <i class="tag ${looks[text(step, 'state')] ?? 'waiting'}">${step ? text(step, 'stateValue') : waiting}</i>
    </div>
    <div class="card-body">${step && facts}</div>
  </div>`;
}

/** A registration with its two approvals. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showRegistration({
      fields: (application) => ({
        storeStep: stepOf('店铺审核', '待审核', Vek.getVal(application, 'depotApl', '1')),
        parentStep: stepOf('上级审批', '待审批', Vek.getVal(application, 'parentApl', '1')),
      }),
    });
  },
});
