import { $, Dates, definePage, getClerkID, html, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { keepOpen, list, type List, number, oneOrMany, record, request, save, text, today } from 'kit';
import { slots } from '../_slots';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const { DEPARTID: department_id, USERNAME: opr_name } = VekApi.getLoginUser();

let clerk_id = '';
const ofToday = () => ({ department_id, clerk_id, enter_date: today() });
let entries: List<ServerRecord>;
let total: ReturnType<typeof record>;

/** The number of visitors that the clerk has counted today. Without a record it is 0. */
async function countEntries(params: ServerRecord) {
  const result = await request(`${procedures}/Mobile_Output_EnterNumByDate`, params);
  const count = number(oneOrMany(result.data)[0], 'ENTER_NUMBER', 0);
  return { ...result, data: { count }, msg: result.msg || '查询进店人数失败' };
}

/** The present time. If a part of the day is chosen, a random time in it. */
function timeOfEntry(): string {
  const hours = $('.slots .checked').text();
  if (!hours) return Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss');
  const [start, end] = hours.split('-').map((hour) => new Date().setHours(Number(hour), 0, 0, 0));
  return Dates.format(new Date(start! + Math.random() * (end! - start!)), 'yyyy-MM-dd HH:mm:ss');
}

function showChange(): void {
  entries.refresh();
  void total.reload();
}

/** Lets clerks count the visitors of the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const chips = Object.values(slots).map((hours) => html`<div class="vek-op" tap="onVekOpClick">${hours}</div>`);
    $('.slots').html(html`${chips}`);
    clerk_id = getClerkID() ?? '';
    if (!clerk_id) return;
    total = record({ service: countEntries, at: '.total', row: 'total', query: ofToday });
    entries = list({
      service: `${procedures}/Mobile_Output_EnterDataByDate`,
      pageSize: 15,
      query: ({ page: nth, size: pagesize }) => ({ pageindex: nth - 1, pagesize, ...ofToday() }),
      fields: (entry) => ({ time: text(entry, 'ENTER_DATE').split(' ')[1] ?? text(entry, 'ENTER_DATE') }),
    });
  },

  async onAddStoreSign(_record: unknown, button: HTMLElement) {
    if (!clerk_id) return;
    const enter_num = Math.max(1, Vek.getFloatValue(button.getAttribute('num')));
    const enter_date = timeOfEntry();
    // Customers come in quickly, and equal ones count each: no tap waits for the answer to the one before.
    const add = () =>
      save({
        service: `${procedures}/Mobile_Input_EnterData`,
        params: { clerk_id, department_id, enter_date, enter_num, opr_name },
        failed: '登记进店信息失败',
        quiet: true,
        repeatable: true,
      });
    if (await keepOpen(add)) showChange();
  },

  async onDelStoreSign(entry: ServerRecord) {
    const params = { enter_id: text(entry, 'ENTER_ID') };
    const service = `${procedures}/Mobile_Delete_EnterDataById`;
    if (await save({ service, params, failed: '删除进店登记记录失败' })) showChange();
  },

  onRightBtnClick() {
    VekApiUI.openWindow('base', 'store_history', { title: '进店登记历史', content: 'html/store_history' });
  },
});
