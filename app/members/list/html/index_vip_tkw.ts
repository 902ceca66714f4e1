import { $, Brel, changePage, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type Loaded, sortBar, text } from 'kit';
import { sortKey } from '../../shared/order';
import { listed } from '../_listed';
import { chooseFilter, memberList, showMembers } from '../_memberList';
import '../tkw/_operations';
import { fields } from '../tkw/_row';
import { drawShortcuts, getVipCounts } from '../tkw/_shortcuts';
import { checkDepotChoose, chooseStore, getListScope, resetStore, storeId } from '../tkw/_store';
import type { page } from './index_vip';

const { params } = device.page;
const select_type = text(params, 'select_type');
const isOfBirthdays = String(params.filter_condition) === '5';
const hasShortcuts = !isOfBirthdays && !/^[0-4]$/.test(select_type);
/** The filter doesn't offer the group that the list is already limited by. */
const hidden = {
  ...(select_type === '2' && { hide_active: '1' }),
  ...((select_type === '3' || isOfBirthdays) && { hide_birth: '1' }),
  ...(select_type === '4' && { hide_score: '1' }),
};

/** This list has codes of its own for its orders, so it can't use the order that another list has kept. */
let order = { order_by: '1', order_type: '1' };

function firstFilter(): Record<string, string> {
  if (!isOfBirthdays) return { ...VekApi.getJson(params.vip_filter) };
  const { start, end } = Dates.getCurMonthRange(new Date());
  return { birth_beg: start, birth_end: end };
}

function query(check_name: string): ServerRecord {
  checkDepotChoose();
  $('[count]').text('-');
  return {
    select_type,
    check_name,
    vip_extend_id: '',
    order_column: order.order_by,
    order_type: order.order_type,
    ...getListScope(),
  };
}

function loaded({ total, list }: Loaded<ServerRecord>): void {
  const shown = $(list).find('.row').length;
  $('.total').text(shown ? `${total} 位会员，已显示 ${shown} 位` : '');
  if (storeId()) return;
  // Without a store nothing was asked for, so no answer would end a pull.
  device.events.refreshed();
  $('.nodata').text('还没有选择店铺').append('<button type="button" class="btn soft" tap="onDepotFilterClick">选择店铺</button>');
}

definePage({
  async onDepotFilterClick() {
    if (await chooseStore()) memberList.refresh();
  },
});

/** This edition's member tab: all members of one store, and operations for many members at once. */
changePage<typeof page & typeof memberList>({
  ready() {
    listed._d_vip_filter = firstFilter();
    $('[tap="toChooseFilter"]').before('<button type="button" class="input-btn" tap="onDepotFilterClick">店铺</button>');
    resetStore();
    if (hasShortcuts) drawShortcuts();
    sortBar({
      heads: { 最近消费: '1', 开卡日期: '2', 累计消费: '3' },
      keptAs: sortKey,
      changed(chosen) {
        order = chosen;
        memberList.refresh();
      },
    });
    showMembers({
      service: async (asked) => (asked.depot_ids ? Brel.getVipListV2(asked) : { success: true, msg: '', data: [] }),
      pageSize: 30,
      paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
      query,
      count: hasShortcuts ? getVipCounts : undefined,
      fields,
      choosing: { lasts: true, action: (count) => `批量操作（${count}人）` },
      loaded,
    });
  },

  onUserlog() {
    listed._d_vip_filter = {};
    resetStore();
    memberList.refresh();
  },

  toChooseFilter: () =>
    checkDepotChoose() && chooseFilter('html/main/index_vip_filter', { ...hidden, depot_filters: VekApiUI._d_depot_filter }),
});
