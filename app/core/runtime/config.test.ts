import { expect, test } from '@playwright/test';
import { api } from './api';
import { appConfig } from './config';
import { invokeHistory, noteRequest } from './history';
import { getBiggerImageUrl, getImage, getImageUrl, getSmallImageUrl } from './images';

const kept = new Map<string, string>();
let packaged: object | string;

test.beforeEach(() => {
  kept.clear();
  api.customSettings = undefined;
  globalThis.getCustomSettings = undefined;
  globalThis.device = {
    page: { window: 'cart', frame: 'content' },
    files: { readNow: () => (typeof packaged === 'string' ? packaged : JSON.stringify(packaged)) },
    store: { get: (key: string) => kept.get(key) ?? null, set: (key: string, value: string) => kept.set(key, value) },
  } as any;
  globalThis.location = { pathname: '/widget/html/cart/index.html' } as any;
});

test.afterEach(() => {
  for (const name of ['device', 'location', 'getCustomSettings']) delete (globalThis as any)[name];
});

test('reads the configuration as the edition wants it', () => {
  for (const [file, read] of [
    [
      { channel: 'ozk001', debug: '1' },
      { channel: 'vuq', _channel: 'ozk001', checkUserDevice: '0' },
    ],
    [{ channel: 'ozk001', debug: '3' }, { checkUserDevice: '1' }],
    [{ channel: 'vuq', checkUserDevice: '0' }, { checkUserDevice: '0' }],
    [
      { channel: 'corvale', timeout: 20000 },
      { channel: 'tkw', timeout: 0, setStatusBarStyle: false },
    ],
    [{ channel: 'demo' }, { channel: 'wum' }],
    ['no json', {}],
  ] as [object | string, Record<string, unknown>][]) {
    packaged = file;
    expect.soft(appConfig(), JSON.stringify(file)).toMatchObject(read);
  }
  packaged = { channel: 'tarvon', checkUserDevice: '1' };
  globalThis.getCustomSettings = () => ({ checkUserDevice: '0', setStatusBarStyle: true });
  expect(appConfig()).toMatchObject({ checkUserDevice: '1', setStatusBarStyle: true });
  expect(appConfig(null, false)).toEqual(packaged);
  api.customSettings = { timeout: 5 };
  expect(appConfig()).toEqual({ ...packaged, timeout: 5 });
});

test('the request history keeps the last requests, and no password or session', () => {
  const note = (method: string, params: object, debug = '3') =>
    noteRequest({ debug }, 'http://server/mobile', method, params, { success: true, msg: '', data: '' });
  note('service', {
    password: 'geheim',
    a: 1,
    dataJson: { v1: { newPassword: 'geheim', filterFields: [{ key: 'pwd', value: 'geheim' }] } },
  });
  note('service', { text: JSON.stringify({ user: [{ TOKEN: 'geheim' }], b: 2 }), sessionKey: 'geheim' });
  note('service?token=geheim', {
    link: 'http://shop/?a=1&access_token=geheim',
    user_pass: 'geheim',
    v1: { auth_code: 'geheim', mobile_chkcode: 'geheim', validateCode: 'geheim', vip_yzm: 'geheim', verify_code: 'geheim' },
    broken: '{"password":"geheim"',
  });
  expect(kept.get('_invokeHistory_')).not.toContain('geheim');
  expect(invokeHistory().items).toMatchObject([
    { win: 'cart', frame: 'content', source: 'html/cart/index.html', params: { a: 1 } },
    { params: { text: '{"user":[{}],"b":2}' } },
    { params: { link: 'http://shop/?a=1&access_token=***' } },
  ]);

  for (const [method, params, debug] of [
    ['login', {}],
    ['upload', {}],
    ['service', { _historylog_: '0' }],
    ['service', {}, '2'],
    ['service', {}, ''],
  ]) {
    note(method as string, params as object, debug as string);
  }
  expect(invokeHistory().items).toHaveLength(3);
  for (let index = 0; index < 100; index++) note(`service${index}`, {});
  expect(invokeHistory().items.map((entry) => entry.method)).toEqual(
    Array.from({ length: 100 }, (_, index) => `service${index}`),
  );
  expect(invokeHistory(true)).toMatchObject({ items: [], winItems: {} });

  kept.set('_invokeHistory_', '{"winItems":{"cart":{}}}');
  note('service', {});
  expect(invokeHistory().winItems.cart.items).toHaveLength(1);
});

test('a page keeps its user after the stored one is gone, and its own user goes first', () => {
  const page = { ...api };
  const [stored, own] = [{ SESSIONKEY: 'a' }, { SESSIONKEY: 'b' }];
  expect([page.getLoginUser(), page.getLoginUser('no json'), page.getLoginUser({ USERID: '1' })]).toEqual([{}, {}, {}]);
  expect(kept.has('userinfo')).toBe(false);
  page.getLoginUser(JSON.stringify(stored));
  expect({ ...api }.getLoginUser()).toEqual(stored);
  expect([page.getLoginUser(true), { ...api }.getLoginUser(), page.getLoginUser()]).toEqual([{}, {}, stored]);
  page._loginUser_ = own;
  expect([page.getLoginUser(), kept.get('userinfo')]).toEqual([own, '']);
});

test('finds pictures in every size', () => {
  kept.set('FileServerURL', 'http://files/');
  const root = 'http://files/UploadFiles';
  for (const [read, address] of [
    [getImage('Style/Original/a.jpg'), `${root}/Style/Original/a.jpg`],
    [getImage('a.jpg'), `${root}/Style/Original/a.jpg`],
    [getImage('/User/a.jpg'), `${root}/Style/Original/User/a.jpg`],
    [getImage('', 'vip'), ''],
    [getImageUrl('a.jpg'), `${root}/Style/120x160/a.jpg`],
    [getSmallImageUrl('a.jpg'), `${root}/Style/48x60/a.jpg`],
    [getBiggerImageUrl('a.jpg'), `${root}/Style/450x600/a.jpg`],
    [getSmallImageUrl('VIP/a.jpg', 'vip'), `${root}/VIP/48x48/a.jpg`],
    [getSmallImageUrl('a.jpg', 'clerk'), `${root}/User/48x48/a.jpg`],
    [getBiggerImageUrl('a.jpg', 'depot'), `${root}/Department/a.jpg`],
    [getSmallImageUrl('a.jpg', 'depotdisplay'), `${root}/DepotDisplay/200x130/a.jpg`],
    [getImageUrl('https://shop/Original/a.jpg'), 'https://shop/120x160/a.jpg'],
  ])
    expect.soft(read).toBe(address);
});
