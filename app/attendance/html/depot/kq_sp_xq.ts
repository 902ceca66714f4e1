/*
 * Shows one special attendance application and sends the decision on it. Both decisions share
 * doDel(): the val attribute of the tapped button is the state that the service receives.
 */
import { definePage, VekApiUI } from 'core';
import { decide } from '../../_applications';
import { specialService } from '../../_services';
import { userType } from '../../_user';
import { id, showApplication, showAppointed } from './_specialDetail';

/** An application for special attendance, which its approver agrees to or refuses. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showApplication();
    // String() makes the comparison hold whether the user type is a number or text.
    const isHeadOffice = String(userType) === '0';
    if (isHeadOffice) showAppointed();
  },

  doDel(_application: unknown, button: HTMLElement) {
    const state = button.getAttribute('val')!;
    const service = `${specialService}.ApproveSpecialAttAppService`;
    return decide({ state, service, params: { id, state }, done: '执行成功' });
  },
});
