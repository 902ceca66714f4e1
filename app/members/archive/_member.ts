import { type ServerRecord, VekApi, VekApiUI } from 'core';

/** The member whom the archive is about. */
export const vip_id = String(device.page.params.vip_id ?? '');

/** Some services take these parameters to know the member. */
export const aboutMember = () => ({ vipcode: vip_id, vip_id, depot_id: VekApi.getLoginUser().DEPARTID });

/** Opens a page about the member. That page tells this one when it has changed something. */
export const openEntry = (window: string, title: string, content: string, more?: ServerRecord): void =>
  VekApiUI.openWindow('base', window, {
    title,
    content,
    wName: device.page.window,
    fName: device.page.frame,
    vip_id,
    ...more,
  });

/** Listens to a page that `openEntry` has opened. Its events go only to the page that opened it. */
export const onEntryChange = (event: string, call: () => void) =>
  VekApiUI.addEventCallback(event, call, device.page.window, device.page.frame);
