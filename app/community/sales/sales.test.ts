/*
 * Drives the pages of the circle on a test phone against a backoffice whose `db` the tests read
 * and change directly. Single services are made to refuse, to give a fixed answer or to lose their
 * answer, and the results are checked on the page, in the recorded requests and in `db`.
 * `writeReport` takes the manager's usual way from the list to the form and returns both pages, so
 * a test can also watch the list behind the report.
 */
import { day } from '../../../backoffice/server/days';
import { asked, choose, expect, reply, test } from '../../../tools/testing';
import { type TestPhone, tapAgain } from '../../../tools/testing/phone';

declare const core: typeof import('core');

const circle = 'com.kelo.app.service.comment';
const sending = `${circle}.VQ_Depotday_RptAddService`;
const sharing = `${circle}.VQ_Depotday_RptShareService`;
const pages = 'html/community';

const openCircle = (phone: TestPhone, user = 'manager') => phone.open(`${pages}/sale_completion`, { user, title: '销售圈' });
/**
 * The header is looked up in the page `base`, not in the opened page. While a report is open above
 * the circle, the tests take `.last()` to reach that report's button.
 */
const headerButton = async (phone: TestPhone) => (await phone.page('base')).locator('.rig-btn');
const copied = async (page: Awaited<ReturnType<typeof openCircle>>) => {
  const kept = await page.evaluate(() => device.clipboard.read());
  // A failed read gives an empty text, on which the expected patterns fail.
  return kept.ok ? kept.text : '';
};

async function writeReport(phone: TestPhone) {
  const posts = await openCircle(phone);
  // The list's request waits for the role check, so a visible post means that the role is known
  // before the button is used.
  await expect(posts.locator('.post').first()).toBeVisible();
  const add = await headerButton(phone);
  return { posts, report: await phone.opened(`${pages}/sale_depot_completionold`, () => add.click()) };
}

test('a manager reports the day with competing brands, and other stores see it once it is shared', async ({ phone }) => {
  const { posts, report } = await writeReport(phone);
  await expect(report.locator('.store')).toHaveText('杭州湖滨路店');
  // The number counted at the door arrives by itself. `loadTraffic` fills only empty fields, so
  // the numbers typed below stay.
  await expect(report.locator('[name="jd_nums"]')).not.toHaveValue('');
  const addBrand = async (name: string) => {
    await tapAgain(report.getByText('添加品牌'));
    await choose(phone, name);
  };
  const amount = (brand: string) => report.locator('.rivals .common-list-item').filter({ hasText: brand }).locator('input');
  await addBrand('素也');
  await amount('素也').fill('8800');
  await addBrand('南木');
  await expect(amount('南木')).toHaveValue('0');
  await addBrand('原序');
  // The brand is in the list already, so its sales aren't asked for again.
  await addBrand('素也');
  await report.locator('.rivals .common-list-item').filter({ hasText: '南木' }).getByLabel('移除').click();
  await expect(report.locator('.rivals .common-list-item')).toHaveCount(2);
  // `bangBank` reads the typed amounts before it redraws the rows, so 8800 outlasts two added
  // brands and a removed one.
  await expect(amount('素也')).toHaveValue('8800');
  // An emptied amount is sent as "0", which the check of `str` below expects.
  await amount('原序').fill('');

  await report.locator('[name="jd_nums"]').fill('66');
  await report.locator('[name="sc_nums"]').fill('20');
  await report.locator('[name="ranking"]').fill('3');
  // The line break and the space at the end tell the two outputs apart: the copied text keeps the
  // break, while the sent one is joined into a single line by `oneLine`.
  await report.locator('textarea').fill('大衣卖得好\n明天补货 ');
  // While a part is loading, copying gives only a message and leaves the clipboard alone.
  await expect(report.locator('.loading')).toHaveCount(0);
  await report.getByText('复制').click();
  await phone.expectToast('已复制到粘贴板');
  const text = await copied(report);
  expect(text).toMatch(/^一、当日销售\r\n【1】销售金额：\S+元\r\n/);
  // The brands are numbered in the order of the rows. With 南木 removed, 原序 moves up to 【2】.
  expect(text).toMatch(/\r\n二、竞品销售\r\n【1】品牌:素也,今日销售额:8800元,月累计销售额:\d+元\r\n【2】品牌:原序,/);
  expect(text).toMatch(/\r\n三、店员业绩\r\n【1】店员:\S+,今日销售额:\S+,完成:\S+,本月销售额:\S+,本月完成:\S+\r\n/);
  // The summary's heading brings a line break of its own besides the one from joining, hence the
  // empty line before it.
  expect(text).toMatch(/\r\n进店人数：66人,试穿人数:20人,楼层排名:3名\r\n\r\n日报总结：\r\n大衣卖得好\n明天补货$/);

  await (await headerButton(phone)).last().click();
  await reply(phone, '确定要发送日报?');
  await asked(phone, '提交成功');
  // The whole list is compared, so this also proves that the report was sent just once. `sequence`
  // goes out empty; the answer brings the id that sharing needs.
  expect(phone.requests(sending)).toEqual([
    {
      jd_nums: '66',
      sc_nums: '20',
      ranking: '3',
      mark: '大衣卖得好明天补货',
      create_name: '沈佳慧',
      date_str: day(),
      depot_id: '101',
      sequence: '',
      str: expect.any(String),
    },
  ]);
  expect(JSON.parse(phone.requests(sending)[0]!.str).map((one: { day_sums: string }) => one.day_sums)).toEqual(['8800', '0']);
  await reply(phone, '提交成功', '分享');
  await phone.expectToast('分享成功');
  // The test doesn't reload the list: `shareReport` tells the circle to refresh before its window
  // closes.
  await expect(posts.locator('.post').filter({ hasText: '杭州湖滨路店' }).first()).not.toContainText('未分享');
  await tapAgain(await headerButton(phone));
  await phone.expectToast('今日日报已经发送过了');

  const { code } = phone.backoffice.db.users.find(({ storeId, type }) => storeId === '103' && type === '2')!;
  const others = await openCircle(phone, code);
  const post = others.locator('.post').filter({ hasText: '杭州湖滨路店' }).first();
  const read = await phone.opened(`${pages}/sale_depot_completion`, () => post.locator('.row-title').click());
  // The amount was sent as "8800" and is shown through `figure`, which groups the digits.
  await expect(read.locator('.rivals .common-list-item').first()).toContainText(/素也\s*8,800/);
  await expect(read.locator('.month-figures .figure').first()).toContainText('元');
  await expect(read.locator('textarea')).toHaveValue('大衣卖得好明天补货');
  // The lock comes only when the visitor numbers have loaded, and this expectation waits for it.
  await expect(read.locator('textarea')).toBeDisabled();
});

test('who manages a store reads the circle as a clerk while her roles can’t be read', async ({ phone }) => {
  phone.refuse('keloBrelService.service.menu.PeopleRoleQueryService', '系统繁忙');
  const posts = await openCircle(phone);
  await expect(posts.locator('.post').first()).toBeVisible();
  // The missing button proves something only after a post is visible, because by then the role
  // check has ended.
  await expect(await headerButton(phone)).toHaveCount(0);
  expect(phone.requests(`${circle}.VQ_DepotdayCommentManagerService`)).toEqual([]);
});

test('what could not be shared after sending is offered again, and not sent twice', async ({ phone }) => {
  const { posts, report } = await writeReport(phone);
  await expect(report.locator('.loading')).toHaveCount(0);
  const button = (await headerButton(phone)).last();
  // The refusal holds for one request. `sentId` stays empty after it, so the next tap sends the
  // report again.
  phone.refuse(sending, '服务器忙', 1);
  await button.click();
  await reply(phone, '确定要发送日报?');
  await phone.expectToast('服务器忙');
  // The refusal has no message, so the page shows its own words alone.
  phone.refuse(sharing, '', 1);
  await tapAgain(button);
  await reply(phone, '确定要发送日报?');
  await reply(phone, '提交成功', '分享');
  await phone.expectToast('分享失败');
  // The report now has its id, so the same button offers sharing and doesn't send again.
  await tapAgain(button);
  await reply(phone, '提交成功', '取消');
  // The form was opened under this window name too, although its page is
  // `sale_depot_completionold`.
  await expect.poll(() => phone.windows()).not.toContain('sale_depot_completion');
  // One request was refused and one accepted. The third tap added none.
  expect(phone.requests(sending)).toHaveLength(2);

  // The report is visible only to the manager until she shares it from the circle.
  const own = posts.locator('.post').filter({ hasText: '未分享' }).first();
  const sent = await phone.opened(`${pages}/sale_depot_completion`, () => own.locator('.row-title').click());
  await expect(sent.locator('.store')).toHaveText('杭州湖滨路店');
  await (await headerButton(phone)).last().click();
  // Here `shareReport` asks for itself. After sending, the offer has already asked, and it passes
  // `wasAsked`.
  await reply(phone, '是否确定分享！', '分享');
  await phone.expectToast('分享成功');
  // The first is the refused attempt from the form, the second this one.
  await expect.poll(() => phone.requests(sharing)).toHaveLength(2);
});

test("a report that was forgotten can't be shared on another day, nor talked about by others", async ({ phone }) => {
  const { db } = phone.backoffice;
  // Only unshared reports of this store are left, so the first post and `storeReports[0]` below
  // can't belong to a shared one.
  db.storeReports = db.storeReports.filter(({ storeId, shared }) => storeId === '101' && !shared);
  const posts = await openCircle(phone);
  const forgotten = posts.locator('.post').filter({ hasText: '未分享' }).first();
  await phone.opened(`${pages}/sale_depot_completion`, () => forgotten.locator('.row-title').click());
  await (await headerButton(phone)).last().click();
  await phone.expectToast('日报只能在提交当天分享');
  // The page stops the attempt itself, before the server is asked.
  expect(phone.requests(sharing)).toEqual([]);

  const sale_circle_id = db.storeReports[0]!.id;
  // The dialog is opened directly with the report's id, so that the server's own refusal is
  // tested, whatever the circle shows a clerk.
  const dialog = await phone.open(`${pages}/sales_circle_comment`, { user: 'clerk', params: { sale_circle_id } });
  await dialog.locator('textarea').fill('加油');
  await dialog.getByText('发送').click();
  await phone.expectToast('评论失败：没有权限');
  // After a failure `doComment` returns before it closes the dialog, so the words can be sent
  // again.
  await expect(dialog.locator('textarea')).toHaveValue('加油');
  expect(db.postComments.filter(({ targetId }) => targetId === sale_circle_id)).toEqual([]);
});

test('a sent report may have words in place of an amount of its day, and nowhere else', async ({ phone }) => {
  // The answer mixes words, numbers, numbers as text and null, to show how each is drawn.
  // `showReport` lets words through only for the day of a sent report.
  phone.answer('keloBrelService.service.report.QueryReportDayDetailService', () => ({
    ALL_MONEY: '盘点',
    vip_money: 10000.01,
    counts: '12000',
    related: 2.5,
    day_target: null,
    finished: '85%',
    bill_num: 35,
    vip_zb: '30%',
  }));
  phone.answer('com.kelo.app.service.report.QueryReportMonthService', () => ({ m_all_money: '盘点', bill_num: 99 }));
  const { id: sid, storeId: depot_id, date } = phone.backoffice.db.storeReports.find(({ shared }) => shared)!;
  const page = await phone.open(`${pages}/sale_depot_completion`, { params: { sid, depot_id, date, action: 'edit' } });
  // From 10,000 on, amounts are shown in 万: "12000" becomes 1.2万 and 10000.01 is rounded to 1万.
  // Null counts as 0, and percentages stay as they came.
  const ofDay = ['盘点', '1万元', '1.2万件', '2.5', '0元', '85%', '35笔', '30%'];
  await expect(page.locator('.day-figures .figure')).toHaveText(ofDay);
  // The month gets the same word as the day, but is drawn without `takesWords`, so the figure
  // stays empty.
  await expect(page.locator('.month-figures .figure').first()).toHaveText('');
});

test('before the first sale of the day the report is there with nothing sold', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Only today's bills go. Those of earlier days remain for the month and the year.
  db.bills = db.bills.filter(({ soldAt }) => !soldAt.startsWith(day()));
  db.entries = [];
  db.fittings = [];
  const page = await phone.open(`${pages}/sale_depot_completionold`, { user: 'manager', title: '销售圈(店铺日报)' });
  // The fifth figure is the day's target, which doesn't depend on sales, so only its unit is
  // checked.
  await expect(page.locator('.day-figures .figure')).toHaveText(['0元', '0元', '0件', '0', /元$/, '0%', '0笔', '0%']);
  // `showReport` turns an empty list of goods into missing data, which brings up the text for an
  // empty part.
  await expect(page.locator('.styles')).toHaveText('暂无数据');
  await expect(page.locator('[name="jd_nums"]')).toHaveValue('0');
  // Nothing sold is a valid answer and mustn't look like a failed request.
  await expect(page.locator('.failed')).toHaveCount(0);
});

test('the circle of the region takes praises and comments, also from the dialog', async ({ phone }) => {
  const posts = await phone.open(`${pages}/sales_circle`, { title: '销售圈' });
  // Each request is written as type and page number, so "2 1" is the first page of the whole
  // country.
  const asked = () => phone.requests(`${circle}.VQ_DepotdayCommentService`).map(({ type, pageindex }) => `${type} ${pageindex}`);
  const first = posts.locator('.post').first();
  await expect(first).toBeVisible();
  await posts.getByText('全国').click();
  // The tab strip chooses its first tab before the list exists, and this must not cause a second
  // "1 1".
  await expect.poll(asked).toEqual(['1 1', '2 1']);
  await expect(first).toBeVisible();
  await tapAgain(posts.getByText('全国'));
  // A tap on the tab that is already open loads the first page again.
  await expect.poll(asked).toEqual(['1 1', '2 1', '2 1']);

  const count = Number(await first.getByLabel('赞').textContent());
  await first.getByLabel('赞').click();
  await expect(first.getByLabel('赞')).toHaveText(String(count + 1));
  await first.getByLabel('写评论').fill('加油');
  await first.getByText('发送').click();
  await expect(first.locator('.post-comments')).toContainText('林静怡:加油');

  // The newest comment is the one just written, so its target is the id of the first post.
  const sale_circle_id = phone.backoffice.db.postComments.at(-1)!.targetId;
  const dialog = await phone.opened(`${pages}/sales_circle_comment`, () =>
    posts.evaluate((id) => {
      // The window's title carries the outcome of the event from the page to the test. The
      // listener has to be in place before the dialog sends it.
      core.VekApiUI.addEventCallback('commented', ({ success }) => void (document.title = `${success}`));
      core.VekApiUI.openPopover('html/community/sales_circle_comment', 'comment', { sale_circle_id: id, eventName: 'commented' });
    }, sale_circle_id),
  );
  // Spaces alone are trimmed to nothing: the dialog asks for a text, empties the field and stays
  // open.
  await dialog.locator('textarea').fill('  ');
  await dialog.getByText('发送').click();
  await phone.expectToast('请输入内容');
  await expect(dialog.locator('textarea')).toHaveValue('');
  await dialog.locator('textarea').fill('向你们学习');
  await tapAgain(dialog.getByText('发送'));
  await phone.expectToast('评论成功');
  await expect.poll(() => posts.title()).toBe('true');
  expect(phone.backoffice.db.postComments.at(-1)).toMatchObject({ targetId: sale_circle_id, text: '向你们学习', kind: '0' });
});

test('a report or a comment whose answer is lost keeps its words, and is sent once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { report } = await writeReport(phone);
  await report.locator('textarea').fill('大衣卖得好');
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失', '取消');
  // The server carries the request out, but the page never hears of it. That is why a repeated
  // attempt meets a report that exists.
  phone.lose(sending, 'answer');
  await report.getByRole('button', { name: '发送' }).click();
  await reply(phone, '确定要发送日报?');
  await phone.expectToast('没有收到答复，可能已经成功');
  // Without an answer the page can't take the report as sent, so the form isn't locked and keeps
  // its words.
  await expect(report.locator('textarea')).toHaveValue('大衣卖得好');
  await tapAgain(report.getByRole('button', { name: '发送' }));
  // After a lost answer the user is asked before the same thing is submitted again. The server
  // then refuses the second report of the day.
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('当天的日报已经发送过了');
  expect(db.storeReports.filter(({ storeId, date }) => storeId === '101' && date === day())).toHaveLength(1);
  // The refusal doesn't tell whether these very words were sent.
  await phone.back();
  // `sentId` is still empty and the summary is filled in, so leaving asks for confirmation.
  await reply(phone, '返回后填写的内容会丢失');
  await expect.poll(() => phone.windows()).not.toContain('sale_depot_completion');

  const posts = await phone.open(`${pages}/sales_circle`, { title: '销售圈' });
  const first = posts.locator('.post').first();
  await first.getByLabel('写评论').fill('加油');
  phone.lose('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddComment', 'answer');
  await first.getByText('发送').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  // The stored comment appears under the post although its answer was lost, while the field keeps
  // the text.
  await expect(first.locator('.post-comments')).toContainText('林静怡:加油');
  await expect(first.getByLabel('写评论')).toHaveValue('加油');
  await tapAgain(first.getByText('发送'));
  // Declining sends nothing more, so one comment remains in `db`.
  await reply(phone, '仍要再提交一次吗', '取消');
  expect(db.postComments.filter(({ text }) => text === '加油')).toHaveLength(1);

  // A praise is shown even while a comment is being written.
  phone.lose('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddPraise', 'answer');
  // The second post is used because the first still holds an unsent text.
  await posts.locator('.post').nth(1).getByLabel('赞').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(posts.locator('.post').nth(1).getByLabel('赞')).toHaveClass(/active/);
});

test('of two managers who report the same day one is told, and keeps her words', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { report } = await writeReport(phone);
  await report.locator('textarea').fill('大衣卖得好');
  // The other report is added after the form has opened. The check made on the way to the form
  // therefore found nothing, and only sending can discover it. A copy of an older report supplies
  // the remaining fields.
  const former = db.storeReports.find(({ storeId }) => storeId === '101')!;
  db.storeReports.push({ ...former, id: db.newId(), date: day(), summary: '客流少' });
  await report.getByRole('button', { name: '发送' }).click();
  await reply(phone, '确定要发送日报?');
  await phone.expectToast('当天的日报已经发送过了');
  // The refusal leaves the form open and unlocked, so the manager can still copy her text.
  await expect(report.locator('textarea')).toHaveValue('大衣卖得好');
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失', '取消');
});

test('a report of which a part is missing is copied as it is shown', async ({ phone }) => {
  phone.refuse('com.kelo.app.service.report.QueryReportYearService', '系统繁忙');
  const page = await phone.open(`${pages}/sale_depot_completionold`, { user: 'manager', title: '销售圈(店铺日报)' });
  await expect(page.getByText('系统繁忙')).toBeVisible();
  // A failed part no longer counts as loading, so it doesn't block copying.
  await expect(page.locator('.loading')).toHaveCount(0);
  await page.getByText('复制').click();
  await phone.expectToast('已复制到粘贴板');
  // The heading of the failed year stays, with no lines below it: the visitor numbers follow at
  // once.
  expect(await copied(page)).toMatch(/四、当月销售\r\n【1】[^]*\r\n五、全年销售\r\n进店人数：/);
});
