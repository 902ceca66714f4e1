/*
 * Registers a new distributor. After the service account is in use, the page finds the default
 * store, and with its id the first shift and a free user code. Text fields are read from the form
 * only on submission, while chosen and fetched values wait in "chosen" and bank cards in "cards".
 * Registration needs a shift and a region, so a failure to load the shift blocks it until the page
 * is opened again.
 */
import { $, Brel, createRows, Dates, definePage, getSystemParameter, VekApi, VekApiUI, type ServerRecord } from 'core';
import { number, rowsOf, save, text, today } from 'kit';
import { onTypeOpClick, useServiceAccount } from './_account';

/** A bank card, as the page for bank cards sends it. */
interface BankCard {
  id: string;
  trade_channel: string;
  account_number: string;
  trade_type: string;
}

const { window: wName, frame: fName } = device.page;

/**
 * Replaced as a whole through setCards, which also redraws the rows, so the list and the screen
 * agree.
 */
let cards: BankCard[] = [];
/** The values that were chosen or come from the server. The others are in text fields. */
const chosen = {
  user_code: '',
  shift_id: '',
  user_birthday: '',
  vip_ssq: '',
  user_province: '',
  user_city: '',
  user_district: '',
};

export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    VekApiUI.bindInput('.form-value[name]');
    // The page for bank cards runs in another window, so its event is addressed to this window and
    // frame.
    VekApiUI.addEventCallback('onInputBank', (card: BankCard) => page.setCards([...cards, card]), wName, fName);
    // The requests for store, shift and code need the service account, so nothing is loaded
    // without it.
    if (await useServiceAccount('注册')) await page.initStore();
  },

  async initStore() {
    VekApiUI.loader.show();
    if (await page.getRegDepartmentId()) {
      await Promise.all([page.initShift(), page.getClerkCode()]);
      return;
    }
    const question = { msg: '获取默认注册店铺失败，或尚未配置', sureText: '重新获取', cancelText: '返回' };
    // Asks again after every failed try, until an id is found or the user goes back, which closes
    // the window.
    if (await VekApiUI.confirm(question)) await page.initStore();
    else device.windows.close();
  },

  /** The id of the store for new distributors; 0 when it is unknown. */
  async getRegDepartmentId(): Promise<number> {
    // An id found once is kept and answers later calls without a request, so the methods below can
    // each ask for it. An unknown store isn't kept, which lets a retry ask the server again.
    const kept = VekApi.data('reg_depot_id');
    if (kept) return kept;
    const { data } = await VekApi.invoke('MiraBrelService.drp.user.QueryDrpRegistDepotService');
    const id = number(VekApi.getJson(data), 'DEPOT_ID');
    return id > 0 ? VekApi.data('reg_depot_id', id) : 0;
  },

  /** Chooses the first shift of the store, or if it has none, of the company. */
  async initShift() {
    const ofStore = await page.getShits(2);
    // Only an empty list leads to the shifts of the company. After a failure ofStore is undefined,
    // and the method ends because getShits has already shown the message.
    const shifts = ofStore?.length === 0 ? await page.getShits(1) : ofStore;
    if (!shifts) return;
    const [shift] = shifts;
    // Without a shift, shift_id stays empty and register_btn_click refuses to go on.
    if (!shift) return void VekApiUI.showToast('当前无班次');
    chosen.shift_id = text(shift, 'shift_id');
    $('#shift_id').text(text(shift, 'shift_name', 'shift_id'));
  },

  /** The shifts of the company (1) or of the store (2); undefined after a failure. */
  async getShits(type: 1 | 2): Promise<ServerRecord[] | undefined> {
    const depot_id = await page.getRegDepartmentId();
    const { success, msg, data } = await VekApi.invoke('keloBrelService.service.user.QueryShiftClerkService', { depot_id, type });
    if (success) return rowsOf(data);
    void VekApiUI.showToast(msg || '获取班次列表失败');
    return undefined;
  },

  async getClerkCode() {
    const department_id = await page.getRegDepartmentId();
    const { success, data } = await VekApi.invoke('Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotClerkCode', { department_id });
    // The code that is shown is the one that is sent, so both are set from the same value.
    chosen.user_code = success ? String(data ?? '') : '';
    $('#user_code').text(chosen.user_code);
  },

  onTypeOpClick,

  onVipRowClick(_: unknown, row: HTMLElement) {
    void (row.getAttribute('name') === 'vip_ssq' ? page.onSelectAddress() : page.onSelectBirthday());
  },

  async onSelectBirthday() {
    const row = $('#user_birthday');
    const choice = await row.showDateChoose({ type: 'date', date: chosen.user_birthday || today(), enddate: today() });
    if (!choice) return;
    // The server gets the date as it was chosen; only the text on the screen is formatted.
    chosen.user_birthday = choice.date;
    row.text(Dates.format(VekApi.getDate(choice.date)!, 'yyyy年MM月dd日'));
  },

  /** The names of regions are kept as they are: not all end in "省", "市" or "区", and some cities have no districts. */
  async onSelectAddress() {
    const choice = await $('#region').showAddressSelect();
    if (!choice) return;
    Object.assign(chosen, {
      vip_ssq: choice.address,
      user_province: choice.province,
      user_city: choice.city,
      user_district: choice.district,
    });
    $('#region').text(choice.address);
  },

  onInsertBankClick() {
    VekApiUI.openWindow('base', 'insert_bank_card', { title: '添加银行卡', content: 'html/kqf/insert_bank_card' });
  },

  onDelBankClick({ account_number }: BankCard) {
    // The account number identifies a card, so duplicates go together: deleting one 6222 from
    // 6222, 6225, 6222 leaves only 6225.
    page.setCards(cards.filter((card) => card.account_number !== account_number));
  },

  setCards(list: BankCard[]) {
    cards = list;
    $('#cards')
      .empty()
      .append(createRows(VekApiUI.getTemplateByID('card'), cards));
  },

  async register_btn_click() {
    // Collects the named text fields into one object whose keys are the server's parameter names.
    const typed = Object.fromEntries(
      $('.form-value[name]')
        .serializeArray()
        .map(({ name, value }) => [name, value]),
    );
    const user_mobile = typed.user_mobile.trim();
    // The first failing check gives the message. Each test for emptiness comes before the test of
    // the same value's format or equality.
    const missing =
      (!user_mobile && '手机号不能为空') ||
      (!Brel.isValidMobile(user_mobile) && '手机号格式不正确') ||
      (!chosen.shift_id && '班次不能为空') ||
      (!typed.user_name.trim() && '昵称不能为空') ||
      (!typed.user_password && '密码不能为空') ||
      (!typed.verify_password && '请输入确认密码') ||
      (typed.user_password !== typed.verify_password && '密码不一致,请重新输入');
    if (missing) return VekApiUI.showToast(missing);
    // Tests the province and not the district, which may be empty. The choice of a region opens by
    // itself, but the user must press the button again afterwards.
    if (!chosen.user_province) {
      await VekApiUI.showToast('所在地区不能为空', 1000);
      return page.onSelectAddress();
    }

    VekApiUI.loader.show();
    const role_id = await getSystemParameter('1095');
    // Without the role nothing is sent.
    if (role_id === undefined) return;
    // Later entries win: the trimmed user_mobile replaces the typed one, and today replaces an
    // empty birthday. The cards travel as JSON text inside the parameters.
    const application = {
      ...typed,
      ...chosen,
      user_mobile,
      user_birthday: chosen.user_birthday || today(),
      user_sex: $('#user_sex > .checked').attr('val'),
      user_hire_date: today(),
      department_id: await page.getRegDepartmentId(),
      user_create_name: 'system',
      user_jobno: '',
      user_img: '',
      drp_role_code: '',
      role_id,
      tradeInfo: JSON.stringify(cards),
    };
    await save({
      service: 'MiraBrelService.drp.user.RegisterDrpUserService',
      params: application,
      done: '注册成功',
      failed: '注册失败',
      close: true,
    });
  },
});
