import { definePage, type ServerRecord, VekApiUI } from 'core';
import { form, request, rowsOf, text } from 'kit';
import { me } from '../../_person';
import { clerk, clerk_id, operate, showClerk } from '../../staff/_operation';

const services = 'Vek.Mobile.API.dll/Vek.Mobile.API';

let shifts: ServerRecord[] = [];

/** Changes a clerk's shift. */
export const page = definePage({
  ready() {
    showClerk();
    form.fill('shift_id', text(clerk, 'SHIFT_ID'), text(clerk, 'SHIFT_NAME'));
  },

  async chooseShift() {
    if (!shifts.length) {
      VekApiUI.loader.show();
      const { success, data } = await request(`${services}/Mobile_Output_ShiftListByDepot`, { department_id: me().DEPARTID });
      shifts = success ? rowsOf(data) : [];
      if (!shifts.length) return void VekApiUI.showToast(success ? '暂无班次列表' : '获取班次列表失败', 1000);
    }
    await form.choose('shift_id', '班次', shifts, ['SHIFT_ID', 'SHIFT_NAME']);
  },

  async saveShift() {
    const shift_id = form.value('shift_id');
    await operate('0', {
      service: `${services}/Mobile_Update_ClerkShift`,
      params: { department_id: me().DEPARTID, clerk_id, ...(shift_id && { shift_id }), user_name: me().USERNAME },
      done: '调班成功',
      failed: '调班失败',
      repeatable: true,
    });
  },
});
