import type { ServerResponse } from 'node:http';
import { send, sendJson } from '../server/http';

/** The member shop, below `/shop`: the link behind a clerk's QR code, and a plain page in place of every shop page. */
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
    return send(
      response,
      'text/html; charset=utf-8',
      `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width">
<title>隐私政策</title><body style="font: 16px/1.8 sans-serif; padding: 24px"><h1>隐私政策</h1>
<p>本应用只为门店工作使用您的账号、门店和设备信息：登录、考勤定位、拍照上传和消息提醒。</p><p>您的密码加密保存在手机中，不会提供给第三方。</p>`,
    );
  }
  const page = `${address.pathname.slice('/shop/'.length)}${address.search}`.replace(/&/g, '&amp;').replace(/</g, '&lt;');
  send(
    response,
    'text/html; charset=utf-8',
    `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width">
<title>会员商城</title><body style="font: 16px/1.6 sans-serif; padding: 24px"><h1>会员商城</h1><p>这里是商城页面：${page}`,
  );
}
