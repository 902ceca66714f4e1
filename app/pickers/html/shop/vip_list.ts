import {
  $,
  Brel,
  createRows,
  definePage,
  getClerkID,
  getParameter,
  onLoginListener,
  Vek,
  VekApi,
  VekApiUI,
  type ServerRecord,
} from 'core';
import { rowsOf, text } from 'kit';
import { sortKey } from '../../../members/shared/order';
import { fill } from '../../_fields';
import { describeMember } from '../../_member';
import { answerWindow, tellOpener } from '../../_opener';
import { pickList, type PickList } from '../../_pick';

const { params } = device.page;
type Source = Omit<Parameters<typeof pickList>[0], 'id' | 'name'>;

const storeId = () => text(params, 'department_id') || VekApi.getLoginUser().DEPARTID;

/** Which members are listed: the number of a condition, and the id of a card type or "" for all. */
const filter = { query_type: String(Vek.getFloatValue(getParameter('filter_condition'))), vip_card_id: '' };
type Filter = keyof typeof filter;

/** Where each filter's options come from, and the fields of their label and value. */
const filters = {
  query_type: {
    ask: () => VekApi.invoke('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', {}),
    label: 'ITEM_VALUE',
    value: 'ITEM_ID',
    all: [],
  },
  vip_card_id: {
    ask: () =>
      VekApi.invoke('keloBrelService.service.vip.VipCardSelectQueryService', {
        depot_id: storeId(),
        clerk_id: VekApi.getLoginUser().USERID,
      }),
    label: 'viptype_name',
    value: 'viptype_id',
    all: [{ viptype_name: '全部' }],
  },
};

let members: PickList<ServerRecord> | undefined;

/** Asks for one of the clerk's members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    if (!getClerkID()) return;
    members = pickList({ ...page.getSource(), id: 'vip_id', name: 'vip_name', done: ([member]) => page.answer(member) });
    Brel.on('OrderClick', () => {
      VekApi.storage(sortKey, JSON.stringify(page.getOrder()));
      page.reload();
    });
  },

  getOrder() {
    const order = $('.order-item.active');
    return { order_by: order.attr('val'), order_type: order.attr('raise') === '1' ? '0' : '1' };
  },

  reload: () => members?.reload(),
  onUserlog: () => page.reload(),

  /** Removes the blanks that a pasted number often brings along. */
  doSearch() {
    const [box] = $<HTMLInputElement>('.ipt');
    fill(box, box.value.trim());
    page.reload();
  },

  /** The service that lists the members, with its parameters. */
  getSource: (): Source => ({
    service: 'keloBrelService.service.vip.VipHomePageQueryService',
    query: ({ page: pageindex, size: pagesize, search: paramName }) => ({
      pageindex,
      pagesize,
      paramName,
      ...filter,
      vip_extend_id: VekApi.getLoginUser().USERID,
      depot_id: storeId(),
      ...page.getOrder(),
    }),
    pageSize: 10,
    fields: describeMember,
  }),

  /** Fills the filter panel when it is first opened. Filters that failed are asked for again at the next opening. */
  loadFilters(isOpen: string) {
    if (isOpen === '1') $('.vek-ops:empty').each((_, group) => void page.loadFilter(group.id as Filter));
  },

  async loadFilter(name: Filter) {
    const { ask, label, value, all } = filters[name];
    const { success, msg, data } = await ask();
    if (!success) return void VekApiUI.showToast(msg || '加载筛选列表失败');
    const options = [...all, ...rowsOf(data)].map((row) => ({
      label: text(row, label),
      value: text(row, value),
    }));
    const state = (option: { value: string }) => ({ state: option.value === filter[name] ? 'checked' : '' });
    $(`#${name}`)
      .empty()
      .append(createRows($('#option').html(), options, state));
  },

  chooseFilter({ value }: { value: string }, option: HTMLElement) {
    filter[option.parentElement!.id as Filter] = value;
    $(option).addClass('checked').siblings().removeClass('checked');
    $('.slide-ico')
      .toggleClass('text-accent', filter.query_type !== '0' || filter.vip_card_id !== '')
      .trigger('click');
    page.reload();
  },

  /** Answers the chosen member. Some openers keep the list open, to go on with one member after the other. */
  answer(member: ServerRecord) {
    if (String(params.isClose) === '0') tellOpener(member);
    else answerWindow(member);
  },
});
