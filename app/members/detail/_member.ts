import { type ServerRecord, VekApiUI } from 'core';

/** The member whom the page is about. */
export const vip_id = String(device.page.params.vip_id ?? '');

/** Opens another page about the member. */
export const openAbout = (window: string, title: string, content: string, more?: ServerRecord): void =>
  VekApiUI.openWindow('base', window, { title, content, vip_id, ...more });
