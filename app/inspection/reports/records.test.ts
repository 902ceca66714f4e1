/*
 * Plays three journeys on a test phone with its own back office: finding a visit by store,
 * inspector and day; browsing stores by city; and writing a monthly summary that head office then
 * finds. Besides the screen, the tests check what is sent to the services, where numbers arrive as
 * strings. They also make requests fail on purpose, to see that nothing is saved without the
 * user's consent.
 */
import { day } from '../../../backoffice/server/days';
import { addPhoto, choose, expect, reply, tapAgain, test } from '../../../tools/testing';

const older = 'keloBrelService.serviceCkdepot';
const opening = { user: 'office', edition: 'wum', title: '巡店查询' };

test('a visit is found by its store, its inspector and its day', async ({ phone }) => {
  const { db } = phone.backoffice;
  // A visit of today, whose id must turn up again in the request for the details at the end.
  const log = db.evaluationLogs.find(({ committedAt }) => committedAt.startsWith(day()))!;
  const page = await phone.open('html/depot/inspection_records', opening);
  const store = page.locator('.stores .row', { hasText: '城西店' });
  await expect(store).toContainText(`上次巡店：${day()}`);
  await expect(page.locator('.stores .row', { hasText: '绍兴柯桥店' })).toContainText('--');
  const asked = { user_id: '3004', pageindex: '1', pagesize: '15' };
  // Exactly one request may go out on opening; `others` would hold a second load set off during
  // the set-up.
  const [sent, ...others] = phone.requests(`${older}.VqCheckDeportQueryService`);
  expect(sent).toEqual({
    ...asked,
    department_name: '',
    department_town: '',
    loc_x: expect.any(String),
    loc_y: expect.any(String),
  });
  expect(others).toEqual([]);

  await page.getByText('按人').click();
  const inspector = page.locator('.inspect-users .row', { hasText: '周明辉' });
  await expect(inspector).toContainText(/巡店\d+家，\d+次/);
  expect(phone.requests(`${older}.QueryCheckDeportByOfficePeopleService`).at(-1)).toMatchObject({
    beg_date: `${day().slice(0, 7)}-01`,
  });

  await page.getByText('按日期').click();
  const dated = 'keloBrelService.service.VqCheckDepotByDateQueryService';
  // The offset from today to Monday, with Sunday counted as the last day of the week. On a
  // Wednesday (3 + 6) % 7 gives 2, so -2; on a Sunday (0 + 6) % 7 gives 6, so -6.
  const monday = -((new Date().getDay() + 6) % 7);
  const week = { begdate: day(monday), enddate: day(monday + 6) };
  const strip = page.locator('.common-tabs', { hasText: '自定义' });
  await strip.getByText('本周').click();
  // The user's own days have to begin with the week chosen just before.
  await strip.getByText('自定义').click();
  await expect(page.locator('.own-days')).toHaveText(`${week.begdate}至${week.enddate}`);
  await expect.poll(() => phone.requests(dated).at(-1)).toMatchObject({ ...week, departmentId: '' });
  const report = await phone.opened('html/depot/inspection_record', () =>
    page.locator('.inspect-dates .row', { hasText: '城西店' }).first().click(),
  );
  await expect(report.locator('.record')).toContainText('杭州城西店');
  expect(phone.requests(`${older}.VqCheckDeportDetailsQueryService`)).toEqual([{ id: log.id }]);
});

test('a later page adds its stores to the cities that are there, and a city can stand alone', async ({ phone }) => {
  const cities = ['杭州市', 'null', '上海市'];
  // The 18 stores take turns among three cities, six each. Pages of 15 bring five of each city
  // first and one more of each on the second page, which must join the headings already there.
  const stores = Array.from({ length: 18 }, (_, at) => ({ department_name: `店${at}`, department_city: cities[at % 3] }));
  // The last entry has a city but no store name; it must give neither a row nor a heading.
  phone.answer(`${older}.VqCheckDeportPeopleSumQueryService`, (ask) => ask.page([...stores, { department_city: '北京市' }]));
  const page = await phone.open('html/depot/summary_month_search', opening);
  const heads = page.locator('.list-title');
  await expect(page.locator('.row')).toHaveCount(18);
  // A city sent as the text "null" is listed under 其他.
  await expect(heads).toHaveText(['杭州', '其他', '上海']);
  await expect(page.locator('section').first().locator('.row')).toHaveCount(6);
  await heads.last().click();
  // The rows of the other cities are only hidden, so the count has to look at visible ones.
  await expect(page.locator('.row:visible')).toHaveCount(6);
  await expect(page.locator('.city')).toHaveText('上海市');
  await page.locator('.city').click();
  await choose(phone, '成都市');
  await expect(page.locator('.city')).toHaveText('成都市');
  // A city from the chooser is asked for by its code, beginning with the first page again.
  await expect
    .poll(() => phone.requests(`${older}.VqCheckDeportPeopleSumQueryService`))
    .toContainEqual({ user_id: '3004', pageindex: '1', pageSize: '15', checkName: '', department_town: '028' });
});

test('a manager sums up a month, also past a photo that fails, and head office finds it under the store', async ({ phone }) => {
  const form = await phone.open('html/depot/summary_month_add', { user: 'manager', title: '店长月总结' });
  const save = form.getByText('保存');
  await save.click();
  await phone.expectToast('请输入报告内容');
  await form.locator('textarea').fill('本月业绩完成 <104%>');
  await tapAgain(save);
  await phone.expectToast('请选择图片');
  await addPhoto(phone, form.locator('.photo-box'));
  // `refuse` returns a function that ends the refusal, called below as `mend`.
  const mend = phone.refuse('UploadFile', '图片太大');
  await tapAgain(save);
  await reply(phone, '有1张图片上传失败，是否继续保存？', '取消');
  await expect(form.locator('.photo.failed')).toHaveCount(1);
  // After the user cancels, the failed photo stays in the form and no summary may have been sent.
  expect(phone.requests('keloBrelService.service_ckdepot.VqAddDepotMgrRptService')).toEqual([]);
  mend();
  // The request is lost on its way, so the form can't tell whether the summary was saved. The next
  // attempt therefore has to ask before it sends again.
  phone.lose('keloBrelService.service_ckdepot.VqAddDepotMgrRptService', 'request');
  await tapAgain(save);
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(save);
  const own = await phone.opened('html/depot/summary_month', () => reply(phone, '仍要再提交一次吗？'));
  await phone.expectToast('保存成功');
  await expect(own.locator('.list .card').first()).toContainText('本月业绩完成 <104%>');
  // The form's window has to close once the list of summaries has opened.
  await expect.poll(() => phone.windows()).not.toContain('test');

  const search = await phone.open('html/depot/summary_month_search', { user: 'office', title: '月总结查询' });
  const found = await phone.opened('html/depot/summary_month', () => search.getByText('杭州湖滨路店').click());
  await expect(found.locator('.store')).toContainText('湖滨路68号');
  await expect(found.locator('.list .card').first()).toContainText('本月业绩完成 <104%>');
  // The photo failed once and was uploaded again, yet it may appear only once.
  await expect(found.locator('.list .card').first().locator('.photo')).toHaveCount(1);
});
