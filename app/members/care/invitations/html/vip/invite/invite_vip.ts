/*
 * Lists members with an appointment and lets the clerk move the day. `askOfClerk` settles whose
 * members are asked for before each request, while the store comes from the opener or else from
 * the login. A changed day is saved first and then written into the row, so the list needn't be
 * loaded again.
 */
import { $, definePage, html, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, request, save, sortBar, text, today } from 'kit';
import { describeMember, factsLine } from '../../../../../shared/memberRow';
import { noticesOf } from '../../../../../shared/notices';
import { phoneOf } from '../../../../../_facts';
import { showSearched } from '../../../../_search';
import { askDay, askOfClerk, departmentId, endOf, path } from '../../../_invitations';

let members: List<ServerRecord>;

/** The members who are expected in the store, and when. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    sortBar({ heads: { 预约日期: '1', 默认排序: '' } });
    members = list({
      // `clerkId` comes after the spread, so the clerk that `askOfClerk` picks wins over one in
      // `asked`.
      service: (asked) => askOfClerk((clerk) => request(`${path}/page/query/success`, { ...asked, clerkId: clerk })),
      pageSize: 10,
      row: 'member',
      // A direction is sent only when a sort column is chosen; otherwise `orderType` takes the
      // empty `sort.by`.
      query: ({ page: pageIndex, size: pageSize, search, sort }) => ({
        pageIndex,
        pageSize,
        keyword: search.trim(),
        orderType: sort.by && sort.raise,
        departmentId: departmentId || VekApi.getLoginUser().DEPARTID,
      }),
      fields: (member) => ({
        ...describeMember(member),
        VIP_NOTICES: html`${noticesOf({ ...member, birMsg: text(member, 'VIP_BIRTHDAY') })}`,
        more: factsLine(html`<b>${dayOf(text(member, 'INVITE_DATE'))}</b> 到店`, text(member, 'CLERK_NAME')),
        buttons: html`<button type="button" class="btn soft small" tap="doChooseDate">改日期</button>`,
      }),
      loaded: ({ total }) => void $('.vip-total').text(total),
    });
  },

  doSearch(typed?: string) {
    showSearched(typed);
    members.reload();
  },

  openMember: (member: ServerRecord) => toVipDetail(null, text(member, 'vip_id'), undefined, phoneOf(member)),

  async doChooseDate(member: ServerRecord) {
    // Today is allowed here, unlike in the form for a new invitation, so an appointment can be
    // moved to the current day.
    const day = await askDay(dayOf(text(member, 'INVITE_DATE')), (one) => one >= today());
    if (!day) return;
    const logId = text(member, 'LOG_ID');
    const params = { vipId: text(member, 'vip_id'), logId, inviteResult: 1, inviteDate: endOf(day) };
    // The request names one invitation by `logId` and a fixed day, so repeating it asks for the
    // same change, not for another invitation.
    const saved = await save({ service: `${path}/update/invite`, params, repeatable: true });
    if (!saved) return;
    // The server answers the id of the invitation that it has changed.
    if (String(saved.data) !== logId) return void VekApiUI.showToast('修改失败');
    void VekApiUI.showToast('修改成功');
    // The row gets the same form of date that was sent, with the time; `dayOf` cuts it back to the
    // day when the row is drawn.
    members.update(member, { INVITE_DATE: endOf(day) });
  },
});
