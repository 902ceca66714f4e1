import { $, basePage, changePage, VekApi, VekApiUI, type AppConfig } from 'core';
import { isOn } from '../../_params';
import type { page } from './index';

/** Distributors have one account each: the page offers the last one again instead of a list of them. */
const base = basePage<typeof page & { register(): void }>();

changePage<typeof base>({
  ready(config: AppConfig) {
    $('#register').removeClass('dn').attr('tap', 'register');
    // The kept password stands in the field; nobody who finds the phone may read it.
    $('#hint, #privacy, #eye').remove();
    return base.ready(config);
  },

  async initAccounts({ _usercode }) {
    $('#usercode').val(_usercode ?? '');
    $('#password').val(await VekApi.getPassword());
  },

  saveUserCode() {},

  /** Who only switches accounts finds open what was open. */
  leave(isSame) {
    base.leave(isSame || isOn(device.page.params.relog));
  },

  register() {
    VekApiUI.openWindow('base', 'index_register', { title: '注册', content: 'html/login/register' });
  },
});
