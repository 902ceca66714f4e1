import { $, definePage, VekApi, VekApiUI } from 'core';
import { useServiceAccount } from './_account';

export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    VekApiUI.bindInput('.form-value');
    VekApiUI.onWindowShow(() => void $('#searchKey').val(''));
    await useServiceAccount('注册', device.page.params.loginUser);
  },

  async scan() {
    const scanned = await device.scanner.scan();
    if (scanned.ok) page.getQrcode(scanned.code);
    else if (!scanned.cancelled) void VekApiUI.showToast(scanned.error);
  },

  getQrcode(code?: string) {
    $('#searchKey').val(code ?? '');
    void page.register();
  },

  async register() {
    const inviteCode = $('#searchKey').val();
    VekApiUI.loader.show();
    const service = 'mira-service-mobile/api/mobile/register/get/information';
    const { success, msg, data } = await VekApi.microservice(service, { inviteCode, method_type: 'GET' });
    const codeInfo = VekApi.getJson(data);
    if (!success || !codeInfo.CODEID) return VekApiUI.showToast((!success && msg) || '不存在该邀请码');
    VekApiUI.openWindow('base', 'register', {
      title: '用户注册',
      content: 'html/login/register',
      codeInfo,
      loginUser: VekApi._loginUser_,
    });
  },
});
