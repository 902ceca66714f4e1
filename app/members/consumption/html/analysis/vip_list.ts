/*
 * Lists the members behind a figure of the sales analysis, with a search, three orders, a filter
 * and batch operations. The opener's parameters choose the service and set limits such as card
 * type and period. The order and the store filter are kept outside the query, so a handler first
 * changes them and then refreshes the list, which builds its query anew.
 */
import { $, definePage, isStoreUser, Lang, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { request, sortBar, text } from 'kit';
import { listed } from '../../../list/_listed';
import { chooseFilter, memberList, showMembers } from '../../../list/_memberList';
import '../../../list/tkw/_operations';
import { fields } from '../../../list/tkw/_row';
import { getListScope } from '../../../list/tkw/_store';
import { sortKey } from '../../../shared/order';

const { params } = device.page;
const services: Record<string, string> = {
  1: 'MiraBrelService.vip_analysis.QueryVipSaleVipListService',
  2: 'MiraBrelService.vip_analysis.QueryVipRebuyVipListService',
  3: 'MiraBrelService.vip_analysis.QueryVipLossVipListService',
};
/**
 * A kind other than 1, 2 or 3 gives undefined. The list then answers itself with no rows and sends
 * no request.
 */
const service = services[text(params, 'query_type')];
const card_type_id = text(params, 'card_type_id');

/** This list always begins with its first order, even if another list has kept a different one. */
let order = { order_by: '1', order_type: '1' };

/** Leaves out the fields that the opener hasn't given, because they don't limit the list. */
const given = (fields: Record<string, string>) => Object.fromEntries(Object.entries(fields).filter(([, value]) => value));
/**
 * A missing date stays empty instead of becoming a bare time, so that `given` can drop it.
 */
const at = (name: string, time: string) => text(params, name) && `${text(params, name)} ${time}`;

function keepStores(): void {
  const depot_ids = isStoreUser() ? String(VekApi.getLoginUser().DEPARTID) : text(params, 'depot_id');
  // A store user gets the own store and nothing of the opener's filter. For others, a `depot_id`
  // that is given replaces the `depot_ids` of that filter.
  VekApiUI._d_depot_filter = { ...(!isStoreUser() && VekApi.getJson(params.depot_filter)), ...(depot_ids && { depot_ids }) };
}

/** A batch operation reaches only the members whom the clerk has ticked. */
function showChosen(count: number): string {
  $('.foot-text').text(`已选：${count}人`);
  return '操作';
}

/** The members behind a figure: those who bought, who bought again, or who are lost. */
export const page = definePage({
  ready() {
    listed._d_vip_filter = { ...VekApi.getJson(params.vip_filter) };
    keepStores();
    $('.input-con .ipt').attr('placeholder', '请输入会员姓名/手机号/卡号搜索');
    sortBar({
      heads: { 最近消费: '1', [`可用${Lang.get('JI_FEN')}`]: '2', 累计消费: '3' },
      keptAs: sortKey,
      changed(chosen) {
        // The order must be stored before the refresh, because `getQuery` reads it from there.
        order = chosen;
        memberList.refresh();
      },
    });
    showMembers({
      service: async (query): Promise<RequestResult> =>
        service ? request(service, query) : { success: true, msg: '', data: [] },
      pageSize: 30,
      paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
      query: page.getQuery,
      fields,
      choosing: { isOfLoadedRows: true, start: '批量操作', action: showChosen },
      loaded: ({ total }) => void $('.total').text(`总数：${total}人`),
    });
  },

  // The opener's fields are spread last, so they win over fields of the same name in the list's
  // scope.
  getQuery: (check_name: string): ServerRecord => ({
    order_column: order.order_by,
    order_type: order.order_type,
    check_name,
    ...getListScope(),
    ...given({
      card_type_id,
      beg_date: at('beg_date', '00:00:00'),
      end_date: at('end_date', '23:59:59'),
      date_type: text(params, 'date_type'),
    }),
  }),

  onUserlog() {
    keepStores();
    memberList.refresh();
  },

  // If the opener has fixed a card type, the panel is told to hide that choice, since `getQuery`
  // would override it anyway.
  toChooseFilter: (): unknown =>
    chooseFilter('html/main/index_vip_filter', {
      ...VekApi.getJson(params.hideFilters),
      depot_filters: VekApiUI._d_depot_filter,
      ...(card_type_id && { hide_card_type_id: '1' }),
    }),
});
