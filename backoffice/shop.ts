import type { ServerResponse } from 'node:http';
import { send, sendJson } from './http';

/** The member shop, below `/shop`: the link behind a clerk's QR code, and a plain page in place of every shop page. */
export function answerShop(response: ServerResponse, address: URL): void {
  if (address.pathname === '/shop/api/qr.php') {
    const clerk = address.searchParams.get('clerk_id');
    return sendJson(response, clerk ? { status: 1, url: `https://shop.example/follow?clerk_id=${clerk}`, message: '' } : { status: 0, message: '缺少导购编号' });
  }
  const page = `${address.pathname.slice('/shop/'.length)}${address.search}`.replace(/&/g, '&amp;').replace(/</g, '&lt;');
  send(response, 'text/html; charset=utf-8', `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width">
<title>会员商城</title><body style="font: 16px/1.6 sans-serif; padding: 24px"><h1>会员商城</h1><p>这里是商城页面：${page}`);
}
