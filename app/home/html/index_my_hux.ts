import { basePage, changePage, VekApiUI } from 'core';
import type { page } from './index_my';
import type { user } from '../_user';

const base = basePage<typeof page & typeof user>();

function onBtnClick(): void {
  VekApiUI.openWindow('base', 'hux_person_center', { title: '个人资料', content: 'html/hux/person/person_center' });
}

/** This edition has no menus yet: its home tab shows the user's data from the phone, with a button for the user's own page. */
changePage<typeof base & { onBtnClick(): void }>({
  parts: { date: base.parts.date!, user: () => base.reShowUserInfo() },
  canPull: false,
  canChangeStore: false,
  onShowed: base.comeBack,
  onBtnClick,
  toEditUserInfo: onBtnClick,
});
