import {
  $, createRows, definePage, list, onCommonVipOpClick, onLoginListener, toVipDetail, VekApi, VekApiUI, type PagedData, type ServerRecord,
} from 'core';
import { describeMember, phoneOf, read, rowsOf } from '../../_facts';
import { drawOptions, runOption } from '../../_options';
import { createChoosing } from '../_choosing';
import { countView, kinds, type View } from '../_kinds';

const { params, window: ownWindow, frame: ownFrame } = device.page;
const service = 'keloBrelService.service.vip.VipNewHomePageQueryService';
const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const sortKey = 'index_vip_order';
const filterNames = [
  'age', 'vip_type_ids', 'lastconsume_beg', 'lastconsume_end', 'isNotBuy', 'birthday_beg', 'birthday_end', 'score_beg', 'score_end',
  'sellsum_beg', 'sellsum_end', 'have_coupon', 'activation_date_beg', 'activation_date_end', 'vip_lose_date_beg', 'vip_lose_date_end',
  'buy_sums_beg', 'buy_sums_end',
];

/** The page shows members of all kinds or, in a window of its own, of one. */
const kind = kinds.find(({ views }) => views[0]!.type === String(params.filter_condition));
let view = { type: String(params.filter_condition || 0), sub: '0' };
let filters: Record<string, string> = Object.fromEntries(filterNames.map((name) => [name, params[name] || '']));
let order: { order_by: string; order_type: string } = { order_by: '0', order_type: '1', ...VekApi.getJson(VekApi.storage(sortKey)) };
/** What the list was asked for: all of its pages, and whoever writes to the whole list, go by it. */
let asked: ServerRecord = {};
let total = 0;
let members: ReturnType<typeof list>;

/** What can be done for the member above it. */
const options = $('<div class="vek-grid col5">');

/** The members whom the user looks after. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    VekApiUI.addEventCallback('upImg', page.doSearch, ownWindow, ownFrame);
    members = list({
      service,
      query: (_, pageindex) => {
        if (pageindex === 1) page.begin();
        return { ...asked, pageindex };
      },
      fields: (member) => ({ ...describeMember(member), ticked: choosing.tickClass() }),
      loaded: page.onLoaded,
    });
    page.drawViews();
  },

  /** A new list: what belongs to the former one goes. */
  begin() {
    asked = page.getQuery();
    total = 0;
    $('.total').text('');
    $('[tap="toChooseFilter"]').toggleClass('text-accent', Object.values(filters).some(Boolean));
    choosing.leave();
  },

  getQuery() {
    const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    return {
      pageindex: 1, pagesize: 20, paramName: String($('.input-con .ipt').val()).trim(), vip_extend_id, depot_id, ...order,
      query_type: view.type, query_type_sub: view.sub || '0', timetype: 1, menu_type: 0, ...filters,
    };
  },

  /** All members of the list, scrolled to or not. */
  async getAll(): Promise<ServerRecord[] | undefined> {
    VekApiUI.loader.show();
    const { success, data, msg } = await VekApi.invoke(service, { ...asked, pagesize: total });
    if (!success) void VekApiUI.showToast(msg || '查询数据失败');
    return success ? data.data : undefined;
  },

  doSearch: () => members.reload(),

  /** Somebody else may do other things for members. */
  onUserlog() {
    options.empty();
    members.reload();
  },

  onLoaded({ TOTAL, PAGEINDEX }: PagedData) {
    total = TOTAL;
    $('.total').text(`${total} 位会员`);
    if (PAGEINDEX > 1) return;
    void page.drawSorts();
    if (!asked.paramName) page.countViews();
    else if (!total) $('.nodata').append('<button type="button" class="btn soft" tap="enrol">新建会员</button>');
  },

  // ----------------------------------------------------------------------------------------------- What the list shows

  getViews: (): View[] => kind?.views ?? kinds.map(({ name, views: [first] }) => ({ ...first!, name })),

  drawViews() {
    const views = params.hideFilterAndCard ? [] : page.getViews();
    $('.views').append(createRows($(kind ? '#view' : '#kind').html(), views)).children('.common-tab').first().addClass('active');
  },

  countViews() {
    for (const element of $('.views').children().toArray()) {
      void countView($.data(element, 'record')).then((count) => $(element).find('.figure').text(count));
    }
  },

  openKind: ({ name, type }: View) => VekApiUI.openWindow('base', 'index_vip_vip', {
    title: name, content: 'html/index_vip', filter_condition: type, rightBtnText: '群发',
  }),

  showView(chosen: View, tab: HTMLElement) {
    view = chosen;
    $(tab).addClass('active').siblings().removeClass('active');
    page.doSearch();
  },

  async drawSorts() {
    if ($('.order-item').length) return;
    const sorts = rowsOf(await VekApi.invoke(`${mobileApi}/Mobile_Output_VipQuerySort`, {}, null, false));
    const chosen = Math.max(0, sorts.findIndex((sort) => read(sort, 'sort_code') === order.order_by));
    $('.order-items').empty().append(createRows($('#sort').html(), sorts, (sort, at) => ({
      state: at === chosen ? 'active' : '',
      raise: (at === chosen ? order.order_type : read(sort, 'sort_type')) === '0' ? '1' : '0',
    })));
  },

  sort(raise: string, item: JQuery) {
    const order_by = item.attr('code')!;
    // The server's own order has no direction.
    order = { order_by, order_type: order_by && (raise === '1' ? '0' : '1') };
    VekApi.storage(sortKey, JSON.stringify(order));
    page.doSearch();
  },

  async toChooseFilter() {
    const hidden = Object.fromEntries(Object.entries(params).filter(([name]) => name.startsWith('hide_')));
    const answer = await VekApiUI.ask({ url: 'html/vip/vip_filter', name: 'vipSearchFilter', params: { ...hidden, filters } });
    if (!VekApi.isObject(answer)) return;
    filters = answer;
    page.doSearch();
  },

  // ------------------------------------------------------------------------------------------------------- One member

  openMember(member: ServerRecord, row: HTMLElement) {
    if (choosing.isOn()) choosing.tick(row);
    else toVipDetail(row, read(member, 'vip_id'), read(member, 'department_id'), phoneOf(member));
  },

  call: (member: ServerRecord) => onCommonVipOpClick('call', member),

  toggleOptions(member: ServerRecord, button: HTMLElement) {
    const row = $(button).closest('.row');
    const isOpen = row.next().is(options);
    options.detach();
    if (!isOpen) void drawOptions(options.insertAfter(row), member, row.attr('concern')!);
  },

  onVipOpClick: runOption,

  /** What was searched for in vain is the beginning of a new member. */
  enrol() {
    const { paramName } = asked;
    const known = { [/^\d+$/.test(paramName) ? 'vip_mobile' : 'vip_name']: paramName };
    VekApiUI.openWindow('base', 'vip_add', { title: '新建会员', content: 'html/vip/add', ...known });
  },

  // ----------------------------------------------------------------------------------------------------- The whole list

  /** The button in the window's header writes to all members of the list. */
  async onRightBtnClick() {
    if (!total) return VekApiUI.showToast('列表中没有会员');
    const all = await page.getAll();
    if (!all || !(await VekApiUI.confirmPop(`给列表中的 ${all.length} 位会员群发短信？`))) return;
    const { USERID: user_id, USERNAME: user_name } = VekApi.getLoginUser();
    VekApiUI.loader.show();
    const { data } = await VekApi.invoke(`${mobileApi}/Mobile_Output_SendMsgId`, { user_id, user_name });
    const msg_id = read([data].flat()[0], 'MSG_ID');
    if (!msg_id) return VekApiUI.showToast('获取待发短信编号失败');
    const vip_id_list = all.map((member) => read(member, 'vip_id')).join();
    const { success, msg } = await VekApi.invoke(`${mobileApi}/Mobile_Input_SendMsgVipList`, { msg_id, vip_id_list });
    if (!success) return VekApiUI.showToast(msg || '将当前列表会员加入待发列表失败');
    VekApiUI.openWindow('base', 'sms_template', { title: '发送短信', content: 'html/sms/templates', rightBtnIcon: 'icon-f311', msg_id });
  },
});

const choosing = createChoosing({ total: () => total, getAll: page.getAll, getQuery: () => asked });
