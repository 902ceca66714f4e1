/*
 * Plays an inspector's store visit on a test phone against a test back office, and checks what the
 * pages show, which requests went out and what the database holds. Most scenarios first cut the
 * plan down to three items, then open the visit from the home page and rate items by their visible
 * names. Faults are set on the phone by service name: a request or its answer gets lost, a call is
 * refused or held, or a handler is replaced. The request log runs on through a whole test, so its
 * counts also prove that something was not sent or not sent twice.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { findService, Refusal } from '../../../backoffice/server/service';
import { addPhoto, asked, choose, expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { content, createReport, inspection, inspectorId, saveItem } from '../fixture';
import { scoresUpTo } from './_scores';

const user = 'supervisor';
/**
 * The name is matched as a part of the item's text, so '橱窗灯光' finds '橱窗灯光全部点亮'. It has to fit one
 * item only, because Playwright refuses to click a locator that matches several.
 */
const row = (page: Frame, name: string) => page.locator('.ch-type-item', { hasText: name });

/** Leaves the plan only three items, which the test can rate quickly. */
function shorten(phone: TestPhone): void {
  const { db } = phone.backoffice;
  // The three items have full scores of 10, 10 and 5, which is where the 25 in the expected totals
  // comes from. This has to run before the visit is opened, as the page works with the items that
  // it has read.
  db.inspectionItems = db.inspectionItems.filter(({ id }) => ['6101', '6102', '6105'].includes(id));
}

/**
 * Takes the inspector's own way from the home page through the choice of a plan. A test that
 * leaves the visit or restarts the app calls this again and must go on with the new frame, as the
 * old one is gone.
 */
async function openVisit(phone: TestPhone): Promise<Frame> {
  const home = await phone.open('html/check_depot/colligation', { user, title: '巡店管理' });
  await home.locator('.store', { hasText: '湖滨路店' }).getByText('计划巡店').click();
  await choose(phone, '门店日常巡检');
  return phone.page('html/check_depot/colligation_plan');
}

async function rate(page: Frame, name: string, score: number): Promise<void> {
  const item = row(page, name);
  // Opens the item only if its scores are hidden, so that a second rating doesn't click the row of
  // an open item again.
  if (!(await item.locator('.scores').isVisible())) await item.locator('.row').first().click();
  await item.locator(`.scores > [val="${score}"]`).click();
  // Waits until the page marks the item as rated. The first scenario reads the save request
  // straight after this, without polling, so the wait must not be dropped.
  await expect(item).toHaveAttribute('check', '1');
}

test('scores rise by their step and end with the full score', () => {
  // With 10 and 3 the steps reach 9, and the full score follows as a last, shorter step. In
  // floating point 0.1 + 0.2 is slightly more than 0.3, yet exactly 0.3 is expected. A step of
  // zero or less leaves only nothing and the full score, and a full score of 0 appears once, not
  // twice.
  const cases: [full: number, step: number, scores: number[]][] = [
    [10, 2, [0, 2, 4, 6, 8, 10]],
    [10, 3, [0, 3, 6, 9, 10]],
    [0.3, 0.1, [0, 0.1, 0.2, 0.3]],
    [10, 0, [0, 10]],
    [10, -1, [0, 10]],
    [0, 2, [0]],
  ];
  for (const [full, step, scores] of cases) expect(scoresUpTo(full, step)).toEqual(scores);
});

test('an inspector checks in, rates a store and leaves it a task, which her calendar, the history and the report show', async ({
  phone,
}) => {
  shorten(phone);
  const page = await openVisit(phone);
  await expect(page.locator('.plan-name')).toHaveText('巡店计划：门店日常巡检');
  await expect(page.locator('.visit-head')).toContainText('湖滨路店（0571-87010233）');
  await page.locator('.visit-clock').click();
  const clock = await phone.page('html/check_depot/attendance');
  // The server receives the sign but its answer gets lost. The button must show the time all the
  // same, without a second tap.
  phone.lose(`${inspection}.SignInOrOutService`, 'answer');
  // Object.entries keeps the order in which these keys are written, so the arrival is signed
  // before the departure.
  for (const [name, type] of Object.entries({ 到店: '0', 离店: '1' })) {
    await clock.getByRole('button', { name }).click();
    await reply(phone, '确定打卡?');
    await expect(clock.getByRole('button', { name })).toHaveText(/\d\d:\d\d/);
    expect(phone.requests(`${inspection}.SignInOrOutService`).at(-1)).toMatchObject({ type });
  }
  await phone.back();
  await expect(page.locator('.visit-times')).toHaveText(/到店：\d\d:\d\d\s+离店：\d\d:\d\d/);

  await rate(page, '橱窗灯光', 8);
  // The whole list is compared, so one tap on a score must lead to exactly one save. The visit's
  // own report is the last one in the database by now, which gives the expected id.
  expect(phone.requests(saveItem)).toEqual([
    {
      report_id: phone.backoffice.db.inspectionReports.at(-1)!.id,
      plan_detail_id: '6101',
      type_name: '陈列',
      item_name: '橱窗灯光全部点亮',
      item_remark: '检查标准：1. 射灯对准模特\n2. 无坏灯、无频闪',
      total_score: '10',
      score: '8',
      remark: '',
      upload_img: '0',
      result: '1',
      is_score: '1',
      imgs: '',
      video_url: '',
    },
  ]);
  // Two of three items are rated now. The report has to be refused, and the page must open the
  // missing item and scroll to it, though nobody has touched that item yet.
  await rate(page, '模特着当季', 4);
  await page.getByText('生成报告').click();
  await phone.expectToast('存在未检查项，不允许生成报告');
  await expect(row(page, '地面与镜面').locator('.scores')).toBeInViewport();
  // The question about a task stays hidden until an item is marked for mending, which happens in
  // the next steps.
  await expect(page.getByText('是否推送整改任务：')).toBeHidden();
  await row(page, '模特着当季').getByText('其它评价').click();
  await row(page, '模特着当季').getByText('待整改', { exact: true }).click();
  await row(page, '模特着当季').getByLabel('评价').fill('两个模特没有换装');
  await rate(page, '地面与镜面', 5);
  // 8 + 4 + 5 makes 17, out of 10 + 10 + 5.
  await expect(page.locator('.report-counts')).toHaveText('检查项：3/3项巡店结果：17/25分');
  await expect(row(page, '模特着当季').locator('.row-line').first()).toHaveText('4/10分，得分率40%');

  // The deadline belongs to the task: it can't be chosen before the task is wanted, and once the
  // task is wanted the report doesn't go out without it.
  await page.locator('.deadline').click();
  await phone.expectToast('无需选择整改时间');
  await page.locator('.task-line').getByText('是', { exact: true }).click();
  await page.getByText('生成报告').click();
  await phone.expectToast('请选择整改完成时间');
  await page.locator('.deadline').click();
  const dates = await phone.page('html/UI/datechoose_pop');
  // A deadline may lie beyond the end of the year.
  const years = dates.getByRole('listbox', { name: '年' });
  // Takes the year from the test's own day and not from a fixed number, so that the scenario holds
  // in any year.
  const year = Number(day().slice(0, 4)) + 1;
  await years.press('ArrowDown');
  await expect(years.locator('[aria-selected="true"]')).toContainText(String(year));
  await dates.getByText('确定').click();
  // The year after a leap year has no 29 February, so from 2028-02-29 the expected deadline is
  // 2029-02-28. On other days only the year changes.
  const deadline = `${year}${day().slice(4).replace('02-29', '02-28')}`;
  await expect(page.locator('.deadline')).toContainText(deadline);
  await page.getByText('生成报告').click();
  await reply(phone, '是否确定提交报告');
  await phone.expectToast('生成报告成功');
  // An array is also compared by its length, so this shows that the two attempts refused above
  // sent no report.
  expect(phone.requests(createReport)).toMatchObject([
    { is_rech: '1', rech_finish_date: deadline, total_score: '25', score: '17', state: '1' },
  ]);
  // The store's manager gets a notification.
  expect(phone.backoffice.db.notifications.at(-1)).toMatchObject({ userId: '3002', kind: '10006' });

  const home = await phone.open('html/check_depot/colligation', { user, title: '巡店管理' });
  await home.getByText('巡店记录').click();
  const visited = home.locator('.records .row', { hasText: '湖滨路店' });
  // 17 of 25 points are 68%. The dash stands where a score from a second check would be.
  await expect(visited).toContainText('得分17/25，复核得分-，得分率68%');
  const report = await phone.opened('html/check_depot/report', () => visited.click());
  await expect(report.locator('.record')).toContainText(`1（已生成整改任务）`);
  await expect(report.locator('.record')).toContainText(/\d\d:\d\d到店 \d\d:\d\d离店/);
  const failed = row(report, '模特着当季');
  await expect(failed.locator('.tag')).toHaveText('待整改');
  await failed.locator('.row').first().click();
  await expect(failed.locator('.finding')).toContainText('两个模特没有换装');

  const params = { department_id: '101' };
  // The history is opened directly with nothing but the store's id, so it has to find the visit by
  // itself.
  const history = await phone.open('html/check_depot/colligation_history', { user, title: '巡店历史', params });
  await expect(history.locator('.history').first()).toContainText(/门店日常巡检\s*待整改/);
  await expect(history.locator('.report-figures').first()).toHaveText('3/3检查项17/25巡店结果-复核得分68%得分率');
});

test('a draft comes back with its scores, and taking the visit back empties it', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  await rate(page, '橱窗灯光', 6);
  await phone.back();
  await reply(phone, '数据未保存，是否返回？', '暂存草稿');
  // Declining the second question must leave the visit open, as the next step taps a button on the
  // same page.
  await reply(phone, '本次巡店检查未完成，确定暂存为草稿？', '取消');
  await page.getByText('暂存草稿').click();
  await reply(phone, '本次巡店检查未完成，确定暂存为草稿？');
  await phone.expectToast('生成报告成功');
  // One request in total: the draft that was declined first sent nothing. A draft goes out in
  // state '0', without a task or a deadline.
  expect(phone.requests(createReport)).toMatchObject([{ state: '0', is_rech: '0', rech_finish_date: '' }]);

  // The first frame closed with the draft. The new one must get the 6 points back from what was
  // stored.
  page = await openVisit(phone);
  await expect(row(page, '橱窗灯光')).toContainText(/已评\s*6\/10分/);
  await page.getByText('取消巡店').click();
  await reply(phone, '确定要取消巡店吗？');
  await phone.expectToast('取消巡店成功');
  await expect(row(page, '橱窗灯光')).toContainText('-/10分');
  await expect(row(page, '橱窗灯光')).toHaveAttribute('check', '0');

  await rate(page, '橱窗灯光', 6);
  // This time the ratings are deleted on the server, but the page gets no answer. It can't tell
  // success from failure and has to show what is really stored.
  phone.lose('mira-service-mobile/api/mobile/checkdepot/delete/report/item', 'answer');
  await tapAgain(page.getByText('取消巡店'));
  await reply(phone, '确定要取消巡店吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(row(page, '橱窗灯光')).toHaveAttribute('check', '0');
  // An empty item on the page would not prove the deletion, so the database is asked as well.
  expect(phone.backoffice.db.itemResults.some(({ reportId }) => Number(reportId) > 900000)).toBe(false);
});

test('an item that only got a remark stays unrated, also after the visit was put aside', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  await rate(page, '橱窗灯光', 10);
  await rate(page, '地面与镜面', 5);
  // A function and not a constant, because page is assigned anew below and the locator has to
  // follow the current frame.
  const item = () => row(page, '模特着当季');
  await item().locator('.row').first().click();
  await item().getByText('其它评价').click();
  await item().getByLabel('评价').fill('明天换装');
  // Leaving the field is what saves the remark. The third save, after the two ratings, is awaited
  // so that the draft doesn't overtake it.
  await item().getByLabel('评价').blur();
  await expect.poll(() => phone.requests(saveItem)).toHaveLength(3);
  await page.getByText('暂存草稿').click();
  await reply(phone, '本次巡店检查未完成，确定暂存为草稿？');
  await phone.expectToast('生成报告成功');

  page = await openVisit(phone);
  await expect(item().locator('.row-line').first()).toHaveText('-/10分');
  await expect(item()).toHaveAttribute('check', '0');
  // The stored remark brings a result for this item back, but the item must not count as rated: 2
  // of 3.
  await expect(page.locator('.count')).toHaveText('检查项：2/3项');
  await page.getByText('生成报告').click();
  await phone.expectToast('存在未检查项，不允许生成报告');
  // Zero is a real rating and completes the visit, unlike no score at all. The sum stays 10 + 5 +
  // 0 = 15.
  await rate(page, '模特着当季', 0);
  await tapAgain(page.getByText('生成报告'));
  // Nobody signed in or out during this visit, so the page asks this question in place of the
  // plain one.
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await expect.poll(() => phone.requests(createReport).at(-1)).toMatchObject({ state: '1', score: '15' });
});

test('on the way back the ratings go only after a second question, and the back key decides nothing', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  await rate(page, '橱窗灯光', 6);
  const clearing = 'mira-service-mobile/api/mobile/checkdepot/delete/report/item';
  // Goes back and hands over the question that must appear. Being asked again also proves that the
  // visit was still open after the previous round.
  const leave = async () => {
    await phone.back();
    return asked(phone, '数据未保存，是否返回？');
  };
  const question = await leave();
  await expect(question.locator('.surebtn')).toHaveText('清空并返回');
  // The back key closes the question without choosing a button, so neither the page nor the
  // ratings may go.
  await phone.back();
  await expect.poll(() => question.isDetached()).toBe(true);
  // The page hears a moment later that nothing was chosen.
  await phone.top.waitForTimeout(300);
  await leave();
  await reply(phone, '数据未保存，是否返回？', '清空并返回');
  // Declining the second question keeps everything, which the empty list of clearing requests
  // confirms. Only the round after it sends one.
  await reply(phone, '确定清空吗？', '再想想');
  expect(phone.requests(clearing)).toEqual([]);
  await leave();
  await reply(phone, '数据未保存，是否返回？', '清空并返回');
  await reply(phone, '确定清空吗？');
  await expect.poll(() => page.isDetached()).toBe(true);
  expect(phone.requests(clearing)).toHaveLength(1);
});

test('an item can be left out of the score, and then leaves the store no task', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  const item = row(page, '橱窗灯光');
  await rate(page, '橱窗灯光', 4);
  await item.getByText('其它评价').click();
  await item.getByText('待整改', { exact: true }).click();
  await expect(page.getByText('是否推送整改任务：')).toBeVisible();
  // An item left out of the score takes its mark for mending out of play, so the question about a
  // task disappears again.
  await item.getByText('不参与评分').click();
  await expect(page.getByText('是否推送整改任务：')).toBeHidden();
  for (const part of ['.scores', '.others']) await expect(item.locator(part)).toBeHidden();
  await expect(item.locator('.row-line').first()).toHaveText('-/10分');
  // The item shows no points but still counts as dealt with, so it wouldn't hold up the report.
  await expect(item).toHaveAttribute('check', '1');
  // Taking the item back into the score restores the 4 points that were chosen before; they must
  // not be lost while it is left out.
  await tapAgain(item.getByText('不参与评分'));
  for (const part of ['.scores', '.others']) await expect(item.locator(part)).toBeVisible();
  await expect(item.locator('.row-line').first()).toHaveText('4/10分，得分率40%');
  // Four saves in order: the score, the mark for mending, leaving the item out and taking it back
  // in.
  expect(phone.requests(saveItem).map(({ is_score }) => is_score)).toEqual(['1', '1', '0', '1']);
});

test('an item that the server refuses keeps only itself and the report back, and says why', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  for (const [name, score] of Object.entries({ 橱窗灯光: 10, 模特着当季: 10, 地面与镜面: 5 })) await rate(page, name, score);
  let isRefused = true;
  // Refuses one item and passes the others on to the regular handler. The flag is read at each
  // call, so clearing it later in the test lets the same item through.
  phone.answer(saveItem, (ask) => {
    if (isRefused && ask.text('plan_detail_id') === '6101') throw new Refusal('该检查项已停用');
    return findService(saveItem)!.handler(ask);
  });
  await row(page, '橱窗灯光').locator('.scores > [val="2"]').click();
  await phone.expectToast('保存失败');
  await row(page, '地面与镜面').locator('.scores > [val="4"]').click();
  // The refused 2 doesn't count yet: the saved 10 stays in the sum, so 10 + 10 + 4 = 24. The later
  // item is saved although the earlier one was refused.
  await expect(page.locator('.points')).toHaveText('巡店结果：24/25分');
  await expect(row(page, '橱窗灯光')).toContainText('该检查项已停用');
  await page.getByText('生成报告').click();
  await phone.expectToast('有评分还没有保存，请稍后再试');
  await expect(row(page, '橱窗灯光').locator('.scores')).toBeInViewport();
  // A draft may go out while a rating is still unsaved, with a notice. Only the finished report is
  // held back.
  await page.getByText('暂存草稿').click();
  await reply(phone, '确定暂存为草稿？');
  await phone.expectToast('有评分还没有保存');

  page = await openVisit(phone);
  await expect(row(page, '地面与镜面')).toContainText('4/5分');
  isRefused = false;
  // The refused score outlived the closed page. The retry now saves it, and the sum becomes 2 + 10
  // + 4 = 16.
  await row(page, '橱窗灯光').getByText('未保存，点击重试').click();
  await expect(row(page, '橱窗灯光')).not.toContainText('该检查项已停用');
  await expect(page.locator('.points')).toHaveText('巡店结果：16/25分');
  await page.getByText('生成报告').click();
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ state: '0' }, { state: '1', score: '16' }]);
});

test('what was rated without a network outlasts the app', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  await rate(page, '橱窗灯光', 10);
  await rate(page, '地面与镜面', 5);
  // From here nothing reaches the server. The score is clicked directly, since the item is
  // expected to stay unsaved.
  await phone.network('lost');
  const item = () => row(page, '模特着当季');
  await item().locator('.row').first().click();
  await item().locator('.scores > [val="8"]').click();
  await item().getByText('其它评价').click();
  await expect(item().getByText('未保存，点击重试')).toBeVisible();
  // This remark is typed after the save of the score has failed, so it must be kept together with
  // the score.
  await item().getByLabel('评价').fill('配饰不全');
  await phone.back();
  // Without a network the page closes and no question is answered here. The network comes back
  // only after that, so the data has to outlast the restart on the phone.
  await expect.poll(() => page.isDetached()).toBe(true);
  await phone.network('good');
  await phone.restart();
  // The restart loads the app anew. Its phone object may be missing for a while, which the
  // optional access allows for.
  await phone.top.waitForFunction(() => window.phone?.ready);

  page = await openVisit(phone);
  await expect(item().getByText('未保存，点击重试')).toBeVisible();
  // Asking for the report first saves what was left over, so the sum holds all three items: 10 + 8
  // + 5 = 23.
  await page.getByText('生成报告').click();
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ score: '23' }]);
  expect(phone.requests(saveItem).at(-1)).toMatchObject({ plan_detail_id: '6102', score: '8', remark: '配饰不全' });
});

test('on a bad line the ratings are tried together, and photos outlast the app as well', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  const item = () => row(page, '橱窗灯光');
  await rate(page, '地面与镜面', 5);
  await item().locator('.row').first().click();
  await item().getByText('其它评价').click();
  // The last argument limits the refusal to one upload, so a later attempt gets through without
  // lifting anything.
  phone.refuse('UploadFile', '', 1);
  await addPhoto(phone, item().locator('.photo-box'));
  await reply(phone, '有图片或视频上传失败，是否继续保存？', '取消');
  // Given as a function, the loss goes on for the following saves as well, until it is lifted with
  // undefined further down.
  phone.lose(saveItem, () => 'request');
  await row(page, '模特着当季').locator('.row').first().click();
  await row(page, '模特着当季').locator('.scores > [val="8"]').click();
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await expect(page.getByText('未保存，点击重试')).toHaveCount(2);
  await phone.restart();
  await phone.top.waitForFunction(() => window.phone?.ready);

  page = await openVisit(phone);
  await expect(page.getByText('未保存，点击重试')).toHaveCount(2);
  // The counts are taken before the report is asked for, so that the checks below measure only
  // what this one tap causes.
  const [tries, readings] = [saveItem, content].map((service) => phone.requests(service).length);
  // The reading of the visit is held so that the news of both failed saves reaches the page while
  // the reading is still under way.
  const release = phone.hold(content);
  await page.getByText('生成报告').click();
  await expect.poll(() => phone.requests(content)).toHaveLength(readings! + 1);
  // The page hears of each failed save by an event, which on a busy machine arrives late.
  await page.evaluate(() => {
    // The listener has to be there before the event is sent, or it would miss it. The returned
    // promise makes the test wait until the event has gone through the page.
    const heard = core.VekApiUI.oneEvent('heard');
    core.VekApiUI.sendEvent('heard');
    return heard;
  });
  release();
  await phone.expectToast('存在未检查项，不允许生成报告');
  // Each of the two unsaved items is tried once, and a single reading serves for both failures.
  expect(phone.requests(saveItem)).toHaveLength(tries! + 2);
  expect(phone.requests(content)).toHaveLength(readings! + 1);
  phone.lose(saveItem, undefined);
  // The first item had only a photo so far, which is why the report was refused as incomplete.
  // With 10 points it completes 10 + 8 + 5 = 23.
  await item().locator('.scores > [val="10"]').click();
  await expect.poll(() => phone.requests(saveItem).at(-1)!.imgs).toMatch(/^Style\/Original\/u\d+/);
  await tapAgain(page.getByText('生成报告'));
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ score: '23' }]);
});

test('a photo that a rating was saved without is still there when the app has ended', async ({ phone }) => {
  shorten(phone);
  let page = await openVisit(phone);
  const item = () => row(page, '橱窗灯光');
  await rate(page, '橱窗灯光', 10);
  await item().getByText('其它评价').click();
  phone.refuse('UploadFile', '', 1);
  await addPhoto(phone, item().locator('.photo-box'));
  // The rating is saved without the photo, so the item counts as rated. The photo itself remains
  // open, and the restart must not drop it.
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await expect.poll(() => phone.requests(saveItem)).toHaveLength(2);
  await expect(item()).toHaveAttribute('check', '1');
  await phone.restart();
  await phone.top.waitForFunction(() => window.phone?.ready);

  page = await openVisit(phone);
  await item().getByText('未保存，点击重试').click();
  // The retry has to upload the photo first, as the save carries the path that the upload gives
  // back.
  await expect.poll(() => phone.requests(saveItem).at(-1)!.imgs).toMatch(/^Style\/Original\/u\d+/);
});

test('a remark is saved though the album was left without a photo', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  const item = row(page, '橱窗灯光');
  await rate(page, '橱窗灯光', 10);
  await item.getByText('其它评价').click();
  await item.getByLabel('评价').fill('很亮');
  // The choice between camera and album appears in the top window, not in the page's frame, and is
  // left there without choosing.
  await item.locator('.photo-box .photo-add').click();
  await phone.top.getByRole('button', { name: '取消' }).click();
  await expect.poll(() => phone.requests(saveItem).at(-1)).toMatchObject({ remark: '很亮' });
  await expect(item).toHaveAttribute('check', '1');
});

test('a report waits for the photo that the phone still prepares', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  for (const [name, score] of Object.entries({ 橱窗灯光: 10, 模特着当季: 10, 地面与镜面: 5 })) await rate(page, name, score);
  // Replaces the phone's picker inside the page with one that delivers its picture only after the
  // event 'prepared'. It has to be in place before the photo is asked for, and listens from the
  // start so that the event can't be missed.
  await page.evaluate(() => {
    const prepared = new Promise((resolve) => addEventListener('prepared', resolve));
    device.media.pick = async () => {
      await prepared;
      return { ok: true, items: [{ path: 'widget://image/refresh.png', type: 'image' }] } as any;
    };
  });
  await row(page, '地面与镜面').getByText('其它评价').click();
  await row(page, '地面与镜面').locator('.photo-box .photo-add').click();
  await phone.top.getByRole('button', { name: '相 册' }).click();
  phone.answer('UploadFile', () => 'Style/Original/late.jpg');
  await page.getByText('生成报告').click();
  // The visit is read anew only after everything is saved.
  await phone.top.waitForTimeout(500);
  // The only reading is the one from opening the visit, so the report is still waiting for the
  // photo.
  expect(phone.requests(content)).toHaveLength(1);
  await page.evaluate(() => dispatchEvent(new Event('prepared')));
  await asked(phone, '存在到店或离店未打卡，是否确定提交？');
  // The question came after the save with the photo, so the photo is part of what gets reported.
  expect(phone.requests(saveItem).at(-1)).toMatchObject({ imgs: 'Style/Original/late.jpg' });
});

test('an item that head office has taken out of the plan keeps no report back', async ({ phone }) => {
  shorten(phone);
  const { db } = phone.backoffice;
  const page = await openVisit(phone);
  await rate(page, '橱窗灯光', 10);
  await rate(page, '地面与镜面', 5);
  await row(page, '橱窗灯光').getByText('其它评价').click();
  // Saves are held while the item disappears from the plan, so the page rates an item that the
  // server no longer has.
  const release = phone.hold(saveItem);
  db.inspectionItems = db.inspectionItems.filter(({ id }) => id !== '6102');
  await row(page, '模特着当季').locator('.row').first().click();
  await row(page, '模特着当季').locator('.scores > [val="8"]').click();
  // The text that the inspector is typing isn't lost either.
  await row(page, '橱窗灯光').getByLabel('评价').pressSequentially('很亮');
  release();
  await phone.expectToast('巡店计划的检查项已更新，请核对');
  // The remark was typed while the page was about to renew its items. It must be saved and not
  // replaced by what the server had.
  expect(phone.requests(saveItem).at(-1)).toMatchObject({ remark: '很亮' });
  await expect(page.locator('.ch-type-item')).toHaveCount(2);
  await page.getByText('生成报告').click();
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  // Without the removed item both the score and the full score are 10 + 5 = 15; the full score
  // must not stay at 25.
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ score: '15', total_score: '15' }]);
});

test('the second visit to a store on a day has its own clocks, which also stay past midnight', async ({ phone }) => {
  const { db } = phone.backoffice;
  // An earlier visit by the same inspector to the same store, but for another plan and already
  // handed in. Its two times must not appear on the clocks of the new visit.
  const first = { ...db.inspectionReports[0]!, id: '7901', userId: inspectorId, storeId: '101', planId: '602', state: '1' };
  db.inspectionReports.push({ ...first, arrivedAt: `${day()} 00:01:00`, leftAt: `${day()} 00:02:00` });
  const page = await openVisit(phone);
  await page.locator('.visit-clock').click();
  const clock = await phone.page('html/check_depot/attendance');
  const buttons = clock.locator('.clock-button');
  const sign = async (name: string) => {
    await tapAgain(clock.getByRole('button', { name }));
    await reply(phone, '确定打卡?');
  };
  const service = `${inspection}.SignInOrOutService`;
  // Here the request itself gets lost, so nothing is stored. The page reads the visit once more to
  // find out, and both buttons must still offer to sign.
  phone.lose(service, 'request');
  await sign('到店');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect.poll(() => phone.requests(content)).toHaveLength(2);
  await expect(buttons).toHaveText([/打卡/, /打卡/]);
  await sign('到店');
  await expect(buttons).toHaveText([/\d\d:\d\d/, /打卡/]);
  expect(db.inspectionReports.at(-1)!.arrivedAt).toContain(day());
  // Moves the phone to one minute past midnight. The displayed minute is awaited first, which
  // shows that the page has noticed the new time before its buttons are checked.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:01:00`));
  await expect(clock.locator('.clock-minute')).toHaveText('01');
  await expect(buttons).toHaveText([/\d\d:\d\d/, /打卡/]);
});

test('no report goes out with a sum that its items don’t have', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  for (const [name, score] of Object.entries({ 橱窗灯光: 10, 模特着当季: 10, 地面与镜面: 5 })) await rate(page, name, score);
  // An older save that seemed lost arrives late.
  phone.backoffice.db.itemResults.find(({ itemId, reportId }) => itemId === '6105' && Number(reportId) > 900000)!.score = 1;
  await page.getByText('生成报告').click();
  // The page compares before it submits. It shows the new sum, 10 + 10 + 1 = 21, and sends nothing
  // until the inspector asks for the report again.
  await phone.expectToast('有评分已更新，请核对后再提交');
  await expect(page.locator('.points')).toHaveText('巡店结果：21/25分');
  await tapAgain(page.getByText('生成报告'));
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ score: '21' }]);
});

test('whose report was handed in meanwhile is told why the visit begins anew', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  await rate(page, '橱窗灯光', 10);
  // Hands in the report on the server while the page still takes it for a draft.
  phone.backoffice.db.inspectionReports.at(-1)!.state = '1';
  await page.getByText('暂存草稿').click();
  await phone.expectToast('原巡店报告已提交或删除，请核对巡店记录');
  await expect(row(page, '橱窗灯光')).toContainText('-/10分');
  // Not even the draft goes out, since it would touch a report that is already finished.
  expect(phone.requests(createReport)).toEqual([]);
});

test('what was just typed goes along, and a report that got no answer ends the visit as soon as the server tells', async ({
  phone,
}) => {
  shorten(phone);
  const page = await openVisit(phone);
  for (const [name, score] of Object.entries({ 橱窗灯光: 10, 模特着当季: 10, 地面与镜面: 5 })) await rate(page, name, score);
  await row(page, '地面与镜面').getByText('其它评价').click();
  await row(page, '地面与镜面').getByLabel('评价').fill('很干净');
  // No rating reads all items back, however many there are.
  expect(phone.requests(content)).toHaveLength(1);
  // The server stores the report, but the page doesn't learn of it.
  phone.lose(createReport, 'answer');
  // Like a tap on a phone, this click leaves the keyboard open.
  await page.getByText('生成报告').evaluate((button: HTMLElement) => button.click());
  await asked(phone, '存在到店或离店未打卡，是否确定提交？');
  // The remark was saved before the question appeared, although its field never lost the focus.
  expect(phone.requests(saveItem).at(-1)).toMatchObject({ remark: '很干净' });
  // The reading fails too, so after the lost answer the page has no way yet to find out whether
  // the report was handed in.
  const mend = phone.refuse(content, '系统繁忙');
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await phone.expectToast('没有收到答复，可能已经成功，请核对巡店记录');
  // The report may have been handed in, so the visit can't be emptied.
  await expect(page.getByText('系统繁忙')).toBeVisible();
  await expect(page.getByText('取消巡店')).toBeHidden();
  // Once the reading works again, the page finds the report handed in and closes. It must not send
  // the report a second time, which the final count checks.
  mend();
  await page.getByText('重试').click();
  await phone.expectToast('生成报告成功');
  await expect.poll(() => page.isDetached()).toBe(true);
  expect(phone.requests(createReport)).toHaveLength(1);
});

test('a score between the steps counts until another is chosen', async ({ phone }) => {
  shorten(phone);
  const { db } = phone.backoffice;
  const report = db.inspectionReports.find(({ state }) => state === '0')!;
  // Turns an existing draft into this inspector's draft for the plan and store that openVisit
  // chooses, so the page resumes it.
  Object.assign(report, { planId: '601', storeId: '101', userId: inspectorId });
  const found = { ...db.itemResults[0]!, reportId: report.id, score: 3, result: '1', isScored: true };
  // Gives all three items 3 points, a score that isn't among the steps on offer. It has to count
  // as it stands: 3 + 3 + 3 = 9.
  db.itemResults = ['6101', '6102', '6105'].map((itemId) => ({ ...found, itemId }));
  const page = await openVisit(phone);
  await page.getByText('生成报告').click();
  await reply(phone, '是否确定提交报告');
  await expect.poll(() => phone.requests(createReport)).toMatchObject([{ score: '9', total_score: '25' }]);
});

test('a photo that takes its time brings no older score back, and one that failed is not forgotten', async ({ phone }) => {
  shorten(phone);
  const page = await openVisit(phone);
  const item = row(page, '橱窗灯光');
  await rate(page, '橱窗灯光', 2);
  await item.getByText('其它评价').click();
  // Holds the upload so that a new score can be chosen while the photo is on its way. On release
  // it is answered with a fixed path.
  const release = phone.hold(
    'UploadFile',
    () => true,
    () => 'Style/Original/slow.jpg',
  );
  await addPhoto(phone, item.locator('.photo-box'));
  await expect.poll(() => phone.requests('UploadFile')).toHaveLength(1);
  await item.locator('.scores > [val="8"]').evaluate((chip: HTMLElement) => chip.click());
  release();
  await expect(item.locator('.row-line').first()).toHaveText('8/10分，得分率80%');
  await expect.poll(() => phone.requests(saveItem).at(-1)).toMatchObject({ score: '8', imgs: 'Style/Original/slow.jpg' });
  const scores = phone.requests(saveItem).map(({ score }) => score);
  // The first save carried the 2. After it only the 8 may be sent, so the save that follows the
  // slow photo must not take up the score from when the photo was added.
  expect(scores.slice(1)).toEqual(scores.slice(1).map(() => '8'));

  const mend = phone.refuse('UploadFile', '文件太大');
  await addPhoto(phone, item.locator('.photo-box'));
  await reply(phone, '有图片或视频上传失败，是否继续保存？', '取消');
  await expect(item.getByText('未保存，点击重试')).toBeVisible();
  mend();
  // A tap on the failed photo uploads it again and saves the item. The earlier photo stays first
  // in the list, joined by a comma.
  await item.locator('.photo.failed').click();
  await expect(item).toHaveAttribute('check', '1');
  await expect.poll(() => phone.requests(saveItem).at(-1)!.imgs).toMatch(/^Style\/Original\/slow\.jpg,Style\/Original\/u\d+/);
});

test('who signs too far from the store can do so once she is there', async ({ phone }) => {
  // The position is set on the phone object in the top window, so a page is opened before the
  // visit to have that object at hand.
  await phone.open('html/trial/hello', { user });
  const stand = (longitude: number) =>
    phone.top.evaluate((east) => window.phone!.simulated.position({ longitude: east, latitude: 30.2541 }), longitude);
  // At this latitude the two longitudes used here, 120.18 and 120.1642, lie about 1.5 km apart,
  // far more than the 500 m that the notice names.
  await stand(120.18);
  const page = await openVisit(phone);
  await page.locator('.visit-clock').click();
  const clock = await phone.page('html/check_depot/attendance');
  await expect(clock.locator('.distance')).toContainText(/公里异常/);
  await clock.getByRole('button', { name: '到店' }).click();
  await phone.expectToast('请在店铺500米内打卡');
  await stand(120.1642);
  // The clock page stays open between the two tries, so it must take the new position by itself.
  await clock.getByRole('button', { name: '到店' }).click();
  await reply(phone, '确定打卡?');
  await clock.getByText('打卡记录').click();
  await expect(clock.locator(`.day[val="${day()}"] .day-dot.done`)).toBeVisible();
  await expect(clock.locator('.records')).toHaveText(/到店\s*已打卡\s*\d\d:\d\d\s*离店\s*未打卡/);
  expect(phone.requests(`${inspection}.QuerySignInOrOutRecordService`)).toHaveLength(1);

  phone.refuse(`${inspection}.QuerySignDateRecordService`, '服务繁忙');
  await clock.getByLabel('上个月').click();
  await expect(clock.getByText('查询打卡记录失败')).toBeVisible();

  // The inspector's office sees where she was.
  const office = await phone.open('html/OA/bsc_kq', { user, title: '办事处考勤' });
  // Only the arrival was signed and no report was handed in, yet the office already counts one
  // store and one visit.
  await expect(office.locator('.person-day', { hasText: '周明辉' })).toContainText('共巡店: 1家1次');
});

test('an inspector whose address isn’t found signs by her coordinates', async ({ phone }) => {
  const page = await openVisit(phone);
  const address = (answer: string) =>
    phone.top.evaluate((given) => {
      const { connect } = window.phone!;
      // Wraps the connection that hands each frame its device and exchanges only the address
      // lookup. Pages that connect later get it, so it must be set before the clock page is
      // opened.
      window.phone!.connect = (frame) => {
        const { location, ...device } = connect(frame)!;
        // With an error text the lookup fails at once. Without one it never settles, so a page
        // that waited for the address would hang.
        const found = given ? Promise.resolve({ ok: false as const, error: given }) : new Promise<never>(() => {});
        return { ...device, location: { ...location, address: () => found } };
      };
    }, answer);
  await address('');
  await page.locator('.visit-clock').click();
  const clock = await phone.page('html/check_depot/attendance');
  await clock.getByRole('button', { name: '到店' }).click();
  // The sign goes through while the address is still pending, so the coordinates have to be
  // enough.
  await reply(phone, '确定打卡?');
  await expect(clock.getByRole('button', { name: '到店' })).toHaveText(/\d\d:\d\d/);
  await phone.back();
  await address('没有找到检索结果');
  await page.locator('.visit-clock').click();
  await phone.expectToast('获取位置信息失败');
});

test('without a report there is nothing to decide on the way back', async ({ phone }) => {
  const mend = phone.refuse(content, '暂时无法获取');
  // The page is opened directly with its parameters, without the way over the home page, as its
  // first reading is meant to fail.
  const params = { plan_id: '601', info: { TITLE: '门店日常巡检' }, department_id: '101', depot_info: {} };
  const page = await phone.open('html/check_depot/colligation_plan', { user, title: '计划巡店', params });
  await expect(page.getByText('暂时无法获取')).toBeVisible();
  await expect(page.getByText('生成报告')).toBeHidden();
  mend();
  await page.getByText('重试').click();
  await expect(row(page, '橱窗灯光')).toBeVisible();
  // The first reading asks by store, inspector and plan, because no report id is known yet.
  expect(phone.requests(content)[0]).toEqual({ department_id: '101', report_user: inspectorId, plan_id: '601' });
});
