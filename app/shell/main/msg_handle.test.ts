import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/** The main window loads all its tabs meanwhile, which takes long on a busy machine. */
const patience = { timeout: 30_000 };

/** Waits for the window with this name, and returns the parameters with which it was opened. */
async function paramsOf(phone: TestPhone, name: string): Promise<Record<string, unknown>> {
  let params = {};
  await expect(async () => {
    const shells = phone.top.frames().filter((frame) => frame.url().includes('/widget/base.html'));
    const pages = await Promise.all(shells.map((shell) => shell.evaluate(() => ({ ...device.page }))));
    params = pages.find((page) => page.window === name)!.params;
  }).toPass(patience);
  return params;
}

/**
 * Taps a notification, which shows over the app for six seconds only. `click` would first wait until the notification
 * stands still, and on a busy machine that could take too long.
 */
const tap = (phone: TestPhone, place: 'banner' | 'notice', text: string) =>
  phone.top.locator(`.${place}:visible`, { hasText: text }).dispatchEvent('click', {}, patience);

test('a tap on a push message opens its page; one on what the app itself has posted opens none', async ({ phone }) => {
  await phone.open('index');
  const store = phone.backoffice.db.users.find(({ code }) => code === 'clerk')!.storeId;
  await expect
    .poll(() => phone.backoffice.push(store, { title: '公司公告', text: '国庆排班', extra: { ref_type: 1, ref_id: 7 } }))
    .toBe(1);
  // The app is in front, so it has posted the push message itself.
  await tap(phone, 'banner', '国庆排班');

  await phone.top.evaluate(() => window.phone!.pause());
  phone.backoffice.push('3001', { title: '新的成长路径', text: '金牌导购', extra: { ref_type: '4', ref_id: 12 } });
  await tap(phone, 'notice', '金牌导购');
  const opened = await paramsOf(phone, 'growth_path_info');
  expect(opened).toMatchObject({ content: 'html/growth_path/info', my_path: 0 });
  expect(opened).not.toHaveProperty('path_id');
  expect(await phone.windows()).not.toContain('new_detail');
});

test('a tap on a push message starts the app that was closed, and leads on to its page', async ({ phone }) => {
  await phone.start();
  const main = await phone.page('index');
  await expect.poll(() => phone.backoffice.push('3001', { title: '你好', text: '你好' })).toBe(1);
  await main.evaluate(() => void setTimeout(device.app.close));
  await expect.poll(() => phone.windows()).toEqual([]);
  phone.backoffice.push('3001', {
    title: '问卷',
    text: '已经截止',
    extra: { ref_type: 9, ref_id: 3, end_date: '2020-01-01 18:00:00' },
  });
  await tap(phone, 'banner', '已经截止');
  await expect.poll(() => phone.windows()).toEqual(['root', 'index', 'activity_pk_info']);
  expect(await paramsOf(phone, 'activity_pk_info')).toMatchObject({ question_id: 3, state: 2, item_state: 2 });
});

test('the phone shows a new notice once', async ({ phone }) => {
  const notice = {
    msg_id: '1',
    push_type_code: '10012',
    push_sub_type: 4,
    ref_id: '7',
    type_name: '公告',
    msg_title: '',
    msg_remark: '',
  };
  const notices = [notice, notice, { ...notice, msg_id: '' }];
  phone.answer('mira-service-mobile/api/mobile/msgnotify/query/index', () => notices);
  await phone.open('index');
  await expect(phone.top.locator('.notice')).toHaveCount(1, patience);
  notices.push({ ...notice, msg_id: '2', push_type_code: '10001', msg_title: '有人回答了您', msg_remark: '快去看看' });
  await phone.top.evaluate(() => {
    window.phone!.pause();
    window.phone!.resume();
  });
  await expect(phone.top.locator('.notice')).toHaveText(['有人回答了您快去看看', '公司公告新发布了公告，快来看看吧'], patience);
});
