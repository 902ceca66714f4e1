/*
 * Wraps the login page's ready: the edition's own placeholder and links are set first, then the
 * base runs.
 */
import { $, basePage, changePage, type AppConfig } from 'core';
import type { page } from './index';

const base = basePage<typeof page>();

changePage<typeof base>({
  ready(config: AppConfig) {
    $('#usercode').attr('placeholder', '请输入工号');
    $('#register').removeClass('dn');
    $('#hint').addClass('dn');
    return base.ready(config);
  },
});
