import {
  $, createRows, definePage, list, onCommonVipOpClick, onLoginListener, toVipDetail, VekApi, VekApiUI, type PagedData, type ServerRecord,
} from 'core';
import { describeMember, read } from '../../_facts';
import { drawOptions, runOption } from '../../_options';
import { createChoosing } from '../_choosing';
import { countViews, kinds } from '../_kinds';

const { params, window: ownWindow, frame: ownFrame } = device.page;
const service = 'keloBrelService.service.vip.VipNewHomePageQueryService';
const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const sortKey = 'index_vip_order';
const filterNames = [
  'age', 'vip_type_ids', 'lastconsume_beg', 'lastconsume_end', 'isNotBuy', 'birthday_beg', 'birthday_end', 'score_beg', 'score_end',
  'sellsum_beg', 'sellsum_end', 'have_coupon', 'activation_date_beg', 'activation_date_end', 'vip_lose_date_beg', 'vip_lose_date_end',
  'buy_sums_beg', 'buy_sums_end',
];
const given = (test: (name: string) => boolean) => Object.fromEntries(Object.entries(params).filter(([name, value]) => value && test(name)));

/** What the member tab's page was opened for; the tab itself has members of all kinds. */
const kind = kinds.find(({ views }) => views[0]!.type === String(params.filter_condition));
let view = { type: String(params.filter_condition || 0), sub: '0' };
let filters: Record<string, string> = given((name) => filterNames.includes(name));
let sort: { order_by?: string; order_type?: string } = VekApi.getJson(VekApi.storage(sortKey));

const options = $('<div class="vek-grid col5">');
let members: ReturnType<typeof list>;
let total = 0;

/** The members whom the user looks after. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    VekApiUI.addEventCallback('upImg', page.onUserlog, ownWindow, ownFrame);
    page.drawViews();
    void page.drawSorts();
    void drawOptions(options);
    members = list({
      service,
      query: (_, pageindex) => ({ ...page.getQuery(), pageindex, pagesize: 20 }),
      fields: (member) => ({ ...describeMember(member), ticked: choosing.tickClass() }),
      loaded: page.onLoaded,
    });
  },

  getKinds: () => kinds,

  /** The kinds of members with their numbers or, where the page shows one kind, its views. */
  drawViews() {
    const views = kind?.views ?? page.getKinds().map(({ name, views: [first] }) => ({ ...first!, name }));
    const rows = createRows($(kind ? '#view' : '#kind').html(), params.hideFilterAndCard ? [] : views);
    $('.views').empty().append(rows).children().first().toggleClass('active', Boolean(kind));
    countViews(views, (at, count) => $(rows[at]!).find('.figure').text(count));
  },

  openKind({ name, type }: (typeof kinds)[0]['views'][0]) {
    VekApiUI.openWindow('base', 'index_vip_vip', { title: name, content: 'html/index_vip', filter_condition: type, rightBtnText: '群发' });
  },

  showView(chosen: typeof view, tab: HTMLElement) {
    view = chosen;
    $(tab).addClass('active').siblings().removeClass('active');
    page.doSearch();
  },

  async drawSorts() {
    const { success, data } = await VekApi.invoke(`${mobileApi}/Mobile_Output_VipQuerySort`, {}, null, false);
    if (!success) return;
    const { order_by = '0', order_type = '1' } = sort;
    const state = ({ sort_code }: ServerRecord) => ({ state: sort_code === order_by ? 'active' : '', raise: order_type === '1' ? 0 : 1 });
    $('.order-items').empty().append(createRows($('#sort').html(), data, state));
  },

  sort(raise: string, item: JQuery) {
    sort = { order_by: item.attr('code'), order_type: raise === '1' ? '0' : '1' };
    VekApi.storage(sortKey, JSON.stringify(sort));
    page.doSearch();
  },

  async toChooseFilter() {
    const chosen = await VekApiUI.ask({
      url: 'html/vip/vip_filter', name: 'vipSearchFilter', params: { ...given((name) => name.startsWith('hide_')), filters },
    });
    if (!VekApi.isObject(chosen)) return;
    filters = chosen;
    $('[tap="toChooseFilter"]').toggleClass('text-accent', Object.values(filters).some(Boolean));
    page.doSearch();
  },

  getQuery() {
    const { USERID: vip_extend_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    return {
      paramName: String($('.input-con .ipt').val()).trim(), vip_extend_id, depot_id, order_by: '0', order_type: '1', ...sort,
      query_type: view.type, query_type_sub: view.sub || '0', timetype: 1, menu_type: 0, ...filters,
    };
  },

  doSearch: () => members.reload(),

  onUserlog() {
    page.drawViews();
    members.reload();
  },

  onLoaded({ TOTAL, PAGEINDEX }: PagedData) {
    total = TOTAL;
    $('.total').text(`${total} 位会员`);
    if (PAGEINDEX === 1) choosing.leave();
  },

  openMember(member: ServerRecord, row: HTMLElement) {
    if (choosing.isOn()) choosing.tick(row);
    else toVipDetail(row, read(member, 'vip_id'), read(member, 'department_id'), read(member, 'vip_phone'));
  },

  call: (member: ServerRecord) => onCommonVipOpClick('call', member),

  /** Unfolds below a member what else can be done for her. */
  toggleOptions(member: ServerRecord, button: HTMLElement) {
    const row = $(button).closest('.row');
    const isOpen = row.next().is(options);
    options.detach();
    if (!isOpen) options.attr('concern', row.attr('concern')!).data('record', member).insertAfter(row);
  },

  onVipOpClick(member: ServerRecord, tile: HTMLElement) {
    runOption(tile, member, (concern) => options.prev().attr('concern', concern));
  },

  /** All members of the list, scrolled to or not. */
  async getAll(): Promise<ServerRecord[] | undefined> {
    VekApiUI.loader.show();
    const { success, data, msg } = await VekApi.invoke(service, { ...page.getQuery(), pageindex: 1, pagesize: total });
    if (!success) void VekApiUI.showToast(msg || '查询数据失败');
    return success ? data.data : undefined;
  },

  /** The button in the window's header writes to the whole list. */
  async onRightBtnClick() {
    const all = total ? await page.getAll() : [];
    if (!all?.length || !(await VekApiUI.confirmPop(`给列表中的 ${all.length} 位会员群发短信？`))) return;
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

const choosing = createChoosing({ total: () => total, getAll: page.getAll, getQuery: page.getQuery });
