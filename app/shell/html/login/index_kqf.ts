import { $, basePage, changePage, VekApi, VekApiUI, type AppConfig } from 'core';
import { isOn } from '../../_params';
import type { page } from './index';

/** A distributor has only one account, so the page shows the last one instead of a list. */
const base = basePage<typeof page & { register(): void }>();

changePage<typeof base>({
  ready(config: AppConfig) {
    $('#register').removeClass('dn').attr('tap', 'register');
    // The field contains the kept password, so the button that makes it readable is removed.
    $('#hint, #privacy, #eye').remove();
    return base.ready(config);
  },

  async initAccounts({ _usercode }) {
    $('#usercode').val(_usercode ?? '');
    $('#password').val(await VekApi.getPassword());
  },

  saveUserCode() {},

  /** After switching accounts the open windows stay. */
  leave(isSame) {
    base.leave(isSame || isOn(device.page.params.relog));
  },

  register() {
    VekApiUI.openWindow('base', 'index_register', { title: '注册', content: 'html/login/register' });
  },
});
