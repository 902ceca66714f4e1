/*
 * Shows the members behind one count, ten at a time, with a search, three orders and a filter for
 * another count or card type. The order and the filter's choice live outside the page object, and
 * the query reads them whenever the list loads. Handlers therefore change them first and refresh
 * afterwards.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { money, number, onPull, request, sortBar, text } from 'kit';
import { phoneOf } from '../../../_facts';
import { memberList, refreshOnChange, showMembers } from '../../../list/_memberList';

const { params } = device.page;
const given = { role_id: text(params, 'role_id'), timetype: text(params, 'dateFilter') };

/** The count whose members the list shows, and their card type. */
const chosen = { query_type: text(params, 'filter_condition'), vip_card_id: text(params, 'card_id') };
let order = { order_by: '0', order_type: '1' };

/** The members behind a count of the six rates. */
export const page = definePage({
  ready() {
    refreshOnChange();
    sortBar({
      heads: { 最近消费: '0', RFIM评分: '1', 开卡日期: '2' },
      changed(sort) {
        order = sort;
        page.doSearch();
      },
    });
    showMembers({
      service: (query) => request('keloBrelService.service.vip.VipHomePageQueryService', query),
      pageSize: 10,
      paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
      query(paramName) {
        const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
        // What the opener gave and what the filter chose come last, so neither the order nor the
        // login can replace them.
        return { ...order, paramName, vip_extend_id, depot_id, ...given, ...chosen };
      },
      fields: (member) => ({ vip_retail_sums: money(number(member, 'vip_retail_sums', 0)), canCall: true, hasOptions: false }),
    });
    // Pulling goes through the search too, so text that was typed but not yet sent is applied.
    onPull(() => page.doSearch());
  },

  /** Card numbers are written in capitals. */
  doSearch(key?: string) {
    // Without a key, the text in the box is used. The result is written back before the refresh:
    // "vip00a " becomes "VIP00A" in the box as well as in the query.
    const box = $('.input-con .ipt');
    box.val(
      String(key ?? box.val())
        .trim()
        .toUpperCase(),
    );
    memberList.refresh();
  },

  async toChooseFilter() {
    const answer = await VekApiUI.ask({
      url: 'html/vip/six_filter',
      name: 'sixFilter',
      eventName: 'onSixFilterChosen',
      params: { ...given, vip_card_id: chosen.vip_card_id, filters: { query_type: chosen.query_type } },
    });
    // An answer that isn't an object leaves the list and its choice untouched.
    if (!VekApi.isObject(answer)) return;
    // The object is changed in place, so the next query and the next opening of the filter both
    // see the new choice.
    Object.assign(chosen, answer);
    memberList.refresh();
  },

  call(member: ServerRecord) {
    const phone = phoneOf(member);
    if (phone) void VekApiUI.openPhone(phone);
    else void VekApiUI.showToast('操作失败,该会员暂无手机号');
  },
});
