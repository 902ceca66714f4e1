import {
  $,
  Brel,
  checkStoreManager,
  createRows,
  definePage,
  getPhoto,
  getTemplateHtml,
  Lang,
  loadImageUrl,
  VekApi,
  VekApiUI,
  type RequestResult,
  type ServerRecord,
} from 'core';
import { record, recordOf, text } from 'kit';
import { concernOf } from '../../../_facts';
import { aimOptions, drawOptions, runOption } from '../../../_options';
import { doUpload } from '../../../_photo';
import { figuresOf } from '../../_figures';
import { memberTabs } from '../../_tabs';

const { params } = device.page;
const vip_id = String(params.vip_id ?? '');
const isEditable = String(params.editable) !== '0';
const sexes: Record<string, string> = { 1: '男', 2: '女' };

let vip_info: ServerRecord | undefined;
/** What a second service tells of her: figures, birthday, clerk. The card doesn't wait for it. */
let details: ServerRecord = {};
/** What was changed while the page is open. */
const changes: ServerRecord = {};

/** Two services may spell one field in two ways. */
const inLowerCase = (fields?: ServerRecord): ServerRecord => VekApi.extend({}, fields, false, undefined, true);

/** Everything about one member, and what can be done for her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({ service: page.getVipInfos, fields: page.describe, empty: '获取会员信息失败', loaded: page.onLoaded });
    if (isEditable) void page.drawOptions();
    VekApiUI.addEventCallback('onModifyVipSex', (change) => {
      if (String(change?.vip_id) === vip_id) page.change({ sex: sexes[change.sex] ?? '未知' });
    });
  },

  async getVipInfos(): Promise<RequestResult> {
    const asked = VekApi.invoke('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id });
    void page.getVipBaseInfos(asked);
    const found = await asked;
    if (found.success && !found.unanswered && VekApi.isJSONNull(recordOf(found.data))) {
      void VekApiUI.showToast('获取会员信息失败', 1000).then(() => device.windows.close());
    }
    return { ...found, msg: found.msg || '查询会员基本信息失败' };
  },

  async getVipBaseInfos(member: Promise<RequestResult>) {
    const { DEPARTID: depot_id } = VekApi.getLoginUser();
    const result = await VekApi.invoke(
      'keloBrelService.service.vip.QueryVipDetailMessageService',
      { vip_id, depot_id },
      null,
      false,
    );
    if (result.success) {
      details = inLowerCase(recordOf(result.data));
      page.drawCard();
    } else if ((await member).success) {
      void VekApiUI.showToast(result.msg);
    }
  },

  describe(member: ServerRecord): ServerRecord {
    const known = { ...inLowerCase(member), ...details, vip_photo: text(member, 'vip_photo'), ...changes };
    return {
      ...known,
      isEditable,
      completeness: Math.max(0, VekApi.getFloatValue(text(known, 'vip_data_wzd'), 0)),
      figures: getTemplateHtml($('#figure').html(), page.getFigures(known)),
    };
  },

  getFigures: figuresOf,

  onLoaded(member: ServerRecord) {
    const concern = String(params.concern ?? '') || concernOf(member);
    vip_info = { ...member, ISCONCERN: concern };
    aimOptions($('.options'), vip_info, concern).toggleClass('dn', !isEditable);
    memberTabs.drawTabs();
  },

  drawCard() {
    if (!vip_info) return;
    const card = createRows(VekApiUI.getTemplateByID('record'), [vip_info], page.describe);
    $('.record').empty().append(card);
    loadImageUrl(card);
  },

  change(fields: ServerRecord) {
    Object.assign(changes, fields);
    page.drawCard();
  },

  async drawOptions() {
    drawOptions($('.options'), Brel.VipOpts.getVipOptionsByUser({ depot_manager: await checkStoreManager() }));
  },

  onVipOpClick: runOption,

  onVipMsg: (member: ServerRecord) =>
    isEditable && page.open('vipInfosWin', '会员专属档案', 'html/vip/infos', { vip_code: text(member, 'card_id') }),
  onCouponClick: () => page.open('vip_coupons', `${Lang.get('YOU_HUI_QUAN')}列表`, 'html/vip/vip_coupons'),
  onScoreClick: () => page.open('present', '目前积分', 'html/coupon/present'),
  buyNum: () => page.open('ordersFrame', '购买记录', 'html/vip/infos_orders'),

  open: (window: string, title: string, content: string, more?: ServerRecord) =>
    VekApiUI.openWindow('base', window, { title, content, vip_id, ...more }),

  async onAddPhotoBtn() {
    const taken = isEditable && (await getPhoto({ quality: 50, width: 320, height: 320 }));
    if (!taken) return;
    page.change({ vip_photo: device.files.address(taken.path) });
    const vip_photo = await doUpload(taken.path);
    if (!vip_photo) return;
    VekApiUI.loader.show();
    const { success, unanswered, msg } = await Brel.vip.updatePhoto({ vip_id, vip_photo });
    if (!success || unanswered) return void VekApiUI.showToast(msg || '头像更改失败');
    vip_info!.vip_photo = vip_photo;
    void VekApiUI.showToast('头像更改成功');
    VekApiUI.sendEvent('upImg', { vip_id }, params.preWin, params.preFrame);
  },
});
