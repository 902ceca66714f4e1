import {
  $, definePage, doImageClip, getClerkID, getPhoto, isValidMobile, VekApi, VekApiUI, VekUploader, type ServerRecord,
} from 'core';
import { read } from '../../../_facts';

const { params } = device.page;
const archives = 'miraBillsVipService.vip.archives';

const input = (name: string) => $<HTMLInputElement>(`[name="${name}"]`);
const valueOf = (name: string) => String(input(name).val() ?? '').trim();
const rowOf = (name: string) => input(name).closest('.form-row');

/** Sets what a row holds, and what it shows for it. */
function fill(name: string, value: string, text = value): void {
  input(name).val(value).siblings('output').text(text);
}

const ask = (service: string, v1: ServerRecord = {}) =>
  VekApi.invokeV3Java(service, { v1: { ...v1, depot_id: storeId(), department_id: storeId() } });
const storeId = () => VekApi.getLoginUser().DEPARTID;

async function choose(title: string, textData: ServerRecord[], valueName: string, valueTextName: string, textDefault: string) {
  const choice = await VekApiUI.showMiddleMenu<ServerRecord>({ textTitle: `请选择${title}`, textData, valueName, valueTextName, textDefault });
  return choice?.value;
}

/** What the person is told when it is missing. What the store asks for besides is only marked. */
const demands: Record<string, string> = {
  vip_mobile: '手机号码不能为空', vip_yzm: '当前店铺开卡需验证手机号', vip_name: '姓名不能为空', birthday: '生日不能为空',
  viptype_id: '请选择VIP卡类型', card_id: '请重新获取VIP卡号', vip_province: '省份/地区不能为空',
};

/** The store's way with new members; unknown until it could be read. */
let rules: { verifiesMobile: boolean; keepsChildren: boolean } | undefined;
let cardTypes: ServerRecord[] = [];
let children: ServerRecord[] = [];
/** The number that the server takes, and the number and code that it has proven. */
let accepted = '';
let proven = '';
let photo = '';
/** Stored paths of uploaded photos, by local file. */
const uploaded: Record<string, string> = {};

/** Enrols a member of the user's store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    input('vip_mobile').val(params.vip_mobile ?? '').on('change', () => void page.checkMobile());
    input('vip_name').val(params.vip_name ?? '');
    VekApiUI.focusInput($('input.form-value').filter((_, { value }: any) => !value).first());
    VekApiUI.addEventCallback('addBody', page.onChildren, device.page.window, device.page.frame);
    void page.getRules();
    void page.markRequired();
    void page.getTypes();
  },

  async getRules() {
    const [code, kind] = await Promise.all([ask(`${archives}.CheckSmsParamService`), ask(`${archives}.QueryVipManageTypeService`)]);
    if (!code.success || !kind.success) return;
    rules = { verifiesMobile: Number(code.data) === 1, keepsChildren: Number(kind.data) === 1 };
    rowOf('vip_yzm').toggleClass('dn', !rules.verifiesMobile);
    $('.children').toggleClass('dn', !rules.keepsChildren);
  },

  async markRequired() {
    const { success, data } = await ask('miraBillsVipService.conversion.QueryVipNotNullData');
    for (const row of success && Array.isArray(data) ? data : []) rowOf(read(row, 'field_code')).addClass('must');
  },

  // ------------------------------------------------------------------------------------------------------------- Card

  async getTypes() {
    const { data } = await ask(`${archives}.QueryVipTypeByDepotIdService`, { type: '0' });
    cardTypes = (Array.isArray(data) ? data : []).filter((type) => read(type, 'VIPTYPE_ID'));
    if (cardTypes.length) page.setType(cardTypes[0]);
    else void VekApiUI.showToast('获取VIP卡类型失败', 1000);
  },

  async chooseType() {
    if (!cardTypes.length) return page.getTypes();
    const type = await choose('卡类型', cardTypes, 'VIPTYPE_ID', 'VIPTYPE_NAME', valueOf('viptype_id'));
    if (type && read(type, 'VIPTYPE_ID') !== valueOf('viptype_id')) page.setType(type);
  },

  setType(type: ServerRecord) {
    const id = read(type, 'VIPTYPE_ID');
    fill('viptype_id', id, read(type, 'VIPTYPE_NAME') || id);
    input('viptype_virtual').val(read(type, 'VIPTYPE_VIRTUAL'));
    void page.getCardId();
  },

  async getCardId() {
    const { success, data } = await ask(`${archives}.GetVipCardId`);
    const card = success && read(data, 'card_id');
    if (card) fill('card_id', card);
    else void VekApiUI.showToast('获取VIP卡号失败');
  },

  // ----------------------------------------------------------------------------------------------------------- Mobile

  /** Whether the number can be given to a new member. The row says why not. */
  async checkMobile(): Promise<boolean> {
    const vip_mobile = valueOf('vip_mobile');
    if (vip_mobile && vip_mobile === accepted) return true;
    let fault = vip_mobile && !isValidMobile(vip_mobile) ? '手机号码格式不对' : '';
    if (vip_mobile && !fault) {
      const request = { vip_mobile, depot_id: storeId() };
      const { success, error, msg } = await VekApi.invoke('keloBrelService.service.vip.VipPhotoQueryService', request);
      if (success) accepted = vip_mobile;
      else fault = error || msg || '验证手机号码失败';
    }
    // Meanwhile the person may have typed on.
    if (valueOf('vip_mobile') !== vip_mobile) return false;
    const row = rowOf('vip_mobile').toggleClass('failed', Boolean(fault));
    row.find('.form-hint').remove();
    if (fault) row.append($('<div class="form-hint">').text(fault));
    return !fault;
  },

  async sendCode(_: unknown, button: HTMLElement) {
    const missing = page.findMissing('viptype_id', 'vip_name', 'vip_mobile');
    if (missing || !(await page.checkMobile())) return;
    const [vip_mobile, vip_name, viptype_id] = ['vip_mobile', 'vip_name', 'viptype_id'].map(valueOf);
    VekApiUI.loader.show();
    if (!(await VekApi.smscode.get(vip_mobile!))) return;
    const { status, msg } = await VekApi.invokeOld('BCLN', { depot_id: storeId(), vip_mobile, vip_sex: page.getSex(), vip_name, viptype_id });
    if (!(Number(status) > 0)) return VekApiUI.showToast(`验证码发送失败! ${msg}`);
    page.countDown($(button), 60);
    VekApiUI.focusInput(input('vip_yzm'));
  },

  countDown(button: JQuery, seconds: number) {
    button.prop('disabled', seconds > 0).text(seconds > 0 ? `${seconds}秒后重发` : '发送验证码');
    if (seconds > 0) setTimeout(page.countDown, 1000, button, seconds - 1);
  },

  /** Whether the code belongs to the number that is saved. */
  async checkCode(): Promise<boolean> {
    const [mobile, code] = [valueOf('vip_mobile'), valueOf('vip_yzm')];
    if (rules?.verifiesMobile && proven !== mobile + code) {
      if (!(await VekApi.smscode.check(mobile, code))) {
        VekApiUI.focusInput(input('vip_yzm').val(''));
        return false;
      }
      proven = mobile + code;
    }
    return true;
  },

  // ---------------------------------------------------------------------------------------------------------- Choices

  getSex: () => $('.vek-op.checked').attr('val') ?? '',

  async chooseBirthday() {
    const today = VekApi.getDateString?.() ?? '';
    void today;
  },
});
