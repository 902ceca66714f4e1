import {
  $,
  Brel,
  createRows,
  definePage,
  getPhoto,
  getTemplateHtml,
  type GridItem,
  Lang,
  loadImageUrl,
  mayManage,
  type RequestResult,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, failureBlock, latest, oneAtATime, record, recordOf, save, text } from 'kit';
import { toppedUp } from '../../../_balance';
import { concernOf } from '../../../_facts';
import { aimOptions, drawOptions, runOptionThen } from '../../../_options';
import { doUpload } from '../../../_photo';
import { memberCharts } from '../../_charts';
import { figuresOf } from '../../_figures';
import { openAbout, vip_id } from '../../_member';
import { memberTabs } from '../../_tabs';
import { memberWallet } from '../../_wallet';

const { params } = device.page;
const sexes: Record<string, string> = { 1: '男', 2: '女' };

let vip_info: ServerRecord | undefined;
/** The member's figures, birthday and clerk come from a second service. The card is drawn without waiting for them. */
let details: ServerRecord = {};
let detailsAsked: Promise<unknown> | undefined;
/** The member's fields that were changed while the page is open. */
const changes: ServerRecord = {};

/** Two services may spell the same field in capitals and in small letters. */
const inLowerCase = (fields?: ServerRecord): ServerRecord => VekApi.extend({}, fields, false, undefined, true);

/** Also waits for the member's record, because missing details are told only when the member is known. */
const readDetails = latest((member: Promise<RequestResult>) => Promise.all([page.askDetails(), member]));

/** Everything about one member, and what the user can do for her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({ service: page.getVipInfos, fields: page.describe, empty: '获取会员信息失败', loaded: page.onLoaded });
    void page.drawOptions();
    page.watchWallet();
    page.watchSex();
    VekApiUI.onWindowShow(() => vip_info && void page.renew());
  },

  isEditable: () => String(params.editable) !== '0',

  watchSex() {
    VekApiUI.addEventCallback('onModifyVipSex', (change) => {
      if (String(change?.vip_id) === vip_id) page.change({ sex: sexes[change.sex] ?? '未知' });
    });
  },

  askMember: () => VekApi.invoke('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id }),

  async getVipInfos(): Promise<RequestResult> {
    const asked = page.askMember();
    // Everything else is asked for together with the member's record, so that one retry, or a pull, loads the whole page.
    detailsAsked = page.getVipBaseInfos(asked);
    memberCharts.drawAnalysis();
    page.showBalance();
    const found = await asked;
    if (found.success && !found.unanswered && VekApi.isJSONNull(recordOf(found.data))) {
      void VekApiUI.showToast('获取会员信息失败', 1000).then(() => device.windows.close());
    }
    return { ...found, msg: found.msg || '查询会员基本信息失败' };
  },

  /** In another window the member may have spent points, been given a coupon or bought something. */
  async renew(): Promise<void> {
    memberTabs.renewTab();
    const asked = page.askMember().then((result) => {
      const found = result.success && recordOf(result.data);
      if (found && !VekApi.isJSONNull(found)) {
        vip_info = { ...found, ISCONCERN: vip_info!.ISCONCERN };
        // The member's phone number may have changed.
        $('.options').data('record', vip_info);
      }
      return result;
    });
    await (detailsAsked = page.getVipBaseInfos(asked));
  },

  detailsQuery: (): ServerRecord => ({ vip_id, depot_id: VekApi.getLoginUser().DEPARTID }),

  askDetails: (): Promise<RequestResult> =>
    VekApi.invoke('keloBrelService.service.vip.QueryVipDetailMessageService', page.detailsQuery(), null, false),

  async getVipBaseInfos(member: Promise<RequestResult>): Promise<void> {
    $('.details-failed').remove();
    const replies = await readDetails(member);
    if (!replies) return;
    const [{ success, unanswered, data, msg }, { success: isKnown }] = replies;
    if (success && !unanswered) {
      details = inLowerCase(recordOf(data));
      page.drawCard();
    } else if (isKnown) {
      if (msg) void VekApiUI.showToast(msg);
      const retry = () => (detailsAsked = page.getVipBaseInfos(member));
      $('.record').after(failureBlock('load-more details-failed', { msg: '部分会员数据没有取到' }, retry));
    }
  },

  describe(member: ServerRecord): ServerRecord {
    const known = { ...inLowerCase(member), ...details, vip_photo: text(member, 'vip_photo'), ...changes };
    return {
      ...known,
      isEditable: page.isEditable(),
      clerkTitle: '导购 ',
      photoSex: text(known, 'sex'),
      completeness: Math.max(0, VekApi.getFloatValue(text(known, 'vip_data_wzd'), 0)),
      figures: getTemplateHtml($('#figure').html(), page.getFigures(known)),
    };
  },

  getFigures: figuresOf,

  onLoaded(member: ServerRecord) {
    // After a pull the buttons are more up to date than the opener: the user may have followed the member since.
    const concern = $('.options').attr('concern') || String(params.concern ?? '') || concernOf(member);
    vip_info = { ...member, ISCONCERN: concern };
    aimOptions($('.options'), vip_info, concern).toggleClass('dn', !page.isEditable());
    page.showEntries();
    memberTabs.drawTabs();
  },

  drawCard() {
    if (!vip_info) return;
    const card = createRows(VekApiUI.getTemplateByID('record'), [vip_info], page.describe);
    $('.record').empty().append(card);
    loadImageUrl(card);
    page.showEntries();
  },

  showEntries() {
    $('.entries').removeClass('dn');
    $('.year-care').toggleClass('dn', text(details, 'care_state') !== '1' || !page.canOpenYearCare());
  },

  change(fields: ServerRecord) {
    Object.assign(changes, fields);
    page.drawCard();
  },

  getOptions: async (): Promise<GridItem[]> => Brel.VipOpts.getVipOptionsByUser({ depot_manager: await mayManage() }),

  async drawOptions() {
    if (page.isEditable()) drawOptions($('.options'), await page.getOptions());
  },

  /** A contact is recorded a little after its window has closed. Only then is the tab updated. */
  onVipOpClick: (member: ServerRecord, tile: HTMLElement): void => runOptionThen(member, tile, memberTabs.renewTab),

  onVipMsg: (member: ServerRecord) =>
    page.isEditable() && openAbout('vipInfosWin', '会员专属档案', 'html/vip/infos', { vip_code: text(member, 'card_id') }),
  onCouponClick: () => openAbout('vip_coupons', `${Lang.get('YOU_HUI_QUAN')}列表`, 'html/vip/vip_coupons'),
  onScoreClick: () => openAbout('present', '目前积分', 'html/coupon/present'),
  buyNum: () => openAbout('ordersFrame', '购买记录', 'html/vip/infos_orders'),

  showBalance: (): void => void memberWallet.vipye(),
  watchWallet: (): void => void VekApiUI.addEventCallback(toppedUp, memberWallet.vipye),

  /** The member's card type decides which top-up schemes she is offered, so the wallet opens only when the card type is known. */
  vip_wallet: oneAtATime(async () => {
    if (detailsAsked) await covered(detailsAsked);
    openAbout('vip_waill', '会员钱包', 'html/vip/purse/index', {
      rightBtnText: '明细',
      department_id: params.department_id || VekApi.getLoginUser().DEPARTID,
      viptype_id: text(details, 'viptype_id') || text(vip_info, 'viptype_id'),
    });
  }),

  yearCarePhone: (): string => text(vip_info, 'vip_mobile'),
  canOpenYearCare: (): boolean => page.yearCarePhone() !== '',
  toAddFormPost: (): void => openAbout('365ServiceWin', '365服务', 'html/365Service/index', { vip_phone: page.yearCarePhone() }),

  async onAddPhotoBtn() {
    const taken = page.isEditable() && (await getPhoto({ quality: 50, width: 320, height: 320 }));
    if (!taken) return;
    page.change({ vip_photo: device.files.address(taken.path) });
    const vip_photo = await doUpload(taken.path);
    const saved =
      vip_photo &&
      (await save({
        service: Brel.vip.updatePhoto,
        params: { vip_id, vip_photo },
        done: '头像更改成功',
        failed: '头像更改失败',
        repeatable: true,
      }));
    if (!saved) {
      delete changes.vip_photo;
      return page.drawCard();
    }
    vip_info!.vip_photo = vip_photo;
    page.onPhotoSaved();
  },

  onPhotoSaved: (): void => page.tellOpener(),
  tellOpener: () => VekApiUI.sendEvent('upImg', { vip_id }, params.preWin, params.preFrame),

  onKeyBackCall(): boolean {
    VekApiUI.disPoseEchartObj();
    return true;
  },
});
