/*
 * Tests the clerk's daily report from writing to reading. The editor tests save and submit
 * reports, and provoke refusals, slow uploads, a change of day and going back, to check that typed
 * text and photos survive. The last test covers the search page with its filter by clerk, name and
 * period. Most checks compare what the page shows with the requests that the phone recorded.
 */
import { day } from '../../../backoffice/server/days';
import { addPhoto, expect, pickPhoto, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const path = 'keloBrelService.service.clerkreport';
const openEditor = (phone: TestPhone) => phone.open('html/clerk/clerk_daily', { title: '导购日报' });

test('a clerk saves her report with a photo, finds it again and hands it in; the manager reads it', async ({ phone }) => {
  let page = await openEditor(phone);
  // An untouched report starts with a prepared text. Waiting for it makes sure that loading is
  // over and cannot overwrite what is filled in next.
  await expect(page.locator('textarea')).toHaveValue(/销售金额/);
  await page.locator('textarea').fill('卖了两件大衣\n明天补货');
  await addPhoto(phone, page);
  await expect(page.locator('.photo')).toHaveCount(1);
  const mend = phone.refuse(`${path}.SaveClerkReportService`);
  await page.getByText('保  存').click();
  await phone.expectToast('保存失败');
  mend();
  await tapAgain(page.getByText('保  存'));
  await phone.expectToast('保存成功');
  // The last request is taken because the refused one was recorded as well. The pattern allows a
  // single path, closed by a comma, so a second photo would fail it.
  const sent = phone.requests(`${path}.SaveClerkReportService`).at(-1)!;
  expect(sent).toMatchObject({ type: '0', report_date: day(), photo_str: expect.stringMatching(/^VIP\/[^,]+,$/) });

  page = await openEditor(phone);
  await expect(page.locator('textarea')).toHaveValue('卖了两件大衣\n明天补货');
  await expect(page.locator('.photo')).toHaveCount(1);
  await page.getByText('提  交').click();
  await reply(phone, '确定要提交吗?');
  await phone.expectToast('提交成功');
  await expect(page.locator('.card').first()).toContainText('卖了两件大衣');
  // Once the report is handed in, the editor is back at the prepared text, while the report itself
  // has moved to the list.
  await expect(page.locator('textarea')).toHaveValue(/销售金额/);

  const search = await phone.open('html/clerk/clerk_daily_search', { user: 'manager', title: '导购日报查询' });
  const first = search.locator('.card').first();
  // `[^]*` also matches line breaks, which a dot would not, and `\s*` covers the `\r\n` between
  // the date and the text.
  await expect(first).toContainText(/林静怡[^]*日报日期: [\d-]+\s*卖了两件大衣\n明天补货/);
  await expect(first.locator('.photo')).toHaveCount(1);
  await first.getByText('复制').click();
  await phone.expectToast('已复制到粘贴板');
  const text = `日报日期: ${day()}\r\n卖了两件大衣\n明天补货`;
  expect(await search.evaluate(() => device.clipboard.read())).toEqual({ ok: true, text });
});

test('who goes back while a photo is on its way up is asked first', async ({ phone }) => {
  const page = await openEditor(phone);
  await expect(page.locator('textarea')).toHaveValue(/销售金额/);
  const release = phone.hold('UploadFile');
  await tapAgain(page.locator('.photo-add'));
  await pickPhoto(phone);
  // The photo is shown while its upload is still held back, so going back now would lose it.
  await expect(page.locator('.photo')).toHaveCount(1);
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失', '取消');
  release();
  await tapAgain(page.getByText('保  存'));
  await phone.expectToast('保存成功');
  // Exactly one save was sent, and it carries the path of the uploaded photo although the upload
  // ended only shortly before.
  expect(phone.requests(`${path}.SaveClerkReportService`)).toMatchObject([{ photo_str: expect.stringMatching(/^VIP\/[^,]+,$/) }]);
  await phone.back();
  // Nothing is unsaved any more, so the window closes without a question.
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('text, photos and day of a report change together, and what was typed is not dropped unasked', async ({ phone }) => {
  const contents = `${path}.QueryClerkReportContentService`;
  // Refuses once and without a message: the page has to show its own words, and the retry succeeds
  // without further help.
  phone.refuse(contents, '', 1);
  const page = await openEditor(phone);
  await expect(page.getByText('获取数据失败')).toBeVisible();
  await expect(page.getByText('提  交')).toBeHidden();
  await page.getByText('重试').first().click();
  await expect(page.locator('textarea')).toHaveValue(/销售金额/);

  await page.locator('textarea').fill('还没写完');
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失', '取消');
  await page.getByText('昨日').click();
  await reply(phone, '未保存的内容将会丢失，是否继续？', '取消');
  await expect(page.locator('textarea')).toHaveValue('还没写完');
  // The user agrees to drop the text, but the other day's report cannot be loaded. Date, chosen
  // tab and text must then all stay those of today, or the text could be saved under the wrong
  // day.
  const mend = phone.refuse(contents);
  await tapAgain(page.getByText('昨日'));
  await reply(phone, '未保存的内容将会丢失，是否继续？');
  await phone.expectToast('获取数据失败');
  await expect(page.locator('.date')).toHaveText(`日期: ${day()}`);
  await expect(page.locator('.editor .checked')).toHaveText('今日');
  await expect(page.locator('textarea')).toHaveValue('还没写完');
  mend();

  await tapAgain(page.getByText('昨日'));
  await reply(phone, '未保存的内容将会丢失，是否继续？');
  await expect(page.locator('.date')).toHaveText(`日期: ${day(-1)}`);
  await expect(page.locator('.photo')).toHaveCount(1);
  await page.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  await page.getByText('保  存').click();
  await phone.expectToast('保存成功');
  // A single save is expected, so removing the photo did not send one by itself. The empty
  // `photo_str` is what tells the server that no photo is left.
  expect(phone.requests(`${path}.SaveClerkReportService`)).toEqual([
    expect.objectContaining({ report_date: day(-1), photo_str: '' }),
  ]);
});

test('a report that is handed in after midnight leaves that of the new day alone', async ({ phone }) => {
  const renewing = `${path}.QueryClerkReportRefreshContentService`;
  // All three services give the same fixed answer, so the test depends on the requests alone and
  // not on stored reports.
  for (const name of ['QueryClerkReportContentService', 'QueryClerkReportRefreshContentService', 'SaveClerkReportService'])
    phone.answer(`${path}.${name}`, () => ({ report_id: '1', content: '销售金额' }));
  // The clock is set before the page opens, so that the report begins on `day()`. Only the phone's
  // clock moves; `day()` in the test keeps its meaning.
  await phone.top.clock.setFixedTime(new Date(`${day()}T22:00:00`));
  const page = await openEditor(phone);
  await expect(page.locator('textarea')).toHaveValue(/销售金额/);
  await page.locator('textarea').fill('还差一句');
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:10:00`));
  // The page learns of the new day when the app resumes. The report being written then counts as
  // yesterday's.
  await phone.top.evaluate(() => window.phone!.events.raise('resume'));
  await expect(page.locator('.editor .checked')).toHaveText('昨日');
  await page.getByText('提  交').click();
  await reply(phone, '确定要提交吗?');
  await phone.expectToast('提交成功');
  await expect.poll(() => phone.requests(renewing)).toMatchObject([{ date_type: '2' }]);
  // The report keeps the day on which it was begun, though it is sent at 00:10 of the next.
  expect(phone.requests(`${path}.SaveClerkReportService`)).toMatchObject([{ report_date: day(), content: '还差一句' }]);
});

test('a clerk sees her own reports first, and the filter says so', async ({ phone }) => {
  const list = `${path}.QueryVQSingleClerkDeportService`;
  const page = await phone.open('html/clerk/clerk_daily_search', { title: '导购日报查询' });
  await expect(page.locator('.card').first()).toContainText('林静怡');
  // The clerks cannot be loaded the first time. Opening the filter again must fetch them and mark
  // the clerk whose reports are already listed.
  phone.refuse('com.kelo.app.service.clerkreport.QueryDepotClerkService', '', 1);
  await page.getByText('筛选').click();
  await phone.expectToast('获取店员失败');
  // Closes the filter and opens it again.
  for (let tap = 0; tap < 2; tap++) await tapAgain(page.getByText('筛选'));
  await expect(page.locator('.clerks .checked')).toHaveText('林静怡');
  await page.getByText('全部').click();
  await expect.poll(() => phone.requests(list).at(-1)).toMatchObject({ user_id: '', query: '', beg_date: '', end_date: '' });

  await typeIn(page.getByPlaceholder('按人员姓名搜索'), ' ab ');
  await expect(page.getByText('暂无数据')).toBeVisible();
  // The search text is trimmed and put in capitals, and the box shows the result.
  await expect(page.getByPlaceholder('按人员姓名搜索')).toHaveValue('AB');
  // This text is not searched for by itself. Choosing a period must pick it up from the box, so
  // the request holds CD and not the earlier AB.
  await page.getByPlaceholder('按人员姓名搜索').fill(' cd ');
  await page.getByText('自定义').click();
  // No days were chosen before, so the own period starts with today at both ends.
  await expect(page.locator('.range button')).toHaveText([day(), day()]);
  await expect.poll(() => phone.requests(list).at(-1)).toMatchObject({ query: 'CD', beg_date: day(), end_date: day() });
});
