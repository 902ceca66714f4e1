/*
 * Shows the terms of the role in the page's params and starts the application for it. Consent
 * lives in the page itself, as the class that a tap on the option toggles. With it, FC and SMB go
 * on to the window for a referrer, while another role applies at once with an empty introducer.
 */
import { $, definePage, VekApiUI } from 'core';
import { oneAtATime, record, richText, text, worded } from 'kit';
import { applyFor } from '../../_application';

const { drp_role_code } = device.page.params;

/** The roles for which the user needs a colleague who recommends her. */
const withReferrer = ['FC', 'SMB'];

/** The terms of a role, and the button to apply for it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.role').text(drp_role_code);
    record({
      service: worded('MiraBrelService.drp.user.QueryDrpIdentityStipulationService', '获取条款说明失败'),
      query: { drp_role_code },
      fields: (terms) => ({ content: richText(text(terms, 'content'), 'uri') }),
      loaded: () => $('.foot-bar').removeClass('dn'),
    });
  },

  onTypeOpClick: (_: unknown, option: HTMLElement) => void $(option).toggleClass('checked'),

  apply_btn_click: oneAtATime(async () => {
    if (!$('.vek-op').hasClass('checked')) return void VekApiUI.showToast('请仔细阅读条款并同意');
    if (withReferrer.includes(drp_role_code)) {
      // Nothing is sent on this path: the role code goes along, and choose_referrer makes the
      // application.
      const content = 'html/kqf/choose_referrer';
      VekApiUI.openWindow('base', 'choose_referrer', { title: '选择推荐人', content, drp_role_code });
      device.windows.close();
    } else if (await applyFor({ drp_role_code, introducer_id: '' }, '确定申请?')) device.windows.close();
  }),
});
