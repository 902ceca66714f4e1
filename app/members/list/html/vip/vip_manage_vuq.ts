/*
 * Turns the member page into one edition's grouped list of the last years' members. On opening, it
 * fills the shared filter with presets, draws a tile for each group and hands the list its
 * service, paging, query and counts. What a request asks for comes from shared state: the chosen
 * group in `queryType`, the chosen order and `listed._d_vip_filter`. So whatever changes one of
 * these does so first and then reloads the list.
 */
import { $, Brel, changePage, createRows, definePage, mayManage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number, rowsOf, text } from 'kit';
import { runOptionThen, tilesFor } from '../../../_options';
import { askOfYears, countGroups, hiddenGroups, memberGroups } from '../../../shared/groups';
import { order, sortFilter } from '../../../shared/order';
import { describeOfYears } from '../../../shared/rowOfYears';
import { showYearCareBadge } from '../../../shared/yearCareBadge';
import { listed } from '../../_listed';
import { chooseFilter, memberList, presets, refreshOnChange, showMembers } from '../../_memberList';
import type { page } from './vip_manage';

const { params } = device.page;
const menuType = params.menuType || 0;
const ranges = ['lastconsume', 'birthdayDate', 'sellsum', 'lastYearSum', 'newYearSum', 'scoreRange'];
/**
 * A range has two ends, so `birthdayDate` becomes `birthdayDate_beg` and `birthdayDate_end`. These
 * names are both what the page takes as presets and what a request sends.
 */
const filterNames = ['bindWechart', 'vipTypeIds', ...ranges.flatMap((name) => [`${name}_beg`, `${name}_end`]), 'haveCoupon'];
/**
 * The escaped `\${name}` stays in the string as a placeholder for the rows built from
 * `memberGroups`. The attribute `count` holds the same name by which `count` keys its numbers.
 */
const groupTile = `<div class="kind" tap="chooseGroup"><b class="figure" count="\${name}">-</b><div class="figure-name">\${name}</div></div>`;
/** False when the page was opened by the reminder of this month's birthdays, which shows only those members. */
const hasGroups = String(params.msg_type_id) !== '1003';

/**
 * Starts with the first group, whose tile `ready` marks as active; the two have to agree.
 */
let queryType = memberGroups[0]!.type;
const loadSortFilter = sortFilter(() => memberList.refresh());

function query(searchContent: string): ServerRecord {
  const { USERID: vipExtendId, DEPARTID: depotId } = VekApi.getLoginUser();
  return {
    searchContent,
    vipExtendId,
    orderBy: order.order_by,
    depotId,
    orderType: order.order_type,
    menuType,
    // After a reset the panel's answer lacks the parameters of hidden groups.
    ...Object.fromEntries(filterNames.map((name) => [name, listed._d_vip_filter[name] ?? ''])),
    content_type: 'application/json',
    queryType,
    timeout: 40_000,
  };
}

/**
 * Turns the server's rows into one object keyed by group name: a row with TYPENAME `A` and NUM `3`
 * becomes `{ A: '3' }`. Without tiles there is nothing to count, so no request is made.
 */
async function count() {
  if (!hasGroups) return undefined;
  const result = await countGroups(menuType);
  return { ...result, data: Object.fromEntries(rowsOf(result).map((group) => [text(group, 'TYPENAME'), text(group, 'NUM')])) };
}

/** This edition's member tab and archive: the members of the last years, in groups. */
changePage<typeof page & typeof memberList>({
  ready() {
    // `query` reads this filter, so it is filled before `showMembers` starts the list.
    listed._d_vip_filter = presets(filterNames);
    if (hasGroups) {
      $('.views').append(
        createRows(groupTile, memberGroups),
        '<button type="button" class="views-btn" tap="toEditGroups">分组</button>',
      );
      $('.kind').first().addClass('active');
    }
    refreshOnChange();
    showMembers({
      service: (asked) => askOfYears('list', asked),
      pageSize: 15,
      paging: (pageIndex, pageSize) => ({ pageIndex, pageSize }),
      query,
      count,
      // The server leaves the number out for a member without coupons.
      fields: (member) => describeOfYears({ ...member, discount_coupon: number(member, 'discount_coupon') }),
      // Further pages leave the sort bar alone; a first page loads it again.
      loaded: ({ page }) => page === 1 && void loadSortFilter(),
    });
  },

  toChooseFilter: () => chooseFilter('html/vip/vip_filter', hiddenGroups()),

  async getVipOpBtns(member, row) {
    const options = Brel.VipOpts.getVipOptionsByUser({ depot_manager: await mayManage() });
    const tiles = tilesFor(member, row, options);
    // Not awaited, so the tiles don't wait for the badge.
    if (options.some(({ code }) => code === 'full_service')) void showYearCareBadge(tiles, text(member, 'vip_id'));
    return tiles;
  },

  onVipOpClick: (member, tile) =>
    runOptionThen(member, tile, () => tile.getAttribute('type') === 'vip_exclerk' && memberList.refresh()),
});

definePage({
  chooseGroup({ type }: { type: string }, tile: HTMLElement) {
    // Set before the reload, because `query` reads it for the new request.
    queryType = type;
    $(tile).addClass('active').siblings().removeClass('active');
    memberList.reloadList();
  },

  toEditGroups: () =>
    VekApiUI.openWindow('base', 'editGroups', { title: '会员分组', content: 'html/vip/vip_groups_edit', menuType }),
});
