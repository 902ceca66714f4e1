/*
 * Changes the shop's member list for one edition: another service, other fields in a row, and two
 * ways on to further pages. The base page still builds the list from getSource, so base.ready must
 * run here, or there would be no list. A tap on a tab reloads through the base, and the query then
 * reads the active tab and the order from the page.
 */
import { $, Brel, basePage, changePage, getYearsRange, Lang, scrollToFixedTop, VekApi, VekApiUI, type ServerRecord } from 'core';
import { money, number, text } from 'kit';
import { askOfYears } from '../../../members/shared/groups';
import { describeMember } from '../../_member';
import type { page } from './vip_list';

/** This edition lists the members of some years by groups, and leads to a member's page and coupons. */
const base = basePage<typeof page & { openMember(member: ServerRecord): void; openCoupons(member: ServerRecord): void }>();

changePage<typeof base>({
  ready() {
    base.ready();
    scrollToFixedTop('#bar');
    Brel.on('CommonTabClick', base.reload);
  },

  getSource: () => ({
    service: (query) => askOfYears('list', query),
    query({ page: pageIndex, size: pageSize, search: searchContent }) {
      // The first page begins a new search, so the old total gives way to dashes until loaded
      // brings the new one; further pages leave it as it is.
      if (pageIndex === 1) $('#total').text('--');
      const { USERID, DEPARTID } = VekApi.getLoginUser();
      // A tab without a val leaves queryType out of the query.
      const group = $('.common-tab.active').attr('val');
      const { order_by: orderBy, order_type: orderType } = base.getOrder();
      return {
        pageIndex,
        pageSize,
        searchContent,
        vipExtendId: USERID,
        depotId: DEPARTID,
        menuType: 0,
        ...(group && { queryType: group }),
        orderBy,
        orderType,
        content_type: 'application/json',
        timeout: 40_000,
      };
    },
    pageSize: 15,
    fields: (member) => ({
      ...describeMember(member),
      sums: money(number(member, 'vip_retail_sums', 0)),
      state: text(member, 'vip_state') === '0' ? '失效' : '有效',
      age: Number(text(member, 'vip_age')) ? `${text(member, 'vip_age')}岁` : '',
    }),
    loaded: ({ total }) => void $('#total').text(total),
  }),

  async openMember(member) {
    const [first, last] = (await getYearsRange()) ?? [];
    // Without an id or either year no window opens. With 2021 and 2024 the window gets a yearRange
    // of 3 and the text 2021,2024.
    if (!text(member, 'vip_id') || !first || !last) return;
    VekApiUI.openWindow('base', 'vipDetailWin', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id: text(member, 'vip_id'),
      concern: text(member, 'concern'),
      isShowBtns: false,
      yearRange: last - first,
      yearRangeStr: `${first},${last}`,
    });
  },

  openCoupons(member) {
    const title = `${Lang.get('YOU_HUI_QUAN')}列表`;
    VekApiUI.openWindow('base', 'vip_coupons', { title, content: 'html/vip/vip_coupons', vip_id: text(member, 'vip_id') });
  },
});
