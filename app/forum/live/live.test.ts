/*
 * Drives the live rooms from outside, by taps in the list and in the controls, and checks what
 * users see, what the simulated database holds and which requests went out. The tests set their
 * scene by changing records, by replacing or refusing the answers of services and by taking away
 * permissions. Plans are found by their titles, so the titles here have to match the records of
 * the database. The tests at the end open the player directly with a plan of their own, to look at
 * the address it asks for and at a stream that never answers.
 */
import type { Frame } from '@playwright/test';
import { asked, expect, reply, tapAgain, test, type TestPhone } from '../../../tools/testing';

const settingsService = 'MiraBrelLive.service.background.QueryLiveSettingsService';
const listService = 'MiraBrelLive.service.PageQueryLivePlanListService';
const updateService = 'MiraBrelLive.service.background.UpdateLivePlanService';

const [running, own, over, unrecorded] = [
  '新品到店：三分钟讲透搭配',
  '一衣多穿：针织开衫的五种搭法',
  '会员日活动答疑',
  '试衣间服务怎么做',
];
/**
 * `hasText` also matches a part of the card's text, so a title must not occur within another card.
 */
const card = (page: Frame, title: string) => page.locator('.card', { hasText: title });
const button = (page: Frame, title: string, name: string) => card(page, title).getByRole('button', { name });

/** Waits until the player has shown a few more pictures. */
async function seesMore({ top }: TestPhone): Promise<void> {
  // A rising number of frames proves that the picture moves, which a visible video element would
  // not. Without an element the count is 0. From 12 frames, for example, the wait ends at 16.
  const seen = () =>
    top.evaluate(() => {
      const video = document.querySelector<HTMLVideoElement>('.live-view video');
      return video?.getVideoPlaybackQuality().totalVideoFrames ?? 0;
    });
  const before = await seen();
  await expect.poll(seen, { timeout: 40_000 }).toBeGreaterThan(before + 3);
}

test('a presenter is seen in a second browser, also when she comes back, and her recording stays', async ({
  phone,
  colleague: viewer,
}) => {
  // Several of the waits below may take up to 40 seconds each, so the test needs more time than a
  // usual one.
  test.setTimeout(180_000);
  const { db } = phone.backoffice;
  const plan = db.lives.find(({ title }) => title === own)!;
  // Gives undefined as long as the plan has no stream, so the polls below compare with true and
  // false exactly.
  const isOn = () => db.liveStreams.get(plan.id)?.isOn;
  const presenter = await phone.open('html/live/list', { title: '直播' });
  const list = await viewer.open('html/live/list', { title: '直播', user: 'manager' });
  await card(list, own).click();
  await viewer.expectToast('尚未开播，敬请期待');

  await button(presenter, own, '开始直播').click();
  const controls = await phone.page('html/live/publish_mask');
  await expect.poll(isOn, { timeout: 30_000 }).toBe(true);
  // The viewer's list was opened before the broadcast began. Going to the other tab and back
  // brings up the button for watching.
  await list.getByText('已直播').click();
  await list.getByText('未完成').click();
  await button(list, own, '观看').click();
  await seesMore(viewer);

  // The close button asks the same question as the back key. After the answer 取消 the stream must
  // run on, so the viewer has to receive further pictures.
  await controls.getByRole('button', { name: '关闭' }).click();
  await reply(phone, '确定退出当前直播间？', '取消');
  await seesMore(viewer);
  await phone.back();
  await reply(phone, '确定退出当前直播间？');
  await expect.poll(isOn).toBe(false);
  await expect((await viewer.page('html/live/play')).locator('.notice')).toContainText('恢复后会自动播放');
  // Leaving the room stops the stream but not the plan, which is why the presenter can come back
  // by a tap on the card.
  expect(plan.state).toBe('1');
  await card(presenter, own).click();
  // Nobody touches the viewer's phone here: its player has to find the new stream by itself.
  await seesMore(viewer);

  // Waits for the controls, because a back key pressed earlier would meet a room that is still
  // opening. That case has its own test below.
  await phone.page('html/live/publish_mask');
  await phone.back();
  await reply(phone, '确定退出当前直播间？');
  await button(presenter, own, '结束').click();
  await reply(phone, '确定要结束当前直播？');
  await expect(card(presenter, own)).toHaveCount(0);
  await presenter.getByText('已直播').click();
  await button(presenter, own, '回放').click();
  await seesMore(phone);
  const controlsOfPlayer = await phone.page('html/live/play_mask');
  await controlsOfPlayer.getByRole('button', { name: '静音' }).click();
  await expect
    .poll(() => phone.top.evaluate(() => document.querySelector<HTMLVideoElement>('.live-view video')!.muted))
    .toBe(true);
  await viewer.top.close();
});

test('the presenter’s controls turn the screen and take the sound away', async ({ phone }) => {
  const list = await phone.open('html/live/list', { title: '直播', user: 'manager' });
  await phone.top.evaluate(() => {
    // This silent track stands in for the microphone. It is kept on `window`, because muting shows
    // in its `enabled`. A request that includes audio gets this stream even if it asks for video
    // too, and others are rejected.
    const { stream } = new AudioContext().createMediaStreamDestination();
    Object.assign(window, { sound: stream.getAudioTracks()[0] });
    navigator.mediaDevices.getUserMedia = async (wanted) => (wanted?.audio ? stream : Promise.reject(new Error('No camera')));
  });
  await button(list, running, '继续直播').click();
  const controls = await phone.page('html/live/publish_mask');
  const isLandscape = () => phone.top.locator('#phone').evaluate((screen) => screen.classList.contains('landscape'));
  const hasSound = () => phone.top.evaluate(() => (window as unknown as { sound: MediaStreamTrack }).sound.enabled);
  const [turn, mute] = ['横竖屏', '静音'].map((name) => controls.getByRole('button', { name }));
  await turn!.click();
  await expect.poll(isLandscape).toBe(true);
  await mute!.click();
  await expect.poll(hasSound).toBe(false);
  // `setScreen` of `publish` flips its own flag at each call, so the same button has to turn the
  // screen back.
  await tapAgain(turn!);
  await expect.poll(isLandscape).toBe(false);
  await mute!.click();
  await expect.poll(hasSound).toBe(true);
});

test('who thinks of leaving while the room still opens can answer, and then goes on', async ({ phone }) => {
  const list = await phone.open('html/live/list', { title: '直播' });
  await button(list, own, '开始直播').click();
  const room = await phone.page('html/live/publish');
  // The back key comes before the controls exist, so `onKeyBack` sets `leaving` while
  // `publicVideo` is still at work.
  await phone.back();
  await asked(phone, '确定退出当前直播间？');
  // Once the preview runs, `publicVideo` pauses for 500 and then 1000 milliseconds before it looks
  // at the pending answer. The 1700 milliseconds below outlast both.
  await phone.top.locator('.live-view canvas').waitFor();
  // Waits until the controls would have appeared.
  await room.evaluate(() => new Promise((done) => setTimeout(done, 1700)));
  // With 取消 the awaited `leaving` is falsy, and `publicVideo` goes on to open the controls.
  await reply(phone, '确定退出当前直播间？', '取消');
  const controls = await phone.page('html/live/publish_mask');
  await expect(controls.getByText('直播中')).toBeVisible({ timeout: 20_000 });
});

test('who may not film, or whose broadcast has ended, is told so', async ({ phone }) => {
  const { db } = phone.backoffice;
  const list = await phone.open('html/live/list', { title: '直播' });
  await phone.top.evaluate(() => window.phone!.simulated.permissions(['camera'], false));
  await button(list, own, '开始直播').click();
  await phone.expectToast('初始化失败');
  const room = await phone.page('html/live/publish');
  // `publicVideo` returns after the failure without opening the controls, so the room's own close
  // button is the way out.
  await room.getByRole('button', { name: '关闭' }).click();
  await reply(phone, '确定退出当前直播间？');

  await phone.top.evaluate(() => window.phone!.simulated.permissions(['camera'], true));
  await button(list, own, '继续直播').click();
  const controls = await phone.page('html/live/publish_mask');
  // The controls wait two seconds before they ask for the stream. The plan is ended within that
  // time, so the room opens normally and only the push fails.
  db.lives.find(({ title }) => title === own)!.state = '2';
  await phone.expectToast('推流失败');
  await expect(controls.getByText('未开播')).toBeVisible();
});

test('a presenter who is on the air from another phone watches', async ({ phone }) => {
  // With this answer a stream already runs for the plan, so the presenter's button has to open the
  // player instead of the camera.
  phone.answer('MiraBrelLiveService.QueryAliLiveOnLineStremInfo', () => '{"PublishTime":"2024-01-01 10:00:00"}');
  const list = await phone.open('html/live/list', { title: '直播', user: 'manager' });
  await button(list, running, '继续直播').click();
  await expect.poll(() => phone.windows()).toContain('playVideo');
  // Watching must not start the plan a second time.
  expect(phone.requests(updateService)).toEqual([]);
});

test('the list tells why nothing opens, and goes on beyond its first page', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [last] = db.lives.slice(-1);
  // Twenty more plans can't fit on one page of 15, so the list has to ask for a second one.
  for (let at = 0; at < 20; at++) db.lives.push({ ...last!, id: db.newId(), title: `往期${at}`, begin: '2020-01-01 10:00:00' });
  const list = await phone.open('html/live/list', { title: '直播' });

  // Each row holds the settings that the service returns, or null for a refusal, then the plan,
  // the button and the expected message. The third row lacks the key as well as the domain, which
  // shows that the domain is checked first.
  const settings: [Record<string, string> | null, string, string, string][] = [
    [null, running, '观看', '查询直播设置失败'],
    [{ PUSH_DOMAIN_NAME: '' }, own, '开始直播', '尚未配置直播推流域名，请先设置'],
    [{ PLAY_DOMAIN_NAME: '' }, running, '观看', '尚未配置直播播流域名，请先设置'],
    [{ PLAY_DOMAIN_NAME: 'live.test' }, running, '观看', '尚未配置URL鉴权签名key，请先设置'],
  ];
  for (const [record, title, name, reason] of settings) {
    if (record) phone.answer(settingsService, () => record);
    else phone.refuse(settingsService, '系统忙');
    await tapAgain(button(list, title, name));
    await phone.expectToast(reason);
  }
  const allow = phone.refuse(updateService, '系统忙');
  // These settings are enough for a presenter, so the refused update is what fails now.
  phone.answer(settingsService, () => ({ PUSH_DOMAIN_NAME: 'live.test' }));
  await tapAgain(button(list, own, '开始直播'));
  await phone.expectToast('开始直播失败：系统忙');
  allow();

  await list.getByText('已直播').click();
  await card(list, unrecorded).click();
  await phone.expectToast('暂未设置回放地址，无法回放');
  await expect(button(list, unrecorded, '回放')).toHaveCount(0);
  await list.getByText('往期12').scrollIntoViewIfNeeded();
  await list.getByText('往期19').scrollIntoViewIfNeeded();
  // The request for the second page must keep the state of the chosen tab.
  expect(phone.requests(listService).at(-1)).toEqual({ pageIndex: '2', pageSize: '15', state: '2' });

  // Without `device.live` the app counts as one that can't play streams. The list has to say so
  // itself, and the check below makes sure that it opened no window.
  await list.evaluate(() => Object.assign(device, { live: undefined }));
  await card(list, over).click();
  await phone.expectToast('应用暂未支持直播服务');
  expect(await phone.windows()).toEqual(['test']);
});

for (const [domain, address] of [
  ['live.test', 'http://live.test/brellive/7.flv'],
  ['http://live.test/', 'http://live.test/brellive/7.flv'],
  ['https://live.test', 'https://live.test/brellive/7.flv'],
]) {
  test(`a stream of ${domain} is played from its signed address`, async ({ phone }) => {
    // The wait begins before the page opens, because the request could otherwise go out unnoticed.
    const asked = phone.top.waitForRequest(/\.flv/);
    const live_info = { LIVE_ID: '7', setting: { PLAY_DOMAIN_NAME: domain, URL_SIGN_KEY: 'key' } };
    await phone.open('html/live/play', { params: { live_info } });
    const [base, signature] = (await asked).url().split('?');
    expect(base).toBe(address);
    // The 13 digits are the time in milliseconds, and the 32 characters are the MD5 sum in
    // hexadecimal.
    expect(signature).toMatch(/^auth_key=\d{13}-0-0-[0-9a-f]{32}$/);
    await phone.expectToast('打开失败');
    phone.backoffice.faults.splice(0);
  });
}

test('a stream whose line is dead is given up', async ({ phone }) => {
  // The handler neither answers nor aborts the request, so it hangs until the player itself gives
  // up.
  await phone.top.route(/\.flv/, () => undefined);
  const live_info = { LIVE_ID: '7701', setting: { PLAY_DOMAIN_NAME: 'live.test', URL_SIGN_KEY: 'key' } };
  const room = await phone.open('html/live/play', { params: { live_info } });
  await expect(room.locator('.notice')).toContainText('恢复后会自动播放', { timeout: 20_000 });
  await phone.expectToast('打开失败');
});
