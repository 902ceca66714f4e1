/*
 * Lets a manager decide, member by member, on what one clerk has applied for. Both buttons lead to
 * decide, which saves the state 1 for consent or -1 for refusal. A saved decision reloads this
 * list and then the list of applicants in the window below. The clerk is fixed by the window's
 * parameters.
 */
import { $, definePage, html, type ServerRecord, toVipDetail, VekApi } from 'core';
import { save, text } from 'kit';
import { conditions } from '../../_conditions';
import { callPage, idOf, listMembers, openSearch, type PoolList, type Source, sourceOf, startSearch } from '../../_members';

/**
 * Narrows the list to this clerk and also goes into the decision, as both user_id and clerk_id.
 */
const vip_extend_id = text(device.page.params, 'vip_extend_id');
const clerk_name = text(device.page.params, 'vip_extend');

const buttons = html`<div class="decision">
  <button type="button" class="btn small danger" tap="setdisargee">拒绝</button>
  <button type="button" class="btn small primary" tap="setargee">同意</button>
</div>`;

let members: PoolList;

/** After each decision the page that lists the applicants counts anew. */
function changed(): void {
  page.refresh();
  // This is the window name under which the allocation page is opened, so the two have to change
  // together.
  callPage('vip_distribution', 'getVipstwo');
}

async function decide(member: ServerRecord, state: 1 | -1): Promise<void> {
  const { USERNAME: create_name, DEPARTID: department_id } = VekApi.getLoginUser();
  const saved = await save({
    service: 'keloBrelService.service.vip.VipClerkerByDepoterUpdateService',
    params: {
      user_id: vip_extend_id,
      clerk_id: vip_extend_id,
      clerk_name,
      create_name,
      vip_id: idOf(member),
      state,
      department_id,
    },
    failed: '审批失败',
    repeatable: true,
  });
  // A decision that wasn't saved leaves the list as it is, and the member can be decided on again.
  if (saved) changed();
}

/** The members of the pool for whom a clerk has applied. */
export const page = definePage({
  ready() {
    openSearch(page);
    $('.whose').text(`${clerk_name} 申请的会员`);
    members = listMembers(page.getSource(), { fields: () => ({ buttons }) });
  },

  drawFilter: () => conditions.drawConditions({ changed: () => page.doSearch() }),

  getSource: (): Source =>
    sourceOf('VipCommonPoolRecordByDepoterQueryService', () => ({ ...conditions.query(), vip_extend_id, order_type: '1' })),

  refresh: (): void => members.reload(),
  onUserlog: () => page.refresh(),
  doSearch: (key?: unknown): void => startSearch(key, page.refresh),

  openMember: (member: ServerRecord, row: HTMLElement) => toVipDetail(row, idOf(member)),

  setargee: (member: ServerRecord) => decide(member, 1),
  setdisargee: (member: ServerRecord) => decide(member, -1),
});
