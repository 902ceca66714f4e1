/*
 * Shows the identity card row of the enrolment form and has its number checked as soon as it
 * changes, emptying the field on a refusal.
 */
import { $, basePage, changePage, VekApi, VekApiUI } from 'core';
import type { page } from './add';

/** Here members also give the number of their identity card. */
const base = basePage<typeof page>();

changePage<typeof base>({
  ready() {
    base.ready();
    $<HTMLInputElement>('[name="vip_idcode"]').on('change', async function () {
      const v1 = { department_id: VekApi.getLoginUser().DEPARTID, vip_idcode: this.value.trim() };
      const { success, msg } = await VekApi.invokeV3Java('miraBillsVipService.vip.archives.QueryExistVipIDCodeService', { v1 });
      // A refusal that arrives after the clerk has typed another number is ignored, or it would
      // wipe the newer one.
      if (success || this.value.trim() !== v1.vip_idcode) return;
      this.value = '';
      void VekApiUI.showToast(msg || '验证身份证信息失败');
    }).closest('.form-row').removeClass('dn');
  },
});
