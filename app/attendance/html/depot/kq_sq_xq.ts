import { checkStoreManager, definePage, VekApiUI } from 'core';
import { decide } from '../../_applications';
import { specialService } from '../../_services';
import { id, showApplication } from './_specialDetail';

/** An application for special attendance, which its applicant may withdraw while it is pending. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showApplication(await checkStoreManager());
  },

  withdraw: () => decide({ state: '-1', service: `${specialService}.BackoutSpecialAttAppService`, params: { id } }),
});
