import { $, definePage, onVekOpClick, openScanner, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, list, type List, money, oneOrMany, onPull, request, sortBar, text } from 'kit';
import { takeSearchText } from '../../../../../goods/shared/searchBox';

const { vip_id, arrayList, preWin, preFrame } = device.page.params;

const services: Record<string, string> = {
  0: 'keloBrelService.service.clothing.ClothingDecaliListQueryService',
  1: 'keloBrelService.service_plan.RecommendByReturnPlanQueryService',
};
const filters = ['全部', '新品', '有库存的商品', '我关注的商品', '当年', '去年'];

/** What the clerk has chosen on this page: as lines for the plan, and as goods that can't be chosen again. */
const lines: ServerRecord[] = [];
const chosen: ServerRecord[] = [];

let goods: List<ServerRecord>;
let filter = 0;

/** Here the clerk chooses the goods that a plan recommends to a member. The plan gets them when she leaves. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => page.doSearch());
    sortBar({ heads: { 默认: '', 价格: '2', 库存: '3' } });
    goods = list({
      service: (asked) => VekApi.invoke(services[$('.vektab.active').attr('val')!]!, asked),
      tabs: { 全部: '0', 为TA推荐: '1' },
      pageSize: 15,
      // The service depends on the tab. Because `tab` is read here, the list loads anew when the tab changes.
      query: ({ page: pageindex, size: pagesize, search: styname, sort, tab: _tab }) => ({
        pageindex,
        pagesize,
        user_id: VekApi.getLoginUser().USERID,
        depot_id: VekApi.getLoginUser().DEPARTID,
        styname,
        query_type: filter,
        order_by: sort.by || 4,
        order_type: sort.by ? sort.raise : 1,
        vip_id,
      }),
      fields: (style) => ({ price: money(text(style, 'stycolver_jprice')) }),
    });
  },

  doSearch(key?: string) {
    takeSearchText(key, { inCapitals: true });
    goods.reload();
  },

  onLoadStyleQueryFilterList(isOpen: string) {
    if (isOpen !== '1') return;
    draw(
      '.filter .vek-ops',
      'filter',
      filters.map((name, code) => ({ name, code, state: code === filter ? 'checked' : '' })),
    );
  },

  onTypeOpClick(option: ServerRecord, chip: HTMLElement) {
    $('.slide-ico.dw').trigger('click');
    onVekOpClick(chip);
    filter = Number(option.code);
    page.doSearch();
  },

  scan: () => void openScanner(page.getScanner),

  async getScanner(code: string) {
    filter = 0;
    page.doSearch(await VekApi.style.getInfoByClothingID(code));
  },

  /** Asks for a size. The clerk can choose the same style again in another size. */
  async doAdd(style: ServerRecord): Promise<void> {
    const [style_id, stylever_id, stycolver_id] = ['style_id', 'stylever_id', 'stycolver_id'].map((name) => text(style, name));
    if (!style_id || !stylever_id) return;
    VekApiUI.loader.show();
    const service = 'keloBrelService.service_plan.StyleColorAndSizeQueryService';
    const { success, data } = await request(service, { stylever_id, vip_id, stycolver_id });
    const [colors, sizes, unavailable] = ['color_List', 'size_List', 'is_list'].map((name) =>
      oneOrMany(VekApi.getVal(data, name, '1')),
    );
    if (!success || !colors!.length || !sizes!.length) return void VekApiUI.showToast('加载商品颜色尺码信息失败');
    const isList = [...unavailable!, ...oneOrMany(arrayList), ...chosen];
    const answer = await VekApiUI.ask({
      url: 'html/UI/choose_plan_clothing',
      eventName: 'choose_plan_clothing',
      params: { style_id, stylever_id, vip_id, stycolver_id, datas: { colors: colors!.slice(0, 1), sizes, isList } },
    });
    // If the clerk has only looked at the sizes, she is told nothing.
    if (answer === undefined) return;
    if (!answer) return void VekApiUI.showToast('加入失败');
    page.addLine(style, answer);
  },

  addLine(
    style: ServerRecord,
    { clothing_id, colorName: color_name, selectSizeName: size_name, color_id, size_id }: ServerRecord,
  ) {
    const [stylever_id, style_id, price] = ['stylever_id', 'style_id', 'stycolver_jprice'].map((name) => text(style, name));
    const sku = { color_id, color_name, size_name, size_id, stylever_id, style_id };
    chosen.push(sku);
    lines.push({
      ...sku,
      clothing_img: text(style, 'stycolver_img'),
      clothing_jprice: price,
      stycolver_id: text(style, 'stycolver_id'),
      style_name: text(style, 'style_name'),
      plansub_sprice: price,
      clothing_id,
      plansub_nums: 1,
      plansub_rate: 1,
    });
    void VekApiUI.showToast('加入成功');
    $('.foot-bar').removeClass('dn').text(`已选 ${lines.length} 件，返回后加入计划`);
  },

  /** Hands over the lines only once: the window takes a moment to close, and the clerk may go back twice. */
  onKeyBackCall: (): void => VekApiUI.sendEvent('addShop', { list: lines.splice(0) }, preWin, preFrame),
});
