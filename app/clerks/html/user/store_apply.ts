import { definePage, VekApiUI } from 'core';
import { form, request, rowsOf, save, text } from 'kit';
import { me } from '../../_person';
import { services } from '../../applications/_storeChange';
import { clerk_id, remark, showClerk } from '../../staff/_operation';

/** Applies for moving a clerk to another store. */
export const page = definePage({
  ready: showClerk,

  async onSelect() {
    VekApiUI.loader.show();
    const { success, msg, data } = await request(`${services}/depot`, { pageIndex: 1, pageSize: 10000 });
    const stores = success ? rowsOf(data) : [];
    if (!stores.length) return void VekApiUI.showToast((!success && msg) || '获取店铺列表失败');
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '选择店铺',
      textData: stores,
      valueName: 'DEPARTMENT_ID',
      valueTextName: 'DEPARTMENT_NAME',
      textDefault: form.value('store'),
    });
    if (choice?.value) form.fill('store', text(choice.value, 'DEPARTMENT_ID'), text(choice.value, 'DEPARTMENT_NAME'));
  },

  async onConfirm() {
    const newDepartmentId = form.value('store');
    if (!newDepartmentId) return void VekApiUI.showToast('请选择该用户调入的店铺');
    await save({
      service: `${services}/save/apl`,
      params: { newDepartmentId, oldDepartmentId: me().DEPARTID, remark: remark(), aplUserId: me().USERID, userId: clerk_id },
      done: '提交成功',
      failed: '提交失败',
      close: true,
    });
  },
});
