import {
  $, Brel, createRows, definePage, getClerkID, getNumberString, getParameter, getTemplateHtml, onLoginListener, Vek, VekApi, VekApiUI,
  type ServerRecord,
} from 'core';
import { pickList, type PickList } from '../../_pick';
import { answerWindow } from '../../_window';

const { params } = device.page;
type Source = Omit<Parameters<typeof pickList>[0], 'id' | 'name'>;

/** Which members are listed: the number of a condition, and the id of a card type or "" for all. */
const filter = { query_type: Vek.getFloatValue(getParameter('filter_condition')), vip_card_id: '' };

const storeId = (): string => Vek.getVal(params, 'department_id', '1') || VekApi.getLoginUser().DEPARTID;

/** What the rows need besides their record. */
export function describe(member: ServerRecord): ServerRecord {
  const texts = [member.birMsg || Vek.getVal(member, 'VIP_NOTICES', '1') || []].flat();
  return {
    score: Vek.getFloatValue(Vek.getVal(member, 'vip_score', '1'), 0),
    sums: getNumberString(Vek.getVal(member, 'vip_retail_sums', '1')),
    notices: getTemplateHtml('<i class="tag">${text}</i>', texts.map((text) => ({ text }))),
  };
}

let members: PickList<ServerRecord>;

/** Asks for one of the clerk's members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    if (!getClerkID()) return;
    members = pickList({ ...page.getSource(), id: 'vip_id', name: 'vip_name', done: ([member]) => page.answer(member) });
    Brel.on('OrderClick', members.reload);
  },

  onUserlog: () => members.reload(),

  /** Where the members come from. */
  getSource: (): Source => ({
    service: 'keloBrelService.service.vip.VipHomePageQueryService',
    query: (_, pageindex) => {
      const order = $('.order-item.active');
      return {
        pageindex, pagesize: 10, ...filter, vip_extend_id: VekApi.getLoginUser().USERID, depot_id: storeId(),
        order_by: order.attr('val'), order_type: order.attr('raise') === '1' ? '0' : '1',
      };
    },
    search: 'paramName',
    fields: describe,
  }),

  /** Fills the filter panel when it is first opened, and again after a failure. */
  loadFilters(isOpen: string) {
    if (isOpen !== '1') return;
    const draw = async (at: string, field: keyof typeof filter, names: string[], service: string, query: object, first: ServerRecord[]) => {
      if ($(at).children('.vek-op').length) return;
      const { success, msg, data } = await VekApi.invoke(service, query);
      if (!success) return void VekApiUI.showToast(msg || '加载筛选列表失败');
      const [label, value] = names;
      const options = [...first, ...(Array.isArray(data) ? data : [])].map((row) => ({
        field, label: Vek.getVal(row, label, '1'), value: Vek.getVal(row, value, '1'),
      }));
      $(at).html('').append(createRows($('#option').html(), options, (option) => ({ state: option.value === filter[field] ? 'checked' : '' })));
    };
    const cardQuery = { depot_id: storeId(), clerk_id: VekApi.getLoginUser().USERID };
    void draw('#conditions', 'query_type', ['cond_name', 'cond_code'], 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', {}, []);
    void draw('#cards', 'vip_card_id', ['viptype_name', 'viptype_id'], 'keloBrelService.service.vip.VipCardSelectQueryService', cardQuery,
      [{ viptype_name: '全部', viptype_id: '' }]);
  },

  chooseFilter({ field, value }: { field: keyof typeof filter; value: never }, option: HTMLElement) {
    filter[field] = value;
    $(option).addClass('checked').siblings().removeClass('checked');
    $('.slide-ico').toggleClass('text-accent', Object.values(filter).some(Boolean)).trigger('click');
    members.reload();
  },

  /** Some openers go on from here with one member after the other. */
  answer(member: ServerRecord) {
    if (params.isClose === '0') VekApiUI.answer(member);
    else answerWindow(member);
  },
});
