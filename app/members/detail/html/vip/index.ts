import {
  $, Brel, createRows, definePage, getPhoto, getTemplateHtml, Lang, list, loadImageUrl, toStyleDetail, VekApi, VekApiUI, VekUploader,
  type ServerRecord,
} from 'core';
import { ago, read } from '../../../_facts';
import { drawOptions, runOption } from '../../../_options';
import { tabs } from '../../_tabs';

const { params } = device.page;
const vip_id = String(params.vip_id ?? '');
const isEditable = String(params.editable) !== '0';
const sexes: Record<string, string> = { 1: '男', 2: '女' };

/** "1.2 万元": large sums are told in tens of thousands. */
function sum(text: string, unit: string) {
  const value = VekApi.getFloatValue(text);
  if (value >= 10_000) return { value: VekApi.getFloatValue(value / 10_000, 1), unit: `万${unit}` };
  return { value: VekApi.getFloatValue(value, 1), unit: value ? unit : '' };
}

const rhythm = (text: string) => ({ value: VekApi.getFloatValue(text), unit: VekApi.getFloatValue(text) > 0 ? '天/次' : '' });

/** The member, as two services tell of her. */
let member: ServerRecord = {};

/** Everything about one member, and what can be done for her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onModifyVipSex', page.onSexChange);
    void page.load();
  },

  async load() {
    $('.head').empty().addClass('loading');
    const { DEPARTID: depot_id } = VekApi.getLoginUser();
    const [found, details] = await Promise.all([
      VekApi.invoke('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id }),
      VekApi.invoke('keloBrelService.service.vip.QueryVipDetailMessageService', { vip_id, depot_id }),
    ]);
    $('.head').removeClass('loading');
    if (!found.success) return $('.head').append(createRows($('#failed').html(), [found]));
    const [record, more] = [found, details].map(({ data }) => [VekApi.getJson(data)].flat()[0] ?? {});
    if (!read(record, 'vip_id')) return VekApiUI.showToast('获取会员信息失败', () => device.windows.close(), 1000);
    if (!details.success) void VekApiUI.showToast(details.msg);
    member = { ...more, ...record };
    // Whatever is tapped outside the lists is about the member.
    $(document.body).data('record', member);
    if (isEditable) void drawOptions($('.options').attr('concern', read(member, 'concern') || String(params.concern)));
    page.draw();
    page.drawTabs();
  },

  draw() {
    const head = createRows($('#head').html(), [member], () => ({
      sexName: sexes[read(member, 'vip_sex')] ?? '未知',
      completeness: VekApi.getFloatValue(read(member, 'vip_data_wzd'), 0),
      isEditable,
      figures: getTemplateHtml($('#figure').html(), page.getFigures()),
    }));
    $('.head').empty().append(head);
    loadImageUrl(head);
  },

  getFigures: (): ServerRecord[] => [
    { name: '累计消费', ...sum(read(member, 'vip_retail_sums'), '元'), tap: 'buyNum' },
    { name: '客单价', ...sum(read(member, 'kdj'), '元'), tap: 'buyNum' },
    { name: '购买次数', value: VekApi.getFloatValue(read(member, 'history_sale_num')), tap: 'buyNum' },
    { name: '最近消费', value: ago(read(member, 'vip_lastbuy_date')), tap: 'buyNum' },
    { name: Lang.get('JI_FEN'), ...sum(read(member, 'vip_score'), '分'), tap: 'onScoreClick' },
    { name: Lang.get('YOU_HUI_QUAN'), value: VekApi.getFloatValue(read(member, 'total')), tap: 'onCouponClick' },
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

  onVipOpClick: (_: ServerRecord, tile: HTMLElement) => runOption(tile, member),

  onVipMsg: () => isEditable && page.open('vipInfosWin', '会员专属档案', 'html/vip/infos', { vip_code: read(member, 'card_id') }),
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
    member.vip_photo = stored.imgUrl;
    page.draw();
    VekApiUI.sendEvent('upImg', { vip_id }, params.preWin, params.preFrame);
  },

  onSexChange(change: { vip_id?: string; sex?: string }) {
    if (!change.vip_id || String(change.vip_id) !== vip_id) return;
    member.vip_sex = change.sex;
    page.draw();
  },
});
