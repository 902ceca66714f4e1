import { definePage, mayManage, VekApiUI } from 'core';
import { decide } from '../../_applications';
import { specialService } from '../../_services';
import { id, showApplication, showAppointed } from './_specialDetail';

/** An application for special attendance, which its applicant may withdraw while it is pending. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showApplication();
    void mayManage().then((isManager) => isManager && showAppointed());
  },

  withdraw: () => decide({ state: '-1', service: `${specialService}.BackoutSpecialAttAppService`, params: { id } }),
});
