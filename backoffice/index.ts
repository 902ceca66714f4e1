import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { createAsk } from './server/ask';
import { readCall, type Call } from './server/calls';
import { createDatabase } from './server/database';
import { demo, signIn } from './server/demo';
import { answerDownload, answerFile, answerPoster } from './files/storage';
import { loadFeatures } from './server/features';
import { readBody, readParams, sendJson } from './server/http';
import { answerQrCode, answerWeather } from './outside/weather';
import { answerGoldMall } from './outside/goldMall';
import { answerLive } from './outside/live';
import { answerMap } from './outside/map';
import { answerPayPage, isPayPage } from './outside/payPage';
import { answerCourier } from './outside/courier';
import { answerPartner } from './outside/partners';
import { createPush } from './outside/push';
import { checkRights } from './server/rights';
import { findService, Refusal, type Handler, type Upload } from './server/service';
import { isGuest, sessionUser } from './server/sessions';
import { answerShop } from './outside/shop';
import { createUpdates } from './outside/updates';

export { demoLogins } from './clerks/tables/people';
export { Refusal, type Ask, type Handler } from './server/service';

await loadFeatures();

export interface Options {
  /** Gets each of the `faults`, for a developer to see. Default: the console. */
  log?: (text: string) => void;
  /** The editions that the panel beside the phone offers. */
  editions?: { code: string; name: string }[];
}

export interface Asked {
  name: string;
  /** The call's parameters, with passwords masked. */
  params: Record<string, any>;
  /** Login code of the session's user; "" without one. */
  user: string;
}

export type Backoffice = ReturnType<typeof createBackoffice>;

/** A test may make up services, but not under the brand's names: nothing would check the keys of such a call. */
const isBrandName = (name: string) => /^(mira|kelo|com\.kelo|vek\.|dorv)/i.test(name) && !/trial/i.test(name);

function withoutPasswords(params: Record<string, any>): Record<string, any> {
  return Object.fromEntries(Object.entries(params).map(([name, value]) => [name, /password|pwd/i.test(name) ? '***' : value]));
}

/** Plays the brand's server, with records of its own. */
export function createBackoffice({ log = console.warn, editions = [] }: Options = {}) {
  const db = createDatabase();
  const updates = createUpdates(db);
  const push = createPush();
  const replaced = new Map<string, Handler>();
  /** The latest calls, the oldest first. */
  const requests: Asked[] = [];

  /** What no real server would have let pass: calls without a service, refused calls, and services that broke. */
  const faults: string[] = [];

  function report(fault: string): void {
    if (faults.push(fault) > 100) faults.shift();
    log(fault);
  }

  async function run(call: Call, uploads: Upload[], sessionKey: string, origin: string): Promise<object> {
    const { name, params } = call;
    const user = sessionUser(db, sessionKey);
    requests.push({ name, params: withoutPasswords(params), user: user?.code ?? '' });
    if (requests.length > 1000) requests.shift();

    const service = findService(name);
    const handler = replaced.get(name) ?? service?.handler;
    if (!handler || (!service && isBrandName(name))) {
      report(`No service is named "${name}"`);
      return call.fail(/^B\w{3}$/.test(name) ? `未找到业务配置文件！[${name}]` : `服务不存在：${name}`);
    }
    const hasEnded = !user || (user.hasLeft && !service?.forLeavers);
    if (hasEnded && !service?.open) return call.fail('mira Invalid Token');
    // Without a user a page can't fill all keys, so the session comes first.
    const fault = service?.faultOf(call);
    if (fault) {
      report(fault);
      return call.fail(fault);
    }
    if (user && isGuest(user) && !service?.open && !service?.forGuests) {
      report(`Service "${name}" is not for guests`);
      return call.fail('没有权限');
    }
    try {
      const path = service && name.slice(service.name.length).split('/');
      if (user && service) checkRights(service.rights, { db, user }, call.sent, path!);
      const answer = await handler(createAsk({ params, path, user: user!, db, files: uploads, origin }, service));
      return answer instanceof Response ? answer : call.answer(answer);
    } catch (error) {
      if (error instanceof Refusal) return call.fail(error.message, error.data);
      report(`Service "${name}" broke: ${(error as Error).stack}`);
      return call.fail(`服务出错：${name}`);
    }
  }

  async function answerCall(request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> {
    const endpoint = address.pathname.slice('/mobile/'.length);
    if (endpoint === 'getVideoThumbnail') return answerPoster(response);
    const { params: fields, files: uploads, isJson } = await readParams(request, address);
    const call = readCall({ endpoint, method: address.searchParams.get('method'), fields, isJson });
    const result = await run(call, uploads, String(request.headers.sessionkey ?? ''), `http://${request.headers.host}`);
    if (result instanceof Response) {
      response.writeHead(result.status, Object.fromEntries(result.headers)).end(Buffer.from(await result.arrayBuffer()));
    } else {
      sendJson(response, result);
    }
  }

  /** `GET /demo` tells the panel beside the phone what to offer; `POST /demo/patch` offers files as `offerPatch` does. */
  async function answerPanel(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.method === 'GET') return sendJson(response, demo(db, editions));
    // Pages of other sites can't send this content type here without permission. That matters, as a patch runs as part of the
    // app.
    if (request.headers['content-type'] !== 'application/json') return void response.writeHead(415).end();
    updates.offerPatch(JSON.parse((await readBody(request)).toString()));
    sendJson(response, { success: true });
  }

  /** What answers a request, by the first part of its address. */
  const rooms = new Map<string, (request: IncomingMessage, response: ServerResponse, address: URL) => unknown>([
    ['mobile', answerCall],
    ['UploadFiles', (_request, response, address) => answerFile(db, response, address)],
    ['Download', (_request, response, address) => answerDownload(db, response, address)],
    ['update', updates.answer],
    ['push', push.listen],
    ['BarCodes', answerQrCode],
    ['weather', answerWeather],
    ['courier', answerCourier],
    ['map', answerMap],
    ['goldmall', answerGoldMall],
    ['partners', answerPartner],
    ['brellive', (request, response, address) => answerLive(db, request, response, address)],
    [
      'shop',
      (request, response, address) =>
        isPayPage(address) ? answerPayPage(db, request, response, address) : answerShop(response, address),
    ],
    ['demo', answerPanel],
  ]);

  return {
    db,
    requests,
    faults,
    offerPatch: updates.offerPatch,
    offerVersion: updates.offerVersion,
    appliedPatches: updates.applied,

    /** From now on `handler` answers this service, in this back office only. */
    answer: (name: string, handler: Handler) => void replaced.set(name, handler),

    /** The record that a phone stores after this user has signed in. */
    signIn: (code: string) => signIn(db, code),

    push: push.send,

    /** Answers a request to one of the back office's own addresses; false when the address is none of them. */
    async handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
      const address = new URL(request.url ?? '/', 'http://backoffice');
      const [, room] = address.pathname.split('/');
      const answer = rooms.get(room ?? '');
      if (!answer) return false;
      const network = /\bnetwork=(slow|lost)/.exec(request.headers.cookie ?? '')?.[1];
      if (network === 'lost') {
        request.socket.destroy();
        return true;
      }
      if (network === 'slow') await wait(2000);
      await answer(request, response, address);
      return true;
    },
  };
}
