/*
 * Searches members by a typed key, ten to a page, and binds the chosen one to the current account
 * after a confirmation. The first search creates the list and keeps it in `members`; later ones
 * only change `search` and reload it.
 */
import { $, Brel, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { figure, list, type List, onPull, save, text } from 'kit';

const box = () => $<HTMLInputElement>('.ipt');
let members: List<ServerRecord> | undefined;
let search = '';

function storeOf(member: ServerRecord): string {
  const code = text(member, 'department_user_id');
  // The brackets come with the code: "A" and "12" give "A(12)", and a store without a code is just
  // "A".
  return text(member, 'department_name') + (code && `(${code})`);
}

/** Lets a clerk find and bind her own member card, to which her gold can be added as points. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Before the first search there is no list to reload, so the pull is simply reported as
    // finished.
    onPull(() => (members ? page.doSearch() : device.events.refreshed()));
  },

  doSearch() {
    search = String(box().val()).trim();
    box().val(search);
    if (members) return members.reload();
    members = list({
      service: (query) => Brel.vip.queryVipByKey(query),
      pageSize: 10,
      // `search` is read inside the function, so a reload sends the new key without a new list.
      query: ({ page: pageIndex, size: pageSize }) => ({ search, pageIndex, pageSize, department_id: 0, query_type: 2 }),
      fields: (member) => ({ store: storeOf(member), vip_score: figure(text(member, 'vip_score')) }),
    });
  },

  toDetail(member: ServerRecord) {
    VekApiUI.openWindow('base', 'vip_detail', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id: text(member, 'vip_id'),
      department_id: text(member, 'department_id'),
      editable: '0',
      isShowBtns: false,
    });
  },

  onVindVip: (member: ServerRecord) =>
    save({
      service: 'mira-service-mobile/api/mobile/gold/banding',
      params: { method_type: 'POST', vipId: text(member, 'vip_id') },
      confirm: { html: html`确定要将当前账号绑定会员<b style="color: #c42b2b">${text(member, 'vip_name')}</b>吗？` },
      done: '绑定成功',
      failed: '绑定会员失败',
      close: true,
    }),
});
