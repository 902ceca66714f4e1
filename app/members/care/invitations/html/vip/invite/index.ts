/*
 * Records a member's answer to an invitation and shows her earlier ones below the form. `ready`
 * fills the choices from `answers`, sets the day to today, and loads the member's facts and the
 * history, whose rows go through `describe`. `sureInvite` reads the form back, saves it, and swaps
 * the form for the links to what comes next.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, draw, form, list, money, number, record, save, text, today } from 'kit';
import { askDay, endOf, path } from '../../../_invitations';

const vip_id = String(device.page.params.vip_id ?? '');
const { DEPARTID, USERID } = VekApi.getLoginUser();

const answers: Record<string, string> = { 1: '预约到店', 2: '再考虑', 3: '不来', 4: '没有联系上' };
const appointment = '1';

function describe(invitation: ServerRecord): ServerRecord {
  const [result, day] = [text(invitation, 'RESULT'), dayOf(text(invitation, 'INVITE_DATE'))];
  // An IS_BUY that is missing or '0' reads as 0 and counts as not bought.
  const hasBought = number(invitation, 'IS_BUY') !== 0;
  return {
    answer: answers[result] ?? '已邀约',
    day,
    showDate: result === appointment,
    hasBought,
    buyState: hasBought ? '已购买' : '未购买',
    buyLook: hasBought ? 'success' : '',
    // Until the day of the appointment is over, nobody can say that the member bought nothing.
    showBuy: hasBought || today() > day,
    invitedOn: dayOf(text(invitation, 'CREATE_DATE')),
    boughtOn: dayOf(text(invitation, 'BUY_DATE')),
    sum: money(number(invitation, 'BUY_SUM')),
  };
}

/** A clerk writes down what a member said to an invitation, and when she will come. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const options = Object.entries(answers).map(([code, name]) => ({ code, name }));
    draw('[name="inviteResult"]', 'answer', options);
    form.fill('inviteDate', today());
    record({
      service: 'keloBrelService.service.vip.QueryVipDetailMessageService',
      query: { vip_id, depot_id: DEPARTID },
      fields(member) {
        const completeness = number(member, 'vip_data_wzd', 0);
        // A score of 0 gives false instead of a text, so no "0分" is passed on.
        return { completeness: completeness > 0 && `${completeness}分`, inYearCare: text(member, 'care_state') === '1' };
      },
    });
    list({
      at: '.history',
      service: `${path}/page/invite`,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, vipId: vip_id }),
      fields: describe,
    });
  },

  async onChooseDate() {
    // Today itself is refused here, although the form starts with it; `askDay` then shows its
    // message and the old day stays.
    const day = await askDay(form.value('inviteDate'), (one) => one > today());
    if (day) form.fill('inviteDate', day);
  },

  async sureInvite() {
    const inviteResult = form.value('inviteResult');
    if (!inviteResult) return void VekApiUI.showToast('请先选择预约结果');
    // The day goes along with every result, not just with an appointment. A member who isn't
    // coming is saved with the day in the form, today unless it was changed, at 23:59:59.
    const inviteDate = endOf(form.value('inviteDate'));
    const params = { vipId: vip_id, inviteResult, inviteDate, clerkId: USERID, departmentId: DEPARTID };
    const saved = await save({ service: `${path}/update/invite`, params });
    // After a failure the form stays as it was, so the clerk can submit the same answer again.
    if (!saved) return;
    $('.entry, .foot-bar').addClass('dn');
    $('.saved').removeClass('dn');
  },

  cancelInvite: () => device.windows.close(),
  toVipList: () => device.windows.close(),

  toInviteManage: () =>
    VekApiUI.openWindow('base', 'invite_manage', {
      title: '邀约管理',
      content: 'html/vip/invite/invite_manage',
      clerkId: USERID,
    }),

  openYearCare: (member: ServerRecord) =>
    VekApiUI.openWindow('base', '365ServiceWin', {
      title: '365服务',
      content: 'html/365Service/index',
      vip_id,
      vip_phone: text(member, 'vip_mobile'),
    }),
});
