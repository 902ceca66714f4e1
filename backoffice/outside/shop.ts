import type { ServerResponse } from 'node:http';
import { sendJson } from '../server/http';
import { sendPage } from './page';

/** Plays the member shop, below `/shop`: the link behind a clerk's QR code, and a plain page for every page of the shop. */
export function answerShop(response: ServerResponse, address: URL): void {
  if (address.pathname === '/shop/api/qr.php') {
    const clerk = address.searchParams.get('clerk_id');
    return sendJson(
      response,
      clerk
        ? { status: 1, url: `https://shop.example/follow?clerk_id=${clerk}`, message: '' }
        : { status: 0, message: '缺少导购编号' },
    );
  }
  if (address.pathname === '/shop/privacy') {
    return sendPage(
      response,
      '隐私政策',
      '本应用只为门店工作使用您的账号、门店和设备信息：登录、考勤定位、拍照上传和消息提醒。',
      '您的密码加密保存在手机中，不会提供给第三方。',
    );
  }
  sendPage(response, '会员商城', `这里是商城页面：${address.pathname.slice('/shop/'.length)}${address.search}`);
}
