import {
  $, Dates, definePage, doImageClip, getPhoto, isValidMobile, oneAtATime, VekApi, VekApiUI, VekUploader, type ServerRecord,
} from 'core';
import { read, rowsOf } from '../../../_facts';
import { choose, field, fill, isMissing, rowOf, valueOf, values } from '../../../_form';

const { params, window: ownWindow, frame: ownFrame } = device.page;
const archives = 'miraBillsVipService.vip.archives';
const { DEPARTID: department_id, USERID: vip_extend_id, USERNAME: vip_extend } = VekApi.getLoginUser();

const depot_id = department_id;

const ask = (service: string, v1: ServerRecord) => VekApi.invokeV3Java(service, { v1 });

/** What no member can do without, where its row is marked. Other marks of the store are only shown. */
const demands: Record<string, string> = {
  vip_mobile: '手机号码不能为空', vip_name: '姓名不能为空', birthday: '生日不能为空',
  viptype_id: '请选择VIP卡类型', card_id: '请重新获取VIP卡号', vip_yzm: '当前店铺开卡需验证手机号', vip_province: '省份/地区不能为空',
};

/** Signs that the server keeps out of addresses. */
const noAddress = /[`~!@#$^&*()=|{}'\\[\]<>/?%+_]/g;

/** Done when everything has arrived that the page asks for by itself. */
let started: Promise<unknown>;
/** How the store enrols; unknown until it could be read. */
let rules: { verifiesMobile: boolean; keepsChildren: boolean } | undefined;
let cardTypes: ServerRecord[] = [];
let children: ServerRecord[] = [];
/** The number that the server has accepted, and the number with the code that has proven it. */
let [accepted, proven] = ['', ''];
let photo = { file: '', path: '' };

/** Enrols a new member of the user's store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    for (const name of ['vip_mobile', 'vip_name']) field(name).val(params[name] ?? '');
    field('vip_mobile').on('change', page.checkMobile);
    if (valueOf('vip_mobile')) void page.checkMobile();
    VekApiUI.focusInput(field(valueOf('vip_mobile') ? 'vip_name' : 'vip_mobile'));
    VekApiUI.addEventCallback('addBody', page.onChildren, ownWindow, ownFrame);
    started = Promise.all([page.getRules(), page.getTypes(), page.markRequired()]);
  },

  async getRules() {
    const [code, kind] = await Promise.all([
      ask(`${archives}.CheckSmsParamService`, { depot_id }), ask(`${archives}.QueryVipManageTypeService`, { department_id }),
    ]);
    if (!code.success || !kind.success) return;
    rules = { verifiesMobile: Number(code.data) === 1, keepsChildren: Number(kind.data) === 1 };
    rowOf('vip_yzm').toggleClass('dn', !rules.verifiesMobile);
    $('.children').toggleClass('dn', !rules.keepsChildren);
  },

  async markRequired() {
    const fields = rowsOf(await ask('miraBillsVipService.conversion.QueryVipNotNullData', { depot_id }));
    for (const row of fields) rowOf(read(row, 'field_code')).addClass('must');
  },

  async getTypes() {
    const types = rowsOf(await ask(`${archives}.QueryVipTypeByDepotIdService`, { depot_id, type: '0' }));
    cardTypes = types.filter((type) => read(type, 'VIPTYPE_ID'));
    const [first] = cardTypes;
    if (!first) return VekApiUI.showToast('获取VIP卡类型失败', 1000);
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
    const { success, data } = await ask(`${archives}.GetVipCardId`, { department_id });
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

  async chooseIntroducer() {
    const dialog = { textTitle: '推荐人', textHolder: '姓名、手机号或卡号', textDefault: rowOf('vip_code_introduce').attr('key') };
    const key = String((await VekApiUI.showInputDialog(dialog))?.value ?? '').trim();
    if (!key) return;
    rowOf('vip_code_introduce').attr('key', key);
    VekApiUI.loader.show();
    const request = { department_id, vip_name: key, card_id: key, vip_mobile: key };
    const members = rowsOf(await ask(`${archives}.QueryVipInforService`, request));
    const found = members.filter((member) => read(member, 'card_id')).map((member) => {
      const mobile = read(member, 'vip_mobile');
      return { card_id: read(member, 'card_id'), name: read(member, 'vip_name') + (mobile && `（${mobile}）`) };
    });
    if (found.length) await choose('vip_code_introduce', '推荐人', found, ['card_id', 'name']);
    else void VekApiUI.showToast(`暂无此推荐人【${key}】信息`, 1000);
  },

  async chooseJob() {
    const list = { dict_group_id: '1015', property_table: 'D0210', property_field: 'JOB' };
    VekApiUI.loader.show();
    const jobs = rowsOf(await ask('miraBillsService.archives.QueryDictService', list));
    if (jobs.length) await choose('vip_job', '职业', jobs, ['dict_code', 'dict_name']);
    else void VekApiUI.showToast('获取职业列表失败', 1000);
  },

  async chooseRegion(_: unknown, row: HTMLElement) {
    const region = await $(row).showAddressSelect({ title: '请选择地区' });
    if (!region) return;
    fill('vip_town', region.city);
    fill('vip_district', region.district);
    fill('vip_province', region.province, region.address);
  },

  async takePhoto(_: unknown, row: HTMLElement) {
    const taken = await getPhoto({ quality: 100 });
    const file = taken && (await doImageClip(taken.path));
    if (!file) return;
    photo = { file, path: '' };
    $(row).find('.row-pic').removeClass('dn').children('img').attr('src', device.files.address(file));
  },

  /** False when it can't be uploaded, which is shown. */
  async uploadPhoto(): Promise<boolean> {
    if (!photo.file || photo.path) return true;
    const [stored] = await VekUploader.uploadVip(photo.file, (isStored, msg) => isStored || VekApiUI.showToast(msg || '上传头像失败'));
    photo.path = stored?.imgUrl ?? '';
    return Boolean(photo.path);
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
    VekApiUI.loader.hide(0);
    // Without its rules, a store that wants the number proven would get members who have proven nothing.
    if (!rules) await page.getRules();
    if (!rules) return void VekApiUI.showToast('没有读到店铺的开卡设置，请重试');
    if (isMissing(demands) || !(await page.checkCode())) return;
    if (rules.keepsChildren && !children.length) return void VekApiUI.showToast('必须要添加至少一位宝宝信息');
    if (!(await page.uploadPhoto())) return;

    VekApiUI.loader.show();
    const { birthday, vip_address, ...fields } = values();
    const [vip_birthday_year, vip_birthday_month, vip_birthday_day] = birthday!.split('-');
    const v1 = {
      ...fields, vip_birthday_year, vip_birthday_month, vip_birthday_day, vip_address: vip_address!.replace(noAddress, ''),
      vip_sex: page.getSex(), vip_photo: photo.path, vip_extend_id, vip_extend, department_id,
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
