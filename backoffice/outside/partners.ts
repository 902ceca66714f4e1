/*
 * Answers the addresses of several partner systems with small pages or, for the sign-on, with
 * JSON. The sign-on hands out a link to the retail page, and that page takes the user from the
 * link's query.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { sendJson } from '../server/http';
import { sendPage } from './page';

/** Plays other systems that staff of one edition open from their menus. Each greets the user whom the address names. */
export function answerPartner({ headers }: IncomingMessage, response: ServerResponse, address: URL): void {
  // A missing parameter counts as empty, which `greet` and `signon` treat as not signed in.
  const given = (name: string) => address.searchParams.get(name) ?? '';
  const greet = (title: string, sign: string, words = '您已登录') =>
    sendPage(response, title, sign ? words : '登录已失效，请重新进入');
  const systems: Record<string, () => void> = {
    signon: () => {
      const results = `http://${headers.host}/partners/retail?user=${encodeURIComponent(given('Id'))}`;
      sendJson(response, given('Id') ? { code: '0', results } : { code: '1', msg: '缺少工号' });
    },
    retail: () => greet('云店', given('user')),
    contests: () => greet('PK活动', given('params')),
    reviews: () => greet('差评管理', given('storeNo'), `门店${given('storeNo')}暂无差评`),
  };
  // "/partners/retail" splits into '', 'partners' and 'retail', so the system's name is at index
  // 2.
  const system = systems[address.pathname.split('/')[2] ?? ''];
  if (system) system();
  else response.writeHead(404).end();
}
