import { $, Dates, definePage, isValidMobile, oneAtATime, VekApi, VekApiUI, type ServerRecord } from 'core';
import { read, rowsOf } from '../../../_facts';
import { choose, field, fill, isMissing, rowOf, valueOf, values } from '../../../_form';
import { more } from '../../_more';

const { params, window: ownWindow, frame: ownFrame } = device.page;
const archives = 'miraBillsVipService.vip.archives';
const { DEPARTID: department_id, USERID: vip_extend_id, USERNAME: vip_extend } = VekApi.getLoginUser();
/** Services call the store by either name. */
const depot_id = department_id;

/** What no member can do without, where its row is marked. Other marks of the store are only shown. */
const demands: Record<string, string> = {
  vip_mobile: '手机号码不能为空', vip_name: '姓名不能为空', birthday: '生日不能为空',
  viptype_id: '请选择VIP卡类型', card_id: '请重新获取VIP卡号', vip_yzm: '当前店铺开卡需验证手机号', vip_province: '省份/地区不能为空',
};

/** Signs that the server keeps out of addresses. */
const noAddress = /[`~!@#$^&*()=|{}'\\[\]<>/?%+_]/g;

/** The first `prepare`. */
let started: Promise<void>;
/** How the store enrols; unknown until it could be read. */
let rules: { verifiesMobile: boolean; keepsChildren: boolean } | undefined;
let cardTypes: ServerRecord[] = [];
let children: ServerRecord[] = [];
/** The number that the server has accepted, and the number with the code that has proven it. */
let [accepted, proven] = ['', ''];

/** Enrols a new member of the user's store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    for (const name of ['vip_mobile', 'vip_name']) field(name).val(params[name] ?? '');
    field('vip_mobile').on('change', page.checkMobile);
    if (valueOf('vip_mobile')) void page.checkMobile();
    VekApiUI.focusInput(field(valueOf('vip_mobile') ? 'vip_name' : 'vip_mobile'));
    VekApiUI.addEventCallback('addBody', page.onChildren, ownWindow, ownFrame);
    started = page.prepare();
    void page.markRequired();
  },

  /** Asks for what no member can be saved without, as far as it isn't there. */
  async prepare() {
    const getCard = () => (valueOf('viptype_id') ? page.getCardId() : page.getTypes());
    await Promise.all([rules ?? page.getRules(), valueOf('card_id') || getCard()]);
  },

  async getRules() {
    const [code, kind] = await Promise.all([
      VekApi.invokeV3Java(`${archives}.CheckSmsParamService`, { v1: { depot_id } }),
      VekApi.invokeV3Java(`${archives}.QueryVipManageTypeService`, { v1: { department_id } }),
    ]);
    if (!code.success || !kind.success) return;
    rules = { verifiesMobile: Number(code.data) === 1, keepsChildren: Number(kind.data) === 1 };
    rowOf('vip_yzm').toggleClass('dn', !rules.verifiesMobile);
    $('.children').toggleClass('dn', !rules.keepsChildren);
  },

  async markRequired() {
    const fields = rowsOf(await VekApi.invokeV3Java('miraBillsVipService.conversion.QueryVipNotNullData', { v1: { depot_id } }));
    for (const row of fields) rowOf(read(row, 'field_code')).addClass('must');
  },

  async getTypes() {
    const types = rowsOf(await VekApi.invokeV3Java(`${archives}.QueryVipTypeByDepotIdService`, { v1: { depot_id, type: '0' } }));
    cardTypes = types.filter((type) => read(type, 'VIPTYPE_ID'));
    const [first] = cardTypes;
    if (!first) return void VekApiUI.showToast('获取VIP卡类型失败', 1000);
    fill('viptype_id', read(first, 'VIPTYPE_ID'), read(first, 'VIPTYPE_NAME') || read(first, 'VIPTYPE_ID'));
    await page.onType(first);
  },

  async chooseType() {
    if (!cardTypes.length) return page.getTypes();
    const former = valueOf('viptype_id');
    const type = await choose('viptype_id', '卡类型', cardTypes, ['VIPTYPE_ID', 'VIPTYPE_NAME']);
    if (type && valueOf('viptype_id') !== former) await page.onType(type);
  },

  /** Each type has card numbers of its own. */
  onType(type: ServerRecord) {
    field('viptype_virtual').val(read(type, 'VIPTYPE_VIRTUAL'));
    return page.getCardId();
  },

  async getCardId() {
    const { success, data } = await VekApi.invokeV3Java(`${archives}.GetVipCardId`, { v1: { department_id } });
    const card_id = success && read(data, 'card_id');
    if (card_id) fill('card_id', card_id);
    else void VekApiUI.showToast('获取VIP卡号失败');
  },

  /** Whether a new member can have the number. The row says why not. */
  async checkMobile(): Promise<boolean> {
    const vip_mobile = valueOf('vip_mobile');
    if (!vip_mobile || vip_mobile === accepted) return Boolean(vip_mobile);
    let fault = isValidMobile(vip_mobile) ? '' : '手机号码格式不对';
    if (!fault) {
      const service = 'keloBrelService.service.vip.VipPhotoQueryService';
      const { success, error, msg } = await VekApi.invoke(service, { vip_mobile, depot_id });
      if (success) accepted = vip_mobile;
      else fault = error || msg || '验证手机号码失败';
    }
    // The person may have typed on meanwhile.
    if (valueOf('vip_mobile') !== vip_mobile) return false;
    const row = rowOf('vip_mobile').toggleClass('failed', Boolean(fault));
    row.find('.form-hint').remove();
    if (fault) $('<div class="form-hint">').text(fault).appendTo(row);
    return !fault;
  },

  async sendCode(_: unknown, button: HTMLElement) {
    if (isMissing(demands, ['viptype_id', 'vip_name', 'vip_mobile']) || !(await page.checkMobile())) return;
    const [vip_mobile, vip_name, viptype_id] = ['vip_mobile', 'vip_name', 'viptype_id'].map(valueOf);
    VekApiUI.loader.show();
    if (!(await VekApi.smscode.get(vip_mobile!))) return;
    const { status, msg } = await VekApi.invokeOld('BCLN', { depot_id, vip_mobile, vip_sex: page.getSex(), vip_name, viptype_id });
    if (!(Number(status) > 0)) return VekApiUI.showToast(`验证码发送失败! ${msg}`);
    page.countDown(button, 60);
    VekApiUI.focusInput(field('vip_yzm'));
  },

  countDown(button: HTMLElement, seconds: number) {
    $(button).prop('disabled', seconds > 0).text(seconds > 0 ? `${seconds}秒后重发` : '发送验证码');
    if (seconds > 0) setTimeout(page.countDown, 1000, button, seconds - 1);
  },

  /** Whether the code belongs to the number that is saved. */
  async checkCode(): Promise<boolean> {
    const [mobile, code] = [valueOf('vip_mobile'), valueOf('vip_yzm')];
    if (!rules?.verifiesMobile || proven === mobile + code) return true;
    if (await VekApi.smscode.check(mobile, code)) proven = mobile + code;
    else VekApiUI.focusInput(field('vip_yzm').val(''));
    return proven === mobile + code;
  },

  getSex: () => $('.vek-op.checked').attr('val') ?? '',

  async chooseBirthday() {
    const enddate = Dates.format(new Date(), 'yyyy-MM-dd');
    const choice = await VekApiUI.showDateChoose({ type: 'date', date: valueOf('birthday') || '1990-01-01', enddate });
    if (choice) fill('birthday', choice.date, `${choice.year}年${choice.month}月${choice.day}日`);
  },

  addBoby: () => VekApiUI.openWindow('base', 'add_boby', {
    title: '添加宝宝资料', content: 'html/vip/add_boby', rightBtnIcon: 'icon-f311', paramBobyList: children,
  }),

  onChildren({ bodyList }: { bodyList?: ServerRecord[] }) {
    children = bodyList ?? [];
    $('.children output').text(children.length ? `${children.length} 位宝宝` : '');
  },

  save: oneAtATime(async () => {
    if (isMissing(demands, ['vip_mobile', 'vip_name', 'birthday']) || !(await page.checkMobile())) return;
    VekApiUI.loader.show();
    await started;
    await page.prepare();
    VekApiUI.loader.hide(0);
    // Without its rules, a store that wants the number proven would get members who have proven nothing.
    if (!rules) return void VekApiUI.showToast('没有读到店铺的开卡设置，请重试');
    if (isMissing(demands) || !(await page.checkCode())) return;
    if (rules.keepsChildren && !children.length) return void VekApiUI.showToast('必须要添加至少一位宝宝信息');
    const vip_photo = await more.uploadPhoto();
    if (vip_photo === undefined) return;

    VekApiUI.loader.show();
    const { birthday, vip_address, ...fields } = values();
    const [vip_birthday_year, vip_birthday_month, vip_birthday_day] = birthday!.split('-');
    const v1 = {
      ...fields, vip_birthday_year, vip_birthday_month, vip_birthday_day, vip_address: vip_address!.replace(noAddress, ''),
      vip_sex: page.getSex(), vip_photo, vip_extend_id, vip_extend, department_id,
      vip_channel: '2', vip_managemode: Number(rules.keepsChildren),
    };
    const list = children.map((child) => ({
      birthday: child.vip_birth, height: child.vip_height, sex: child.vip_sex, name: child.vip_name,
    }));
    const v2 = rules.keepsChildren ? { list: JSON.stringify(list) } : undefined;
    const { success, error, msg } = await VekApi.invokeV3Java(`${archives}.AddVip`, { v1, v2 });
    if (!success) return void VekApiUI.showToast(error || msg || '新增会员失败');
    VekApiUI.answer(fields.card_id);
    // Lists of members load anew.
    VekApiUI.sendEvent('upImg', {});
    void VekApiUI.showToast('新增会员成功', 1000);
    device.windows.close();
  }),
});
