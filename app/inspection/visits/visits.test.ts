/*
 * Drives the pages of a visit as an inspector would, from the list of stores to the log, and
 * checks both what they show and which requests leave the phone. `phone.opened` returns the page
 * that an action opens, so a test can hold several windows at once and look back at an earlier
 * one. `lose`, `refuse` and `answer` change how a service responds, and have to be called before
 * the tap that sends the request.
 */
import { addPhoto, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { inspectorId as user_id } from '../fixture';

const user = 'supervisor';
const services = 'com.kelo.app.brelservice';
const evaluate = `${services}.VqAddCkDepotEvaluateService`;
const stop = `${services}.VqStopCkDepotService`;
const list = 'html/depot/inspection(old)';

/** Opens the list of stores in the window to which the pages of a visit report. */
async function openStores(phone: TestPhone) {
  await phone.open('html/trial/hello', { user });
  // The inner function runs in the browser, where the constant `list` doesn't exist, so the
  // address is handed over as its argument.
  return phone.opened(list, () =>
    phone.top.evaluate(
      (content) =>
        window.phone!.open({ name: 'depot_inspect', url: 'widget://base.html', params: { title: '巡店管理', content } }),
      `widget://${list}.html`,
    ),
  );
}

test('a visit begins in the log, takes several evaluations, and ends with the last', async ({ phone }) => {
  const stores = await openStores(phone);
  const store = stores.locator('.row', { hasText: '绍兴柯桥店' });
  const log = await phone.opened('html/depot/inspection_history', () => store.click());
  await expect(log.getByText('暂无数据')).toBeVisible();
  const groups = await phone.opened('html/depot/inspection_template', () => log.getByText('开始巡店').click());
  // The log is still open behind the groups, and must not offer to begin a second visit.
  await expect(log.getByText('开始巡店')).toBeDisabled();
  await expect(store.getByText('巡店中')).toBeAttached();
  const items = await phone.opened('html/depot/inspection_detail', () => groups.getByText('服务流程').click());

  const plain = await phone.opened('html/depot/inspection_commit', () => items.getByText('收银与送客').click());
  await expect(plain.locator('.media')).toBeHidden();
  // Without a score nothing may be sent: the first request recorded below is already the one with
  // the score 6.
  await plain.getByText('提交并继续').click();
  await phone.expectToast('请先评分');
  await plain.locator('.scores > [val="6"]').click();
  await tapAgain(plain.getByText('提交并继续'));
  await expect.poll(() => phone.windows()).not.toContain('inspection_commit');
  expect(phone.requests(evaluate)[0]).toEqual({
    address: expect.stringContaining('杭州市'),
    content: '',
    score: '6',
    depot_id: '107',
    group_id: '952',
    groupInfo_id: '966',
  });

  const last = await phone.opened('html/depot/inspection_commit', () => items.getByText('试衣服务').click());
  await last.locator('.scores > [val="9"]').click();
  await last.locator('textarea').fill('主动递送尺码');
  for (let count = 0; count < 3; count++) await addPhoto(phone, last.locator('.photo-box'));
  let uploads = 0;
  // Counts the uploads and loses the second. Of the three photos the first and the third arrive.
  phone.lose('UploadFile', () => (++uploads === 2 ? 'request' : undefined));
  const mend = phone.refuse(stop, '');
  const end = last.getByText('提交并结束巡店');
  await end.click();
  await reply(phone, '您确定提交并结束本次巡店？', '取消');
  // Uploading starts after the user has confirmed, so a cancelled question leaves no photos on the
  // server.
  expect(uploads).toBe(0);
  await tapAgain(end);
  await reply(phone, '您确定提交并结束本次巡店？');
  await reply(phone, '有图片或视频上传失败，是否继续提交？');
  await phone.expectToast('结束巡店失败');
  // Skips the request of the first evaluation.
  const [, sent] = phone.requests(evaluate);
  // The photos that arrived are numbered without a gap: the third takes the number 2.
  expect(Object.keys(sent!).filter((key) => key.startsWith('picPath_'))).toEqual(['picPath_1', 'picPath_2']);
  // Changes would no longer reach the server.
  await expect(last.locator('textarea')).toBeDisabled();
  await expect(last.locator('.photo-add').first()).toBeHidden();
  mend();
  await tapAgain(end);
  const ended = await phone.opened('html/depot/inspection_history', () => reply(phone, '您确定提交并结束本次巡店？'));
  // Two evaluations and two stops: the second attempt repeats just the stop that was refused. A
  // third evaluation here would be a duplicate, as the second had already been sent.
  expect(phone.requests(evaluate)).toHaveLength(2);
  expect(phone.requests(stop)).toEqual([{ depot_id: '107' }, { depot_id: '107' }]);
  // The windows of the groups, the items and the form are gone, and a single log is left above the
  // list.
  await expect.poll(() => phone.windows()).toEqual(['test', 'depot_inspect', 'inspection_history']);
  await expect(ended.getByText('开始巡店')).toBeEnabled();
  const found = ended.locator('.visit-items .row');
  // Three photos were added, but the log counts the two that were uploaded.
  await expect(found).toHaveText([/收银与送客\s*6分/, /试衣服务\s*良好\s*主动递送尺码\s*2张图片\s*9分/]);
  const detail = await phone.opened('html/depot/inspection_history_detail', () => found.last().click());
  await expect(detail.getByText('主动递送尺码')).toBeVisible();
  // For two photos `columnsFor` finds 2 % 3 = 2 and an even count, hence col2.
  await expect(detail.locator('.pictures > .col2 > .photo')).toHaveCount(2);
  // The list was open all the time and has to take up the end of the visit by itself.
  await expect(stores.locator('.row', { hasText: '绍兴柯桥店' })).toContainText('上次巡店 今天');
});

test('an evaluation that is sent at once still says where the inspector is, if her phone finds out', async ({ phone }) => {
  // Installed before the pages open, so that their timers run on this clock and `fastForward` can
  // end a wait below.
  await phone.top.clock.install();
  const stores = await openStores(phone);
  await stores.locator('.row', { hasText: '杭州滨江店' }).click();
  const groups = await phone.opened('html/depot/inspection_template', () =>
    phone.top.getByRole('button', { name: '继续巡店' }).click(),
  );
  const items = await phone.opened('html/depot/inspection_detail', () => groups.getByText('服务流程').click());
  await phone.top.evaluate(() => {
    const { connect } = window.phone!;
    // Frames that connect from now on get a phone that knows its position no sooner than the event
    // `found`. The promise is made anew for each connection, so the event sent for the first form
    // doesn't help the second.
    window.phone!.connect = (frame) => {
      const { location, ...device } = connect(frame)!;
      const found = new Promise((resolve) => addEventListener('found', resolve));
      return { ...device, location: { ...location, position: () => found.then(location.position) } };
    };
  });
  const evaluateItem = async (name: string, meanwhile: () => Promise<unknown>) => {
    const page = await phone.opened('html/depot/inspection_commit', () => tapAgain(items.getByText(name)));
    await page.locator('.scores > [val="6"]').click();
    await expect(page.locator('.address')).toHaveText('正在定位…');
    await page.getByText('提交并继续').click();
    // The form has been sent but is still waiting for the position; `meanwhile` brings the wait to
    // its end, and then the window closes.
    await meanwhile();
    await expect.poll(() => phone.windows()).not.toContain('inspection_commit');
  };
  await evaluateItem('收银与送客', () => phone.top.evaluate(() => dispatchEvent(new Event('found'))));
  // This time no event comes. After 30 seconds the form must have given up waiting and sent the
  // evaluation all the same.
  await evaluateItem('试衣服务', () => phone.top.clock.fastForward(30_000));
  expect(phone.requests(evaluate)).toMatchObject([{ address: expect.stringContaining('杭州市') }, { address: '' }]);
});

test('who doesn’t hear whether a visit has begun goes on from the list of stores', async ({ phone }) => {
  const stores = await openStores(phone);
  const store = stores.locator('.row', { hasText: '绍兴柯桥店' });
  const log = await phone.opened('html/depot/inspection_history', () => store.click());
  // The request arrives and the visit begins, but the answer is lost; with 'request' the server
  // would never have heard of it.
  phone.lose(`${services}.VqStartCkDepotService`, 'answer');
  await log.getByText('开始巡店').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  // As the outcome is unknown, the log closes and no groups open. The list then shows what the
  // server really holds.
  await expect.poll(() => phone.windows()).toEqual(['test', 'depot_inspect']);
  await expect(store.getByText('巡店中')).toBeVisible();
});

test('only its button ends a visit that is under way', async ({ phone }) => {
  const stores = await openStores(phone);
  const store = stores.locator('.row', { hasText: '杭州滨江店' });
  const question = phone.top.getByText('该店铺正在巡店中，是否继续巡店？');
  await store.click();
  await expect(question).toBeVisible();
  // Going back dismisses the question, which must not count as choosing to end the visit.
  await phone.back();
  await expect(question).toBeHidden();
  expect(phone.requests(stop)).toEqual([]);
  await tapAgain(store);
  await phone.opened('html/depot/inspection_template', () => phone.top.getByRole('button', { name: '继续巡店' }).click());
  // Leaving the groups doesn't end the visit either, so the next tap on the store asks again.
  await phone.back();
  await tapAgain(store);
  const log = await phone.opened('html/depot/inspection_history', () =>
    phone.top.getByRole('button', { name: '结束巡店' }).click(),
  );
  await expect(log.getByText('开始巡店')).toBeEnabled();
  await expect(store.getByText('巡店中')).toHaveCount(0);
});

test('stores tell how long ago they were seen, and are searched on the phone', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2024-06-20T09:00:00+08:00'));
  // Days are counted by the calendar: from 06-05 23:59 to 06-20 09:00 fewer than 15 times 24 hours
  // pass, yet it says 15. At 16 days the distance is left out, and a day of another year is
  // written with its year. Times may come as text or as milliseconds.
  const cases: [time: unknown, words: string][] = [
    ['2024-06-20 08:00:00', '上次巡店 今天'],
    ['2024-06-05 23:59:00', '上次巡店 06-05 距今15天'],
    ['2024-06-04 00:00:00', '上次巡店 06-04'],
    [Date.parse('2023-12-31T12:00:00+08:00'), '上次巡店 2023-12-31'],
    ['', ''],
  ];
  phone.answer(`${services}.VqQueryUserDepotService`, () =>
    cases.map(([lastCkDepotDate], at) => ({
      department_id: `7${at}`,
      department_name: `门店${'甲乙丙丁戊'[at]}`,
      lastCkDepotDate,
    })),
  );
  const page = await phone.open(list, { user, title: '巡店管理' });
  for (const [at, [, words]] of cases.entries()) {
    await expect(page.locator('.row').nth(at).locator('.row-line').last()).toHaveText(words);
  }
  const search = async (key: string, found: number) => {
    await typeIn(page.locator('.ipt'), key);
    // Rows that don't match are hidden but stay in the page, so the visible ones are counted.
    await expect(page.locator('.row').filter({ visible: true })).toHaveCount(found);
  };
  await search(' 乙 ', 1);
  // Matches the id of the fourth store, whose name has no digits.
  await search('73', 1);
  await search('没有', 0);
  await expect(page.getByText('没有符合的店铺')).toBeVisible();
  await search('', 5);
  // The five searches sent no further request: all stores were loaded at once.
  expect(phone.requests(`${services}.VqQueryUserDepotService`)).toEqual([{ user_id, pageindex: '1', pagesize: '1000' }]);
});

test('the log leaves out visits of others and those without evaluations', async ({ phone }) => {
  const one = { evaluate_id: 1, name: '橱窗', score: '6.5', picPath: 'a.svg', videoPath: 'b.mp4' };
  // The first visit has another user's id and the second no evaluations. The third names no user
  // and is kept as the inspector's own.
  phone.answer(`${services}.VqQueryCkDepotLogService`, () => ({
    data: [
      { user_id: '1', end_date: '2024-05-02', evaluateList: [one] },
      { user_id, end_date: '2024-05-03', evaluateList: [] },
      { end_date: '2024-10-09', evaluateList: [one, { ...one, score: 6, picPath: ['a.svg', 'b.svg', 'c.svg'] }] },
    ],
    total: 3,
  }));
  const params = { depot_info: { department_id: '101', department_name: '杭州湖滨路店' } };
  const page = await phone.open('html/depot/inspection_history', { user, title: '巡店记录', params });
  await expect(page.locator('.visit')).toHaveCount(1);
  await expect(page.locator('.visit-day')).toHaveText(/09\s*十月/);
  // The second pattern leaves no room for a mark between the name and the photos: 6.5 counts as
  // good, 6 doesn't. `picPath` may be one path or a list of them.
  await expect(page.locator('.visit-items .row')).toHaveText([/橱窗\s*良好/, /橱窗\s*3张图片\s*视频/]);
});
