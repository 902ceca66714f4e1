import { $, Brel, createRows, definePage, onLoginListener, toVipDetail, VekApi, VekApiUI, type ServerRecord } from 'core';
import { list, type Loaded, rowsOf, text } from 'kit';
import { onCommonVipOpClick } from '../../shared/actions';
import { phoneOf } from '../../_facts';
import { aimOptions, drawOptions, runOption } from '../../_options';
import { choosing } from '../_choosing';
import { toggleGroupMenu } from '../_groupSms';
import { countView, kinds, type View } from '../_kinds';
import { getVips, listed, mobileApi } from '../_listed';
import { describeMember } from '../_row';

const { params, window: ownWindow, frame: ownFrame } = device.page;
const sortKey = 'index_vip_order';
const filterNames = [
  'age',
  'vip_type_ids',
  'lastconsume_beg',
  'lastconsume_end',
  'isNotBuy',
  'birthday_beg',
  'birthday_end',
  'score_beg',
  'score_end',
  'sellsum_beg',
  'sellsum_end',
  'have_coupon',
  'activation_date_beg',
  'activation_date_end',
  'vip_lose_date_beg',
  'vip_lose_date_end',
  'buy_sums_beg',
  'buy_sums_end',
];

/** The page shows members of all kinds or, in a window of its own, of one. */
const kind = kinds.find(({ views }) => views[0]!.type === String(params.filter_condition));
let view = { type: String(params.filter_condition || 0), sub: '0' };
let _d_vip_filter: Record<string, string> = Object.fromEntries(filterNames.map((name) => [name, params[name] ?? '']));
let order = { order_by: '0', order_type: '1' };
let members: ReturnType<typeof list>;

const searchBox = () => $('.input-con .ipt');
/** Whether somebody bought something says nothing without a period. */
const hasFilter = () => Object.entries(_d_vip_filter).some(([name, value]) => name !== 'isNotBuy' && value !== '');

/** What can be done for the member above it. One grid serves all rows. */
const options = $('<div class="vek-grid col5">');

/** The members whom the user looks after. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    VekApiUI.addEventCallback('upImg', () => page.doSearch(), ownWindow, ownFrame);
    page.setOrder();
    members = list({
      service: getVips,
      pageSize: 10,
      query: ({ page: pageindex }) => {
        if (pageindex === 1) page.begin();
        return { ...listed._d_quer_filter, pageindex };
      },
      fields: (member) => ({ ...describeMember(member), VIP_CHECKED: choosing.tickClass() }),
      loaded: page.onLoaded,
    });
    page.drawViews();
  },

  /** A new list: what belongs to the former one goes. */
  begin() {
    const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    const search_key = String(searchBox().val()).trim();
    const query_type_sub = view.sub || '0';
    listed._d_quer_filter = {
      pageindex: 1,
      pagesize: 10,
      paramName: search_key,
      vip_extend_id,
      order_by: order.order_by,
      depot_id,
      order_type: order.order_type,
      query_type: view.type,
      timetype: 1,
      query_type_sub,
      menu_type: 0,
      ..._d_vip_filter,
    };
    listed.isNarrowed = hasFilter() || query_type_sub !== '0';
    listed.total = 0;
    searchBox().val(search_key);
    $('.total').text('');
    $('[tap="toChooseFilter"]').toggleClass('text-accent', hasFilter());
    choosing.setChoosing(false);
  },

  doSearch(key?: string) {
    if (typeof key === 'string') searchBox().val(key);
    members.reload();
  },

  onUserlog: () => members.reload(),

  onLoaded({ total, page: number }: Loaded<ServerRecord>) {
    if (number > 1) return;
    listed.total = total;
    $('.total').text(`${total} 位会员`);
    void page.loadSortFilter();
    if (!listed._d_quer_filter.paramName) page.countViews();
    else if (!listed.total) $('.nodata').append('<button type="button" class="btn soft" tap="enrol">新建会员</button>');
  },

  onRightBtnClick: toggleGroupMenu,

  // ----------------------------------------------------------------------------------------------- What the list shows

  getViews: (): View[] => kind?.views ?? kinds.map(({ name, views: [first] }) => ({ ...first!, name })),

  drawViews() {
    $('.views')
      .append(createRows($(kind ? '#view' : '#kind').html(), page.getViews()))
      .children('.common-tab')
      .first()
      .addClass('active');
  },

  countViews() {
    for (const element of $('.views').children().toArray()) {
      void countView($.data(element, 'record')).then((count) => count && $(element).find('.figure').text(count));
    }
  },

  onFilterItemClick: ({ name, type }: View) =>
    VekApiUI.openWindow('base', 'index_vip_vip', { title: name, content: 'html/index_vip', filter_condition: type }),

  filterDetailItemClick(chosen: View, tab: HTMLElement) {
    view = chosen;
    $(tab).addClass('active').siblings().removeClass('active');
    page.doSearch();
  },

  async loadSortFilter() {
    if ($('.order-item').length) return;
    const sorts = rowsOf(await VekApi.invoke(`${mobileApi}/Mobile_Output_VipQuerySort`, {}, null, false)).filter((sort) =>
      /^\d*$/.test(text(sort, 'sort_code')),
    );
    const chosen = Math.max(
      0,
      sorts.findIndex((sort) => text(sort, 'sort_code') === order.order_by),
    );
    $('.order-items')
      .empty()
      .append(
        createRows($('#sort').html(), sorts, (sort, at) => ({
          state: at === chosen ? 'active' : '',
          raise: (at === chosen ? order.order_type : text(sort, 'sort_type')) === '0' ? '1' : '0',
          // The server's own order has none.
          hasDirection: text(sort, 'sort_code') !== '',
        })),
      );
  },

  onOrderClick(raise: string, item: JQuery) {
    const order_by = item.attr('code')!;
    order = { order_by, order_type: order_by && (raise === '1' ? '0' : '1') };
    page.saveOrder();
    page.doSearch();
  },

  saveOrder: () => VekApi.storage(sortKey, JSON.stringify(order)),

  /** Member lists share their order. */
  setOrder() {
    const stored = VekApi.getJson(VekApi.storage(sortKey));
    if (!VekApi.isJSONNull(stored)) order = { order_by: text(stored, 'order_by'), order_type: text(stored, 'order_type') };
  },

  async toChooseFilter() {
    const hidden = Object.fromEntries(Object.entries(params).filter(([name, value]) => name.startsWith('hide_') && value));
    const answer = await VekApiUI.ask({
      url: 'html/vip/vip_filter',
      name: 'vipSearchFilter',
      eventName: 'onvipSearchFilterChoosed',
      params: { ...hidden, filters: _d_vip_filter },
    });
    if (!VekApi.isObject(answer)) return;
    _d_vip_filter = answer;
    page.doSearch();
  },

  // ------------------------------------------------------------------------------------------------------- One member

  openMember(member: ServerRecord, row: HTMLElement) {
    if (choosing.isChoosing()) choosing.tick(row);
    else toVipDetail(row, text(member, 'vip_id'), text(member, 'department_id'), phoneOf(member));
  },

  call: (member: ServerRecord) => onCommonVipOpClick('call', member),

  toggleOptions(member: ServerRecord, button: HTMLElement) {
    const row = $(button).closest('.row');
    const isOpen = row.next().is(options);
    options.detach();
    if (isOpen) return;
    if (options.is(':empty')) drawOptions(options, Brel.VipOpts.getVipOptions());
    aimOptions(options, member, row.attr('concern')!).insertAfter(row);
    options[0]!.scrollIntoView({ block: 'nearest' });
  },

  onVipOpClick: runOption,

  /** What was searched for in vain is the beginning of a new member. */
  enrol() {
    const { paramName } = listed._d_quer_filter;
    const known = { [/^\d+$/.test(paramName) ? 'vip_mobile' : 'vip_name']: paramName };
    VekApiUI.openWindow('base', 'vip_add', { title: '新建会员', content: 'html/vip/add', ...known });
  },
});
