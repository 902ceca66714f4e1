import {
  $, Brel, definePage, getPhoto, getTemplateHtml, Lang, list, record, toStyleDetail, VekApi, VekApiUI, VekUploader,
  type RequestResult, type ServerRecord,
} from 'core';
import { ago, concernOf, read } from '../../../_facts';
import { drawOptions, runOption } from '../../../_options';
import { tabs } from '../../_tabs';

const { params } = device.page;
const vip_id = String(params.vip_id ?? '');
const isEditable = String(params.editable) !== '0';

/** "1.2 万元": large sums are told in tens of thousands. */
function sum(text: string, unit: string) {
  const value = VekApi.getFloatValue(text);
  if (value >= 10_000) return { value: VekApi.getFloatValue(value / 10_000, 1), unit: `万${unit}` };
  return { value: VekApi.getFloatValue(value, 1), unit: value ? unit : '' };
}

const rhythm = (text: string) => ({ value: VekApi.getFloatValue(text), unit: VekApi.getFloatValue(text) > 0 ? '天/次' : '' });

let shown: ReturnType<typeof record>;

/** Everything about one member, and what can be done for her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    shown = record({ service: page.ask, fields: page.describe, empty: '获取会员信息失败', loaded: page.onLoaded });
    VekApiUI.addEventCallback('onModifyVipSex', (change) => String(change.vip_id) === vip_id && shown.reload());
  },

  /** Two services tell of a member. */
  async ask(): Promise<RequestResult> {
    const { DEPARTID: depot_id } = VekApi.getLoginUser();
    const [found, details] = await Promise.all([
      VekApi.invoke('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id }),
      VekApi.invoke('keloBrelService.service.vip.QueryVipDetailMessageService', { vip_id, depot_id }),
    ]);
    if (found.success && !details.success) void VekApiUI.showToast(details.msg);
    const [member, more] = [found, details].map(({ data }) => [VekApi.getJson(data)].flat()[0]);
    return { ...found, data: member && { ...more, ...member } };
  },

  describe: (member: ServerRecord) => ({
    completeness: VekApi.getFloatValue(read(member, 'vip_data_wzd'), 0),
    isEditable,
    figures: getTemplateHtml($('#figure').html(), page.getFigures(member)),
  }),

  onLoaded(member: ServerRecord) {
    if (!$('.tabs').is(':empty')) return;
    if (isEditable) void drawOptions($('.options'), member, concernOf(member) || String(params.concern));
    page.drawTabs();
  },

  getFigures: (member: ServerRecord): { name: string; [field: string]: unknown }[] => [
    { name: '累计消费', ...sum(read(member, 'vip_retail_sums'), '元'), tap: 'buyNum' },
    { name: '客单价', ...sum(read(member, 'kdj'), '元'), tap: 'buyNum' },
    { name: '购买次数', value: VekApi.getFloatValue(read(member, 'history_sale_num')), tap: 'buyNum' },
    { name: '最近消费', value: ago(read(member, 'vip_lastbuy_date')), tap: 'buyNum' },
    { name: Lang.get('JI_FEN')!, ...sum(read(member, 'vip_score'), '分'), tap: 'onScoreClick' },
    { name: Lang.get('YOU_HUI_QUAN')!, value: VekApi.getFloatValue(read(member, 'total')), tap: 'onCouponClick' },
    { name: '回购周期', ...rhythm(read(member, 'average_rate')), tap: 'buyNum' },
    { name: '年回购周期', ...rhythm(read(member, 'year_average_rate')), tap: 'buyNum' },
  ],

  /** Each tap on a tab loads its list anew. */
  drawTabs() {
    const lists: ReturnType<typeof list>[] = [];
    $('.tabs').createVekTab({
      tabs: tabs.map(({ name }) => ({ name })),
      borderBottom: true,
      onCreateTabContent: (pane) => void $(pane).html($('#pane').html()),
      onTabClick: (_, pane) => lists[$(pane).index()]?.reload(),
    });
    for (const [at, { service, row, fields, query }] of tabs.entries()) {
      $('.tabs .list').eq(at).attr('id', `tab${at}`);
      lists.push(list({ at: `#tab${at}`, row, fields, pageSize: 10, service, query: { vip_id, dict_group_id: '', ...query?.(vip_id) } }));
    }
  },

  openStyle: (style: ServerRecord) =>
    toStyleDetail(null, ...(['stycolver_id', 'style_id', 'stylever_id', 'color_id'].map((name) => read(style, name)) as [string])),

  onVipOpClick: runOption,

  onVipMsg: (member: ServerRecord) =>
    isEditable && page.open('vipInfosWin', '会员专属档案', 'html/vip/infos', { vip_code: read(member, 'card_id') }),
  onCouponClick: () => page.open('vip_coupons', `${Lang.get('YOU_HUI_QUAN')}列表`, 'html/vip/vip_coupons'),
  onScoreClick: () => page.open('present', '目前积分', 'html/coupon/present'),
  buyNum: () => page.open('ordersFrame', '购买记录', 'html/vip/infos_orders'),

  open: (window: string, title: string, content: string, more?: ServerRecord) =>
    VekApiUI.openWindow('base', window, { title, content, vip_id, ...more }),

  async onAddPhotoBtn() {
    const taken = isEditable && (await getPhoto({ quality: 50, width: 320, height: 320 }));
    if (!taken) return;
    const [stored] = await VekUploader.uploadVip(taken.path, (isStored, msg) => isStored || VekApiUI.showToast(msg || '上传头像失败'));
    if (!stored) return;
    const { success, msg } = await Brel.vip.updatePhoto({ vip_id, vip_photo: stored.imgUrl });
    void VekApiUI.showToast(success ? '头像更改成功' : msg || '头像更改失败');
    if (!success) return;
    void shown.reload();
    VekApiUI.sendEvent('upImg', { vip_id }, params.preWin, params.preFrame);
  },
});
