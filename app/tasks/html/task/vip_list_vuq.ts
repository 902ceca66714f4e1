/*
 * Replaces parts of the shared member list with this edition's own: its service, filter page, row
 * content and operations, and puts counters above the list. The chosen query_type lives in the
 * page's params, which the queries, the counters and the share button read anew each time. A tap
 * on a counter therefore only has to change it there and refresh the list.
 */
import {
  $,
  Brel,
  changePage,
  definePage,
  getVekGrideHtml,
  getYearsRange,
  html,
  Lang,
  mayManage,
  type RequestResult,
  type ServerRecord,
  VekApiUI,
} from 'core';
import { number, record, request, text } from 'kit';
import { onCommonVipOpClick } from '../../../members/shared/actions';
import { showYearCareBadge } from '../../../members/shared/yearCareBadge';
import { drawCounters, openRebuyBills } from '../../_counters';
import { hearOfTask, queryOfPage, withoutClerk, withTimes } from '../../_scope';
import { careQuery, type filters, showFiltered } from '../../members/_filtered';
import { chooseFilter, memberList, setSideFilter } from '../../members/_memberList';
import { inTask, markDone, onClerkChanged, type operations, stateLine } from '../../members/_operations';
import type { page } from './vip_list';

const { params } = device.page;
const ranges = ['lastconsume', 'birthdayDate', 'sellsum', 'lastYearSum', 'newYearSum', 'scoreRange'];
/**
 * Each range stands for two fields, such as sellsum_beg and sellsum_end, so six ranges and three
 * single names make fifteen.
 */
const filterNames = ['bindWechart', 'vipTypeIds', ...ranges.flatMap((name) => [`${name}_beg`, `${name}_end`]), 'haveCoupon'];

/** The server wants to know the years whose purchases count. */
async function getMembers(query: ServerRecord): Promise<RequestResult> {
  // Without the years the server isn't asked, and the list gets a failed result with an empty
  // message. Years 2023 and 2024 would be sent as "2023,2024".
  const years = await getYearsRange();
  if (!years) return { success: false, msg: '', data: '' };
  return request('mira-service-mobile/api/mobile/vipwh/list', {
    ...query,
    method_type: 'POST',
    content_type: 'application/json',
    date: years.join(),
  });
}

function fields(member: ServerRecord): ServerRecord {
  const coupons = html`<a class="coupons" tap="onCouponClick">${Lang.get('YOU_HUI_QUAN')} ${number(member, 'discount_coupon')}</a>`;
  return { more: html`<span>${coupons}</span>${stateLine(member)}`, hasOptions: true };
}

/** This edition shows the figures of the task above the members. A tap on a figure changes the list. */
changePage<typeof page & typeof filters & typeof operations>({
  ready() {
    // The opener's filter has to be set before showFiltered starts the list, or the first query
    // would go out without it.
    setSideFilter(Object.fromEntries(filterNames.map((name) => [name, text(params, name)])));
    const tiles = record({
      service: 'MiraBrelService.Task.QueryTaskExecuteStatusService',
      query: withTimes(queryOfPage()),
      fields: (counts) => ({ counters: drawCounters(counts, String(params.query_type)) }),
    });
    hearOfTask(text(params, 'task_id'), tiles.refresh);
    showFiltered({
      service: getMembers,
      query: (asked) => ({
        ...careQuery(asked),
        pageIndex: asked.pageIndex,
        pageSize: asked.pageSize,
        queryType: params.query_type,
        orderBy: asked.order.by,
        orderType: asked.order.raise,
      }),
      fields,
      isShareable: () => String(params.query_type) === withoutClerk,
    });
  },

  // Of the opener's params, only those that begin with "hide_" and have a value are passed on to
  // the filter page.
  toChooseFilter: () =>
    chooseFilter(
      'html/vip/vip_filter',
      Object.fromEntries(Object.entries(params).filter(([name, value]) => name.startsWith('hide_') && value)),
    ),

  async getVipOpBtns(member) {
    const items = Brel.VipOpts.getVipOptionsByUser({ depot_manager: await mayManage() });
    const grid = $('<div class="vek-grid col5">')
      .attr('concern', text(member, 'ISCONCERN', 'concern'))
      .html(getVekGrideHtml({ col: 5, items, tap: 'onTaskVipOpClick' }));
    // The grid is returned without waiting for the badge, which is added to it later.
    if (items.some(({ code }) => code === 'full_service')) void showYearCareBadge(grid, text(member, 'vip_id'));
    return grid;
  },
});

definePage({
  openCounter(_counts: ServerRecord, counter: HTMLElement) {
    const query_type = counter.getAttribute('query_type');
    // A counter without a query_type stands for bills, not members, so it opens the bills and
    // leaves the list as it is.
    if (!query_type) return openRebuyBills(queryOfPage());
    params.query_type = query_type;
    $(counter).addClass('active').siblings().removeClass('active');
    memberList.refresh();
  },

  onTaskVipOpClick(member: ServerRecord, tile: HTMLElement) {
    const code = tile.getAttribute('type')!;
    // A call, a text message or a WeChat contact marks the member as done, while other operations
    // only refresh the list. A change of clerk has its own follow-up: "sms" passes the marking,
    // "vip_exclerk" passes onClerkChanged.
    const done = ['call', 'sms', 'wechat'].includes(code) ? () => markDone(member) : memberList.refresh;
    void onCommonVipOpClick(code, inTask(member), code === 'vip_exclerk' ? onClerkChanged : done);
  },

  onCouponClick(member: ServerRecord) {
    const title = `${Lang.get('YOU_HUI_QUAN')}列表`;
    VekApiUI.openWindow('base', 'vip_coupons', { title, content: 'html/vip/vip_coupons', vip_id: text(member, 'vip_id') });
  },
});
