import {
  $,
  Dates,
  definePage,
  getClerkID,
  getStyleOrClothingByCode,
  Lang,
  selectText,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { list, type List, money, queue, request, rowsOf, save, text, today } from 'kit';
import { scanCode, searchBox, takeSearchText } from '../../../shared/searchBox';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API/';

let fittings: List<ServerRecord> | undefined;
/** The codes whose goods are being registered. */
const underWay = new Set<string>();
const registrations = queue();

/** The time of the fitting: now, or a moment of the chosen hours when it is entered afterwards. */
function fittingTime(): Date {
  const time = new Date();
  const slot = $('.slots .checked').text();
  if (slot) {
    const [from, to] = slot.split('-').map(Number);
    time.setHours(from, 0, Math.floor(Math.random() * (to - from) * 3600));
  }
  return time;
}

function fieldsOf(fitting: ServerRecord): ServerRecord {
  const at = Dates.getDate(text(fitting, 'FIT_DATE'));
  return {
    day: at && Dates.format(at, 'yyyy-MM-dd'),
    time: at && Dates.format(at, 'HH:mm:ss'),
    price: money(text(fitting, 'CLOTHING_JPRICE')),
  };
}

/** A clerk notes what customers have tried on today, and what they said. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The box keeps the last code, which the next one replaces.
    searchBox().on('focus', selectText);
    const clerk_id = getClerkID();
    if (!clerk_id) return;
    fittings = list({
      service: `${procedures}Mobile_Output_FitListByClerk`,
      pageSize: 10,
      query: ({ page: number, size: pagesize }) => ({
        pageindex: number - 1,
        pagesize,
        department_id: VekApi.getLoginUser().DEPARTID,
        clerk_id,
        fit_date: today(),
      }),
      fields: fieldsOf,
    });
  },

  scan: () => scanCode(page.doSearch),

  async doSearch(code?: string) {
    takeSearchText(code);
    await page.register();
  },

  /** Registers the goods in the search box. Others wait for their turn; the same goods again count as a second tap. */
  async register() {
    const code = takeSearchText(undefined, { inCapitals: true });
    if (!code || underWay.has(code)) return;
    underWay.add(code);
    const at = fittingTime();
    await registrations.run(() => page.registerGoods(code, at)).finally(() => underWay.delete(code));
  },

  async registerGoods(code: string, time: Date) {
    const goods = await getStyleOrClothingByCode(code);
    if (!goods) return;
    const [clothing_id, clerk_id] = [goods.id || code, getClerkID()];
    if (!clerk_id) return;
    const { DEPARTID: department_id, USERNAME: opr_name } = VekApi.getLoginUser();
    const fit_date = Dates.format(time, 'yyyy-MM-dd HH:mm:ss');
    const saved = await save({
      service: `${procedures}Mobile_Input_Fitting`,
      params: { department_id, fit_date, clerk_id, clothing_id, opr_name },
      failed: `记录${Lang.get('SHI_CHUAN')}信息失败`,
    });
    if (!saved) return;
    // The box may hold the next code by now, which must stay.
    if (searchBox().val() === code) takeSearchText(clothing_id);
    void VekApiUI.showToast('登记成功', 1000);
    fittings?.refresh();
  },

  async editFitting(fitting: ServerRecord) {
    VekApiUI.loader.show();
    const query = { fit_id: text(fitting, 'FIT_ID') };
    const { success, data, msg } = await request(`${procedures}Mobile_Output_FitFeedbackById`, query);
    if (!success) return void VekApiUI.showToast(msg || `获取${Lang.get('SHI_CHUAN')}反馈标签失败`);
    const tags = rowsOf(data).map((row) => text(row, 'FIT_BACK_TAG'));
    const fit_info = { ...fitting, TAGS: Object.fromEntries(tags.map((tag) => [tag, tag])) };
    const popover = ['html/style/style_fitting_feedback', 'feedbackFrame', { fit_info }, 0, 0, 'auto', 'auto'];
    void VekApiUI.callFunction(device.page.window, '', 'VekApiUI.openPopover', popover);
  },

  /** Called when the pop-up has saved the customer's words. */
  saveFeedBack: () => fittings?.refresh(),
});
