import { definePage, html, VekApi, VekApiUI } from 'core';
import { form, keepOpen, oneAtATime, request, save, today } from 'kit';
import { me, tellList } from '../../_person';
import { Check, passes } from '../../profile/_checks';
import { Field, must } from '../../profile/_fields';
import { drawRows, gather, onClerkRowClick } from '../../profile/_rows';

const checks = [
  Check.given('user_mobile'),
  Check.mobile,
  Check.given('user_name'),
  Check.given('user_password'),
  Check.given('user_hire_date'),
  Check.given('user_birthday'),
  Check.given('user_code'),
  Check.given('shift_id'),
  Check.distinctNumbers,
  Check.position,
];

/** The form with which a manager creates a clerk's account. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    drawRows(
      [must(Field.name), must(Field.sex('2', '1', '0')), must(Field.mobile)],
      [Field.fixedCode, Field.jobNo, Field.position],
      [must(Field.hired), must(Field.birthday), must(Field.shift), must(Field.password)],
    );
    form.fill('user_sex', '0');
    form.fill('user_password', VekApi.appConfig().initialPassword ?? '');
    form.fill('user_hire_date', today());
    await page.getClerkCode();
  },

  /**
   * Loads the code for the new clerk. If that fails, the row offers to try again, because a clerk can't be added without a
   * code.
   */
  async getClerkCode() {
    VekApiUI.loader.show();
    const service = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotClerkCode';
    const { success, _data } = await request(service, { department_id: me().DEPARTID });
    // `_data` is the raw text: parsed as data, the code "0012" would become the number 12.
    const code = success ? String(_data ?? '') : '';
    form.fill('user_code', code, code || '获取失败，点击重试');
    form
      .rowOf('user_code')
      .toggleClass('failed', !code)
      .attr('tap', code ? null : 'getClerkCode');
  },

  onClerkRowClick,

  doSave: oneAtATime(async () => {
    const values = gather();
    if (!(await passes(values, checks))) return;
    const change = {
      service: 'keloBrelService.service.user.UpdateClerkCreateService',
      params: { ...values, department_id: me().DEPARTID, user_create_name: me().USERNAME },
      failed: '新增导购失败',
    };
    // If the manager left before a refusal, the form would be lost.
    const isAdded = await keepOpen(() => save(change), { mustEnd: true });
    if (!isAdded) return;
    tellList('2');
    const notice = html`<h2>新建成功</h2><p>提示:若已有离职的导购，请及时进行离职操作</p>`;
    await VekApiUI.popPanelPop({ html: notice, showHead: false, sureText: '知道了' }, undefined, undefined, false);
    device.windows.close();
  }),
});
