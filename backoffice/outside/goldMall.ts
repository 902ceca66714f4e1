/*
 * Stands in for the gold mall with two kinds of request. The app first fetches a token with its
 * key and secret; then the user's page opens with an id, a name and a signature made from the id
 * and a token. Tokens live in this module's memory, so a restart makes earlier signatures invalid.
 */
import { createHash, randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { readParams, sendJson } from '../server/http';
import { sendPage } from './page';

const tokens = new Set<string>();

/** Plays the mall where staff of one edition spend their gold. It issues a token, with which the app signs the user's id. */
export async function answerGoldMall(request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> {
  if (address.pathname === '/goldmall/mobile/index.php') {
    const { params } = await readParams(request, address);
    const { goldMallSecret } = JSON.parse(readFileSync('app/res/editions.json', 'utf8')).tkw;
    if (params.secret !== goldMallSecret || params.key !== 'tkw') return sendJson(response, { code: '400', error: '密钥错误' });
    const access_token = randomUUID();
    tokens.add(access_token);
    return sendJson(response, { code: '200', datas: { access_token, expire_in: 7200, current_time: Date.now() } });
  }
  const [id, name, sign] = ['id', 'name', 'sign'].map((key) => address.searchParams.get(key) ?? '');
  // The request doesn't say which token signed it, so every issued one is tried until a digest
  // matches.
  const isSignedOn = [...tokens].some((token) => createHash('md5').update(`id=${id}&token=${token}`).digest('hex') === sign);
  const welcome = isSignedOn ? `${name}，欢迎来到金币商城` : '登录已失效，请重新进入';
  sendPage(response, '金币商城', welcome);
}
