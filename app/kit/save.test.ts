/*
 * Tries saving from real pages against a test server whose answers can be refused, emptied, held
 * back or lost. The tests follow one change through its whole course: whether it counts as saved,
 * what the user is told or asked, which lists load again, and whether the window may close
 * meanwhile. Requests are counted on the server's side, which shows when nothing was sent. Time
 * limits are reached by moving the clocks of frames, not by waiting.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../backoffice';
import { asked, expect, reply, tapBar, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/**
 * Makes a new `Response` for each request, because the body of one can be read only once.
 */
const body = (text: string) => () => new Response(text);
const refuse = () => Promise.reject(new Refusal('单据已审核'));
/**
 * Moves a frame's clock forward without making its timers run sooner. Each call wraps the one
 * before, so two calls with 4000 add up to 8000. Other frames keep their own clocks and must be
 * moved separately.
 */
const pass = (frame: Frame, milliseconds: number) =>
  frame.evaluate((time) => {
    const { now } = Date;
    Date.now = () => now() + time;
  }, milliseconds);

test('only a real answer is a success, in every call form', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  let tries = 0;
  // Every attempt carries another number, so none is the same change as an earlier one without an
  // answer; a repeated change would bring up a question that nobody answers here.
  const saves = (service: string) =>
    page.evaluate(async ([name, attempt]) => Boolean(await kit.save({ service: name, params: { attempt } })), [
      service,
      tries++,
    ] as const);
  // The names lead to the four ways of calling: `invoke`, `invokeV3Java`, `microservice` and
  // `invokeOld`, in this order.
  for (const service of ['trial.Save', 'miraTrialService.Save', 'mira-service-trial/save', 'BTRY']) {
    for (const reply of ['', 'null', 'false', '{}', '<html>']) {
      phone.answer(service, body(reply));
      expect(await saves(service), `${service} answers "${reply}"`).toBe(false);
    }
    phone.answer(service, refuse);
    expect(await saves(service), service).toBe(false);
    await expect(phone.top.getByText('单据已审核')).toBeVisible();
    phone.answer(service, () => undefined);
    expect(await saves(service), service).toBe(true);
  }
  await expect(page.getByRole('status')).toBeHidden();
});

test('a second tap sends nothing while the first is on its way, and a no sends nothing at all', async ({ phone }) => {
  phone.answer('trial.Save', () => undefined);
  const page = await phone.open('html/trial/kit');
  // Both saves start before either has an answer. Only the first may reach the server, so the
  // requests at the end hold just tap "1".
  await page.evaluate(() => Promise.all([1, 2].map((tap) => kit.save({ service: 'trial.Save', params: { tap } }))));
  // Not awaited yet: the save ends only after the question has been answered below.
  const asked = page.evaluate(() => kit.save({ service: 'trial.Save', confirm: '确定删除？' }));
  await reply(phone, '确定删除？', '取消');
  expect(await asked).toBeUndefined();
  expect(phone.requests('trial.Save')).toEqual([{ tap: '1' }]);
});

/** Opens a page that lists `titles` and can save, and below it the window of another such page. */
async function openTwo(phone: TestPhone, titles: string[]) {
  // The titles are read anew at each request, so a test that adds to the array changes what the
  // next loading shows.
  phone.answer('trial.List', () => titles.map((name) => ({ name })));
  const showList = () => void kit.list({ service: 'trial.List' });
  const opener = await phone.open('html/trial/kit', { title: '列表' });
  await opener.evaluate(showList);
  const page = await phone.opened('html/trial/kit', () =>
    opener.evaluate(() => core.VekApiUI.openWindow('base', 'editor', { title: '编辑', content: 'html/trial/kit' })),
  );
  await page.evaluate(showList);
  await expect(page.locator('.row')).toHaveCount(titles.length);
  return { opener, page };
}

test('who gets no answer is told so, sees what there is, and is asked before she sends the same again', async ({ phone }) => {
  const titles = ['一'];
  let isLost = true;
  // The title is stored before the answer is chosen, so with a 502 the change has been made and
  // only the answer is missing.
  phone.answer('trial.Save', (ask) => {
    titles.push(ask.text('title'));
    return isLost ? new Response('', { status: 502 }) : undefined;
  });
  const { opener, page } = await openTwo(phone, titles);
  const save = (frame: Frame, title: string) =>
    frame.evaluate(async (one) => Boolean(await kit.save({ service: 'trial.Save', params: { title: one } })), title);

  expect(await save(page, '二')).toBe(false);
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.row')).toHaveText(['一', '二']);
  isLost = false;
  const again = save(page, '二');
  await reply(phone, '可能已经成功', '取消');
  expect(await again).toBe(false);
  // Another title is another change and goes out without a question, although the doubt about "二"
  // remains.
  expect(await save(page, '三')).toBe(true);
  expect(titles).toEqual(['一', '二', '三']);

  await phone.back();
  await expect(opener.locator('.row')).toHaveText(titles);
  // The doubt holds across windows: the opener has never sent "二" itself and is asked all the
  // same.
  const anew = save(opener, '二');
  await reply(phone, '可能已经成功', '再次提交');
  expect(await anew).toBe(true);
  // A success has ended the doubt, so the same title now goes out unasked. That makes five: 一, 二,
  // 三, 二, 二.
  expect(await save(opener, '二')).toBe(true);
  expect(titles).toHaveLength(5);
});

test('a change that is found to have arrived goes on as after a success', async ({ phone }) => {
  const titles: string[] = [];
  phone.answer('trial.Save', (ask) => {
    titles.push(ask.text('title'));
    return new Response('');
  });
  // While this is false, the look-up gets an empty reply too, so the first save can't be settled
  // and ends as false.
  let canLookUp = false;
  const list = () => (canLookUp ? titles.map((name) => ({ name })) : new Response(''));
  const page = await phone.open('html/trial/kit');
  phone.answer('trial.List', list);
  const save = () =>
    page.evaluate(async () => {
      const lookUp = { service: 'trial.List', params: {}, proof: '二' };
      return Boolean(await kit.save({ service: 'trial.Save', params: { title: '二' }, done: '保存成功', lookUp }));
    });
  expect(await save()).toBe(false);
  canLookUp = true;
  expect(await save()).toBe(true);
  await phone.expectToast('保存成功');
  // The second save found "二" in the list and sent nothing; a second request would have added the
  // title again.
  expect(titles).toEqual(['二']);
});

test('after a refusal the page and its opener show what has changed, but for what somebody types', async ({ phone }) => {
  const titles = ['一'];
  const { opener, page } = await openTwo(phone, titles);
  await page.evaluate(() => {
    // Adds a record with an input to the page that already has a list, so that one refusal
    // concerns both.
    core.$('<div class="record">').appendTo(document.body);
    core.$('<template id="record"><input id="typed"></template>').appendTo(document.body);
    kit.record({ service: 'trial.List' });
  });
  await page.locator('#typed').fill('还没写完');
  phone.answer('trial.Save', refuse);
  // Stands for a change made by somebody else: the refused save adds nothing itself.
  titles.push('二');
  await page.evaluate(() => kit.save({ service: 'trial.Save' }));
  await phone.expectToast('单据已审核');
  await expect(page.locator('.row')).toHaveText(titles);
  // Loading the record again would have drawn a new, empty input.
  await expect(page.locator('#typed')).toHaveValue('还没写完');
  await phone.back();
  await expect(opener.locator('.row')).toHaveText(titles);
});

test('a window stays open while one of its pages saves, and one that closes after all tells its opener', async ({ phone }) => {
  const titles = ['一'];
  const { opener, page } = await openTwo(phone, titles);
  const tab = await phone.opened('html/trial/kit', () =>
    page.evaluate(() => core.VekApiUI.openPages({ url: ['html/trial/kit'] })),
  );
  const release = phone.hold('trial.Save', undefined, () => undefined);
  // Not awaited, as the answer is held back. Closing the window takes the frame away and makes the
  // call fail, which is expected here.
  const save = (title: string) =>
    void tab.evaluate((one) => kit.save({ service: 'trial.Save', params: { title: one } }), title).catch(() => {});
  save('二');
  // Going back earlier could come before the save has begun, and nothing would hold the window.
  await expect.poll(() => phone.requests('trial.Save')).toHaveLength(1);
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  expect(await phone.windows()).toContain('editor');
  titles.push('二');
  // Closes the window directly instead of going back, which has just been refused. The opener must
  // load its list even so.
  await opener.evaluate(() => device.windows.close('editor'));
  await expect(opener.locator('.row')).toHaveText(titles);

  // The first change has had no answer yet, so it may have been made: the user is asked.
  const anew = opener.evaluate(() => kit.save({ service: 'trial.Save', params: { title: '二' } }));
  await reply(phone, '可能已经成功', '取消');
  await anew;
  expect(phone.requests('trial.Save')).toHaveLength(1);
  release();
});

test('a window whose answer never comes lets the person go, but waits for a form and the record of a call', async ({ phone }) => {
  const { page } = await openTwo(phone, ['一']);
  const shell = await phone.page('base');
  // Starts a save whose answer is held back, lets five seconds pass on the shell's clock and goes
  // back. The caller then checks whether the window stayed, and releases the answer.
  const begin = async (kind: 'record' | 'form' | 'small change') => {
    const release = phone.hold('trial.Save', undefined, kind === 'form' ? refuse : () => undefined);
    // Requests add up over the three rounds, so each round waits for one more than before.
    const before = phone.requests('trial.Save').length;
    const saved = page.evaluate((one) => {
      // Only data can be handed into the page, so the kind goes in as a word and the function is
      // made there.
      const retry = one === 'record' ? () => '重试？' : undefined;
      return kit.save({ service: 'trial.Save', close: one === 'form', retry });
    }, kind);
    await expect.poll(() => phone.requests('trial.Save')).toHaveLength(before + 1);
    await pass(shell, 5000);
    await phone.back();
    return { saved: saved.catch(() => {}), release };
  };
  const record = await begin('record');
  await phone.expectToast('正在提交，请稍候');
  expect(await phone.windows()).toContain('editor');
  record.release();
  await record.saved;

  const form = await begin('form');
  await phone.expectToast('正在提交，请稍候');
  // The answer is a refusal, so the form stays open although it was to close after saving.
  form.release();
  await phone.expectToast('单据已审核');
  expect(await phone.windows()).toContain('editor');
  await form.saved;

  const { release } = await begin('small change');
  await expect.poll(() => phone.windows()).not.toContain('editor');
  release();
});

test('a change that was left behind in a pop-up holds up nobody later', async ({ phone }) => {
  const { page } = await openTwo(phone, ['一']);
  const popUp = await phone.opened('html/trial/kit', () =>
    page.evaluate(() => void core.VekApiUI.ask({ url: 'html/trial/kit' })),
  );
  const release = phone.hold('trial.Save', undefined, () => undefined);
  void popUp.evaluate(() => kit.save({ service: 'trial.Save' })).catch(() => {});
  await expect.poll(() => phone.requests('trial.Save')).toHaveLength(1);
  // Closing is put off for a moment, so that this call can return before its own frame is gone.
  await popUp.evaluate(() => void setTimeout(() => device.windows.closeFrame()));
  await expect.poll(() => popUp.isDetached()).toBe(true);
  for (const frame of [page, await phone.page('base')]) await pass(frame, 5000);
  phone.answer('trial.Other', () => undefined);
  // A new change in the page below ends normally. If the one left in the pop-up still counted, the
  // window would refuse to close.
  await page.evaluate(() => kit.save({ service: 'trial.Other' }));
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('editor');
  release();
});

test('on a slow line a window waits for a change of several requests, on a dead one not', async ({ phone }) => {
  const { page } = await openTwo(phone, ['一']);
  const shell = await phone.page('base');
  const releases = [1, 2].map((step) => phone.hold(`trial.Step${step}`, undefined, () => undefined));
  const leaving = page.evaluate(async () => {
    const steps = async () => {
      for (const service of ['trial.Step1', 'trial.Step2']) await kit.request(service);
    };
    await kit.whileAlive(kit.keepOpen(steps));
  });
  // Waits until the step's request has arrived, then moves the clocks of both the page and the
  // shell, as the two must agree on the time.
  const passIn = async (step: number, milliseconds: number) => {
    await expect.poll(() => phone.requests(`trial.Step${step}`)).toHaveLength(1);
    for (const frame of [page, shell]) await pass(frame, milliseconds);
  };
  await passIn(1, 4000);
  releases[0]!();
  await passIn(2, 4000);
  // Eight seconds have passed since the start but only four since the first answer, so the window
  // still waits.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  await passIn(2, 1000);
  // Five seconds without an answer end the waiting, though the second step is still held back.
  await leaving;
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('editor');
  releases[1]!();
});

test('an attempt without a connection takes away no doubt about the one before', async ({ phone }) => {
  // The request arrives at the server and only its answer is lost, so the change may have been
  // made.
  phone.lose('trial.Save', 'answer');
  const page = await phone.open('html/trial/kit');
  const save = () => page.evaluate(() => kit.save({ service: 'trial.Save' }));
  await save();
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.network('lost');
  const offline = save();
  await reply(phone, '可能已经成功', '再次提交');
  await offline;
  await phone.network('good');
  // The attempt without a connection surely sent nothing, but the first one remains in doubt, so
  // the question must come again.
  const again = save();
  await reply(phone, '可能已经成功', '取消');
  await again;
  expect(phone.requests('trial.Save')).toHaveLength(1);
});

test('who is asked to retry hears of a doubt about the try before', async ({ phone }) => {
  phone.lose('trial.Save', 'answer');
  const page = await phone.open('html/trial/kit');
  const saved = page.evaluate(() => {
    let tries = 0;
    // The number shows which try the question follows, and the words whether a doubt was reported.
    const retry = ({ unanswered }: { unanswered?: unknown }) => ({
      msg: `${++tries}：${unanswered ? '可能已发送' : '没有发送'}`,
    });
    return kit.save({ service: 'trial.Save', retry });
  });
  await asked(phone, '1：可能已发送');
  // The second try can't send anything, yet its question must still say "可能已发送" because of the
  // first.
  await phone.network('lost');
  await reply(phone, '1：可能已发送', '确定');
  await reply(phone, '2：可能已发送', '取消');
  expect(await saved).toBeUndefined();
});

for (const [address, service] of [
  ['html/vip/choose_sms_add', 'keloBrelService.vipMaintain.SaveVipMaintainTemplateService'],
  ['html/main/tmpl_sms_add', 'MiraBrelService.Message.SaveMessageTemplateService'],
]) {
  test(`${address} keeps what was typed after an empty reply`, async ({ phone }) => {
    // An empty reply is no success, so the page must neither close nor clear its fields.
    phone.answer(service, body(''));
    const page = await phone.open(address, { title: '模版', params: { footer_file: 'html/templates/foot_commit_btn' } });
    await page.locator('#title').fill('新品');
    await page.locator('#content').fill('到店了');
    await tapBar(phone);
    await phone.expectToast('没有收到答复，可能已经成功');
    await expect(page.locator('#content')).toHaveValue('到店了');
  });
}
