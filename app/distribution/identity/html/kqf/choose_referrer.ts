/*
 * Finds the referrer for an application in one of two ways, a searched list or a typed mobile
 * number, and both end in apply(). The module variables hold the list, the last search and the
 * tapped row. The list is made by the first search, so until then a pull refreshes only the page.
 */
import { $, Brel, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { list, type List, oneAtATime, onPull, recordOf, request, text } from 'kit';
import { applyFor } from '../../_application';

const { drp_role_code } = device.page.params;
const services = 'MiraBrelService.drp.user';

const box = () => $<HTMLInputElement>('.ipt');
let referrers: List<ServerRecord> | undefined;
let search = '';
let chosen: ServerRecord | undefined;

async function apply(referrer: ServerRecord, question: Parameters<typeof applyFor>[1]): Promise<void> {
  // Both windows close only after a truthy result from applyFor; otherwise this function leaves
  // them alone.
  if (!(await applyFor({ drp_role_code, introducer_id: text(referrer, 'user_id') }, question))) return;
  device.windows.close('apply');
  device.windows.close();
}

/** Lets the user name the colleague who recommends her, from a list or by the mobile number. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => (referrers ? page.doSearch(search) : device.events.refreshed()));
  },

  doSearch(key?: string) {
    // Only a missing key falls back to the box, because ?? lets an empty string through as a
    // search of its own. ' hz0 ' becomes 'HZ0', in the box too.
    search = (key ?? String(box().val())).trim().toUpperCase();
    box().val(search);
    // A new search drops the choice, so that she can't apply with a row that the new list may not
    // show.
    chosen = undefined;
    if (referrers) return referrers.reload();
    referrers = list({
      service: `${services}.PageQueryIntroducerListService`,
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, drp_role_code, query_search: search }),
      // A reload draws the rows again, so the mark is worked out from the ids here and not kept in
      // the DOM.
      fields: (referrer) => ({ look: text(referrer, 'user_id') === text(chosen, 'user_id') ? 'checked' : '' }),
    });
  },

  onTypeOpClick(referrer: ServerRecord, row: HTMLElement) {
    chosen = referrer;
    $('.list .vek-op').removeClass('checked');
    $(row).find('.vek-op').addClass('checked');
  },

  referrer_btn_click: oneAtATime(async () => {
    if (!chosen) return void VekApiUI.showToast('请选择推荐人');
    await apply(chosen, '确定申请?');
  }),

  choose_referrer_click: oneAtATime(async () => {
    const user_mobile = String(box().val());
    if (!user_mobile) return void VekApiUI.showToast('手机号不能为空');
    if (!Brel.isValidMobile(user_mobile)) return void VekApiUI.showToast('手机号格式不正确');
    const { success, unanswered, msg, data } = await request(`${services}.QueryDrpIntroducerService`, {
      drp_role_code,
      user_mobile,
    });
    const referrer = success ? recordOf(data) : undefined;
    // Without an answer the number may be right, so the toast doesn't call it wrong.
    if (!referrer) return void VekApiUI.showToast((unanswered && msg) || '该推荐人不存在,请重新填写');
    const name = `${text(referrer, 'user_name')}(${text(referrer, 'user_code')})`;
    const question = html`确定将<span style="color: #ff4959">${name}</span>绑定为您的推荐人,并申请成为${drp_role_code}吗?`;
    await apply(referrer, { html: question });
  }),
});
