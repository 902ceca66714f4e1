/*
 * Shows one member on a single page: a card, option buttons, tags, care counts and sales charts.
 * setDatas reads the member, stores the record in vip_info and then starts the other parts, which
 * read from it or ask with the member's id. Actions open further windows and pass event names
 * along, and a changed tag reloads the tags alone. The photo is uploaded and saved before the card
 * is drawn again.
 */
import { $, Brel, definePage, getFormatNumberString, getPhoto, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, latest, number, onDoubt, recordOf, request, rowsOf, save, text } from 'kit';
import { doUpload } from '../../../_photo';
import { doGetVipOpBtns } from '../../../shared/actionButtons';
import { doVipOpClick } from '../../../shared/actions';
import { dayOf } from '../../_figures';
import { openAbout, vip_id } from '../../_member';
import { fillSection, showFailure } from '../../_section';
import { brandCompanies } from '../../_tabs';
import { saleCharts } from '../../tkw/_charts';

const { params } = device.page;

/**
 * Empty until the first successful read. setDatas uses this to tell a first load from a reload.
 */
let vip_info: ServerRecord = {};

const readMember = latest(() => request('MiraBrelService.Vip.QueryVipDetailService', { vip_id }));

/**
 * An empty value stays empty, so that unknown is not shown as no. For the word 微信会员, the values
 * '1', '是' and '微信会员' give 是, and '0' gives 否.
 */
function yesOrNo(value: string, word: string): string {
  if (!value) return '';
  return ['1', '是', word].includes(value) ? '是' : '否';
}

function headerOf(member: ServerRecord): ServerRecord {
  return {
    vip_issue_date: dayOf(member, 'vip_issue_date'),
    isWechatVip: yesOrNo(text(member, 'isWechatVip'), '微信会员'),
    isTMailVip: yesOrNo(text(member, 'isTMailVip'), '天猫会员'),
    vip_retail_sums: getFormatNumberString(text(member, 'vip_retail_sums')),
  };
}

/** This edition shows a member on one page without tabs. This page takes the place of the usual one. */
export const tkwPage = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onvipLabelChange', () => void tkwPage.doGetVipLabel(), device.page.window, device.page.frame);
    onDoubt(tkwPage.setDatas);
    void tkwPage.setDatas();
  },

  async setDatas() {
    const result = await readMember();
    // No result at all is not treated as a failure: the page stays as it is and no message
    // appears.
    if (!result) return;
    const member = result.success && recordOf(result.data);
    if (!member) {
      // On a first load there is no former record to show, so the window closes once the message
      // has gone.
      const told = VekApiUI.showToast('获取会员信息失败', 1000);
      // After a change the former record stays on the page, because the change itself has not failed.
      return void (text(vip_info, 'vip_id') || told.then(() => device.windows.close()));
    }
    // Has to be set before the calls below, because doGetVipLabel takes the department from it.
    vip_info = member;
    draw('.record', 'header', member, headerOf);
    $('.level').text(text(member, 'card_type'));
    $('.sections').removeClass('dn');
    // The buttons, tags and counts are not waited for, so a slow one does not hold up the rest.
    void doGetVipOpBtns().then((buttons) => $('.options').html(buttons));
    void tkwPage.doGetVipLabel();
    void tkwPage.getCareCounts();
    saleCharts.getVipSale();
  },

  async doGetVipLabel(): Promise<void> {
    // The opener's depot comes first, then the member's department, then that of the user who is
    // logged in.
    const depot_id = params.depot_id || text(vip_info, 'department_id') || VekApi.getLoginUser().DEPARTID;
    const { success, data } = await request(brandCompanies, { depot_id });
    // Tags are shown for the first company in the answer. A failed request and an empty list are
    // handled alike.
    const [company] = success ? rowsOf(data) : [];
    if (!company) {
      // Tags already on the page stay and a short message is enough. Otherwise the failure takes
      // their place, with a way to try again.
      if ($('.tags > .tag').length) void VekApiUI.showToast('获取会员标签数据失败', 2000);
      else showFailure('.tags', '获取会员标签数据失败', tkwPage.doGetVipLabel);
      return;
    }
    await fillSection({
      at: '.tags',
      service: 'MiraBrelService.Vip.QueryVipLableService',
      params: { vip_id, dict_group_id: text(company, 'company_id') },
      failed: '获取会员标签数据失败',
      show(groups, place) {
        // Joins the tags of all groups into one list, then drops those without a name. Two groups
        // with 3 and 2 tags, one of them unnamed, give 4 tags.
        const all = rowsOf(groups).flatMap((group) => rowsOf(VekApi.getVal(group, 'mList', '1')));
        const named = all.filter((tag) => text(tag, 'type_name'));
        if (named.length) draw(place, 'tag', named);
        else place.html('<span class="text-3">暂无标签数据</span>');
      },
    });
  },

  getCareCounts: () =>
    fillSection({
      at: '.care',
      service: 'MiraBrelService.Vip.QueryVipCareTaskAndRecordCountService',
      params: { vip_id },
      show: (data, place) =>
        draw(place, 'counts', {
          task_count: number(recordOf(data), 'task_count'),
          record_count: number(recordOf(data), 'record_count'),
        }),
    }),

  onVipOpClick(name: string) {
    // For mark the event is the one ready listens to, so the tags are read again. Other names are
    // built into an event name: a button called level would give onlevelChange.
    const eventName = name === 'mark' ? 'onvipLabelChange' : `on${name}Change`;
    void doVipOpClick(name, { ...vip_info, eventName }, tkwPage.setDatas);
  },

  toVipCoupons() {
    // Without a value for the member's coupons the tap does nothing.
    if (!text(vip_info, 'discount_coupon')) return;
    openAbout('vipCouponWin', '会员优惠券', 'html/vip/coupon/list', { eventName: 'onvipCouponChange' });
  },
  toVipLabel: () => openAbout('vipLabelWin', '会员标签', 'html/vip/mark', { eventName: 'onvipLabelChange' }),
  /** Opens the tags, unless the tap was on the button that tries again. */
  onTagsTap: (_: unknown, _tags: HTMLElement, { target }: Event): unknown =>
    (target as Element).matches('.btn') || tkwPage.toVipLabel(),
  toVipConcern: () =>
    openAbout('VipConcernWin', '会员关怀', 'html/vip/concern/list', { eventName: 'onVipConcernChange', vip_info }),
  toVipLevel: () => openAbout('VipLevelWin', '会员等级', 'html/vip/level/list', { eventName: 'onVipLevelChange' }),

  async onAddPhotoBtn() {
    // For anyone but a store user this is false, so the picker does not open and the method ends
    // below.
    const taken = isStoreUser() && (await getPhoto({ quality: 100, width: 320, height: 320 }));
    const vip_photo = taken && (await doUpload(taken.path));
    // Also ends here when no photo was taken or the upload gave no address, before anything is
    // saved.
    if (!taken || !vip_photo) return;
    const photo = { vip_id, vip_photo };
    const saved = await save({
      service: Brel.vip.updatePhoto,
      params: photo,
      done: '会员头像更改成功',
      failed: () => '会员头像更改失败',
      repeatable: true,
    });
    if (!saved) return;
    // The card shows the file on the device, while vip_info keeps the uploaded address. A failed
    // save has already returned, so the old photo stays in both.
    const fileUrl = device.files.address(taken.path);
    vip_info.vip_photo = vip_photo;
    draw('.record', 'header', vip_info, (member) => ({ ...headerOf(member), vip_photo: fileUrl }));
    // Listeners get both the saved address and the local one.
    VekApiUI.sendEvent('onVipHeadPhotoChange', { ...photo, fileUrl });
  },
});
