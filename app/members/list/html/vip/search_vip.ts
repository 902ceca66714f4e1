import { $, Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, text } from 'kit';
import { describeMember, factsLine } from '../../../shared/memberRow';

/** Finds members in stores that are related to the user's. He can only look at them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  doSearch(key?: unknown) {
    const box = $('.input-con .ipt');
    // Later pages of the list keep this text, whatever the user types meanwhile.
    const search = String(typeof key === 'string' ? key : box.val()).trim();
    box.val(search).trigger('input');
    list({
      service: (query) => Brel.vip.queryVipByKey(query),
      pageSize: 10,
      row: 'member',
      query: ({ page: pageIndex, size: pageSize }) => ({ search, pageIndex, pageSize, query_type: 0 }),
      fields: (member) => ({
        ...describeMember(member),
        more: factsLine(text(member, 'department_name'), text(member, 'card_id')),
        onlyOpens: true,
      }),
    });
  },

  openMember(member: ServerRecord) {
    if (!text(member, 'vip_id')) return;
    VekApiUI.openWindow('base', 'vip_detail', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id: text(member, 'vip_id'),
      editable: '0',
      department_id: text(member, 'department_id'),
      isShowBtns: false,
    });
  },
});
