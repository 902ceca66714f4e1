import { $, definePage, getClerkID, loadImageUrl, VekApi, VekApiUI, type ServerRecord } from 'core';
import { form, keepOpen, oneAtATime, rowsOf, save, text } from 'kit';
import { chooseBirthday } from '../../enrolment/_birthday';
import { card } from '../../enrolment/_card';
import { checkCode, checkMobile } from '../../enrolment/_mobile';
import { more } from '../../enrolment/_more';
import { archives, asDepartment, asDepot, askArchives } from '../../enrolment/_store';

const { params, window: ownWindow, frame: ownFrame } = device.page;

/** What the clerk is told when one of these rows is marked as required and empty. Other marked rows aren't checked. */
const demands: Record<string, string> = {
  viptype_id: '请选择VIP卡类型',
  card_id: '请重新获取VIP卡号',
  'vip-birth': '生日不能为空',
  vip_yzm: '当前店铺开卡需验证手机号',
  vip_province: '省份/地区不能为空',
  vip_town: '城市不能为空',
  vip_district: '区/县不能为空',
};

/** Characters that the server doesn't allow in addresses. */
const noAddress = /[`~!@#$^&*()=|{}'\\[\]<>/?%+_]/g;

/** The store's rules for enrolling. A rule is undefined until it has been read. */
const rules: { verifiesMobile?: boolean; keepsChildren?: boolean } = {};
/** The first call of `prepare`. */
let started: Promise<unknown>;
let bobyList: ServerRecord[] = [];

const checkIdCode = form.checkRow('vip_idcode', async (vip_idcode) => {
  const result = await askArchives('QueryExistVipIDCodeService', { ...asDepartment(), vip_idcode });
  return result.success ? '' : result.msg || '验证身份证信息失败';
});

/** Enrols a new member of the user's store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    loadImageUrl();
    form.rowOf('vip_idcode').toggleClass('dn', VekApi.appConfig().channel !== 'jov');
    VekApiUI.focusInput(form.field('vip_mobile'));
    VekApiUI.addEventCallback('addBody', page.onChildren, ownWindow, ownFrame);
    started = page.prepare();
    void page.markRequired();
  },

  /** Asks for the rules and for the card, as far as they are missing. The clerk can type meanwhile. */
  prepare: (): Promise<unknown> =>
    Promise.all([rules.verifiesMobile ?? page.getSmsRule(), rules.keepsChildren ?? page.getChildRule(), card.prepareCard()]),

  async getSmsRule() {
    const result = await askArchives('CheckSmsParamService', asDepot());
    if (result.success) rules.verifiesMobile = Number(result.data) === 1;
    form.rowOf('vip_yzm').toggleClass('dn', !rules.verifiesMobile);
  },

  async getChildRule() {
    const result = await askArchives('QueryVipManageTypeService', asDepartment());
    if (result.success) rules.keepsChildren = Number(result.data) === 1;
    else void VekApiUI.showToast(result.msg || '获取当前店铺的会员管理模式失败');
    $('.children').toggleClass('dn', !rules.keepsChildren);
  },

  async markRequired() {
    const result = await VekApi.invokeV3Java(
      'miraBillsVipService.conversion.QueryVipNotNullData',
      { v1: asDepot() },
      null,
      false,
    );
    if (!result.success) void VekApiUI.showToast(result.msg);
    for (const row of rowsOf(result)) form.rowOf(text(row, 'field_code')).addClass('must');
    // Unfolds the parts of the form that have required rows.
    $('.slide_par:has(.must) .slide-ico:not(.dw)').trigger('click');
  },

  chooseBirthday: () => chooseBirthday('vip-birth', '1990-01-01'),

  addBoby: () =>
    VekApiUI.openWindow('base', 'add_boby', {
      title: '添加宝宝资料',
      content: 'html/vip/add_boby',
      rightBtnIcon: 'icon-f311',
      paramBobyList: bobyList,
    }),

  onChildren({ bodyList }: { bodyList?: ServerRecord[] }) {
    bobyList = bodyList ?? [];
    $('.children output').text(bobyList.length ? `${bobyList.length} 位宝宝` : '');
  },

  /** Whether the form can be saved. If not, the clerk is told the first reason. */
  async isComplete(): Promise<boolean> {
    if (form.isMissing({ vip_mobile: '手机号码不能为空' }) || !(await page.passes('vip_mobile', checkMobile))) return false;
    if (form.isMissing({ vip_name: '姓名不能为空' })) return false;
    await started;
    await page.prepare();
    // A store may want every phone number proven. Without its rules, members would be enrolled whose number isn't.
    if (rules.verifiesMobile === undefined || rules.keepsChildren === undefined) {
      void VekApiUI.showToast('没有读到店铺的开卡设置，请重试');
      return false;
    }
    return !form.isMissing(demands) && (await page.passes('vip_yzm', checkCode)) && page.passes('vip_idcode', checkIdCode);
  },

  async passes(name: string, check: () => Promise<boolean>): Promise<boolean> {
    const isRight = await check();
    if (!isRight) VekApiUI.focusInput(form.field(name));
    return isRight;
  },

  doSave: oneAtATime(async (): Promise<void> => {
    VekApiUI.loader.show();
    // If the clerk left during the checks, she would think that the member was saved.
    const isComplete = await keepOpen(page.isComplete, { mustEnd: true });
    const vip_photo = isComplete ? await more.uploadPhoto() : undefined;
    if (vip_photo !== undefined && getClerkID()) await page.addVip(vip_photo);
    VekApiUI.loader.hide(0);
  }),

  async addVip(vip_photo: string) {
    if (rules.keepsChildren && !bobyList.length) return void VekApiUI.showToast('必须要添加至少一位宝宝信息');
    const { USERID: vip_extend_id, USERNAME: vip_extend } = VekApi.getLoginUser();
    const { 'vip-birth': birthday, vip_address, ...fields } = form.values();
    const [vip_birthday_year, vip_birthday_month, vip_birthday_day] = birthday!.split('-');
    const v1 = {
      ...fields,
      ...more.getAreas(),
      vip_birthday_year,
      vip_birthday_month,
      vip_birthday_day,
      vip_address: vip_address!.replace(noAddress, ''),
      vip_photo,
      vip_extend_id,
      vip_extend,
      ...asDepartment(),
      vip_channel: '2',
      vip_managemode: Number(rules.keepsChildren),
    };
    const list = bobyList.map((child) => ({
      birthday: child.vip_birth,
      height: child.vip_height,
      sex: child.vip_sex,
      name: child.vip_name,
    }));
    const v2 = rules.keepsChildren ? { list: JSON.stringify(list) } : undefined;
    const change = { service: `${archives}.AddVip`, params: { v1, v2 }, failed: '新增会员失败' };
    const saved = await keepOpen(() => save(change), { mustEnd: true });
    if (!saved) return;
    if (params.eventName) VekApiUI.sendEvent(params.eventName, fields.card_id);
    await VekApiUI.showToast('新增会员成功', 1000);
    device.windows.close();
  },
});
