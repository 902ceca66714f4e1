import { $, definePage, Menu, openScanner, Vek, VekApi, VekApiUI, type MenuItem, type ServerRecord } from 'core';
import { isInFront } from 'kit';
import { isWeb } from './_web';

/** Opens the QR code with which members follow this clerk in the messenger. */
async function openOwnQrcode(): Promise<void> {
  VekApiUI.loader.show();
  const link = await VekApi.getUserQrcode();
  if (!link || !(await isInFront())) return;
  if (!link.Url) return void VekApiUI.showToast('获取二维码失败');
  const { api_url = '', channel = '' } = VekApi.appConfig();
  // In these two editions the server draws the QR code; elsewhere the page does.
  const imagUrl = ['ruvo', 'wum'].includes(channel)
    ? `${api_url.replace(/\/$/, '')}/BarCodes/Qrcode?code=${encodeURIComponent(link.Url)}`
    : '';
  VekApiUI.openWindow('base', 'userVipCode', {
    title: '我的二维码',
    content: 'html/user/user_vip_code',
    code_url: link.Url,
    imagUrl,
    expire_seconds: Vek.getFloatValue(link.expire_seconds),
    showShare: true,
    hideCopy: true,
    rightBtnIcon: [{ icon: 'icon-f410', val: 'save' }],
  });
}

function openMenu({ win_name: name, win_params, menuId: menu_id }: MenuItem, label: string, url?: string): void {
  const params: ServerRecord = { ...win_params, title: win_params.title || label, menu_id };
  if (isWeb(url)) Object.assign(params, { content: url, keyBackCall: false });
  const address = !url || isWeb(url) ? 'base' : url;
  if (!(url || params.content) || !routing.onMyOpClickCall(address, name, params)) return;
  if (name === 'clerk_invite_code') void openOwnQrcode();
  else if (name === 'styleDetailWin')
    void openScanner((code) => void VekApiUI.callFunction('index', 'styleFrame', 'getPrintCode', [code, true]));
  else VekApiUI.openWindow(address, name, params);
}

/** Opens the page of a tapped tile. */
export const routing = definePage({
  getMenuInfo: (code: string): MenuItem | undefined => Menu.getInfo(code),

  onMyOpClick(_: unknown, tile: HTMLElement) {
    if (tile.classList.contains('disabled')) return;
    const title = $(tile).find('.vek-grid-item-text').text().trim();
    const menu = routing.getMenuInfo(tile.getAttribute('menu_id') ?? '');
    const groupId = tile.getAttribute('groupid');
    if (menu) openMenu(menu, title, tile.getAttribute('url') || menu.url);
    else if (groupId) VekApiUI.openWindow('base', `sub_menu_${groupId}`, { title, groupId, content: 'html/menu/sub_ment' });
  },

  /** An edition can open a menu in its own way here, and then answers false. */
  onMyOpClickCall: (_address: string, _name: string, _params: ServerRecord): boolean => true,
});
