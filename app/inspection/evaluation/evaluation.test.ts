/*
 * Runs the pages for store visits in a test phone, from the inspector's home page to head office's
 * lists, and checks both what they show and what they sent. Tests prepare a service with `answer`,
 * `refuse` or `lose` before the tap that needs it, and compare the calls recorded in
 * `phone.requests` afterwards. `refuse` returns a function that ends the refusal. Tests that
 * expect fixed dates set the clock before they open a page, because calendars start from today;
 * the first test goes by `day()` instead.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { addPhoto, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { inspectorId as user_id } from '../fixture';

const user = 'supervisor';
const edition = 'wum';
const services = 'com.kelo.app.service_ckdepot';
const saveItem = `${services}.VqAddCkDepotEvaluateService`;
const commit = `${services}.VqUpdateCkDepotLogService`;
const monthOf = `${services}.VQQueryUserCkLogSignedService`;
const ofInspector = 'keloBrelService.serviceCkdepot.VqCheckDeportByUserIdQueryService';

/** Picks another month of the same year behind the month's name. */
async function pickMonth(phone: TestPhone, page: Frame, month: string): Promise<void> {
  // The tap is handed to `opened`, which runs it and gives back the frame of the window that it
  // opens.
  const picker = await phone.opened('html/UI/datechoose_pop', () => page.locator('.calendar-head > b').click());
  const months = picker.getByRole('listbox', { name: '月' });
  await months.getByRole('option', { name: month }).click();
  // Confirms only when the month is marked as selected, so that 确定 can't take the month that was
  // selected before.
  await expect(months.locator('[aria-selected=true]')).toHaveText(month);
  await picker.getByText('确定').click();
}

/** An item of a store of which nothing is known yet. */
const openItem = (phone: TestPhone, more: object = {}) =>
  phone.open('html/depot/inspection_item', {
    user,
    title: '巡店内容',
    params: { depot_id: '101', detail_id: '901', log_state: 0, index: '1', name: '门头与橱窗', ...more },
  });

// Follows one report through the pages: evaluated, handed in, found in the calendar, found by head
// office and counted. The steps build on each other, as `before`, `store` and `log_id` are used
// again much later.
test('what an inspector finds in a store is in her calendar, and head office finds and counts it', async ({ phone }) => {
  const home = await phone.open('html/depot/inspection', { user, edition, title: '巡店管理' });
  await home.getByText('巡店记录').click();
  await expect(home.locator(`.day[val="${day()}"]`)).toHaveClass(/active/);
  const before = Number(await home.locator('.user .figure').textContent());
  await home.getByText('管辖店铺').click();
  const store = home.locator('.store', { hasText: '上海静安店' });
  await expect(store).toContainText('上次巡店：--');

  const items = await phone.opened('html/depot/inspection_items', () => store.getByText('开始巡店').click());
  // No item is filled yet, so `onCommitInspect` ends with the toast and never gets to its
  // question.
  await items.getByText('提交报告').click();
  await phone.expectToast('请先填写巡店内容,再提交报告');
  const item = await phone.opened('html/depot/inspection_item', () => items.getByText('门头与橱窗').click());
  await expect(item.getByText('1、门头与橱窗')).toBeVisible();
  const save = item.getByRole('button', { name: '保存' });
  const eight = item.locator('.scores > [val="8"]');
  await eight.click();
  // A second tap on the same score takes it back, which is why saving then asks for a score. The
  // third tap below sets 8 again.
  await tapAgain(eight);
  await save.click();
  await phone.expectToast('请先评分');
  await tapAgain(eight);
  // Blanks alone count as no text. The page writes the trimmed text back into the box, so the box
  // is expected to be empty afterwards.
  await item.locator('textarea').fill('   ');
  await tapAgain(save);
  await phone.expectToast('请先填写评论内容');
  await expect(item.locator('textarea')).toHaveValue('');
  await item.locator('textarea').fill(' 橱窗灯光全亮 ');
  await addPhoto(phone, item.locator('.photo-box'));
  await addPhoto(phone, item.locator('.video-box'), '视频 1');
  await tapAgain(save);
  await phone.expectToast('保存成功');
  // Nobody reloads the items page here. The saved item calls its `refresh`, and the count comes
  // from the new list.
  await expect(items.locator('.count')).toHaveText('1');
  // The id and the paths differ from run to run, so they are taken out before the exact
  // comparison. `log_id` is kept to recognise the same report at head office.
  const { log_id, picPath, videoPath, ...sent } = phone.requests(saveItem)[0]!;
  expect(sent).toEqual({ score: '8', content: '橱窗灯光全亮', detail_id: '901', depot_id: '104' });
  expect([picPath, videoPath]).toEqual([expect.stringMatching(/^Style\//), expect.stringMatching(/^Attachment\//)]);

  await items.getByText('提交报告').click();
  await reply(phone, '提交后不能修改，确定提交?', '取消');
  // Declining must send nothing. Further down the list holds exactly one commit, the one that was
  // confirmed.
  expect(phone.requests(commit)).toEqual([]);
  await tapAgain(items.getByText('提交报告'));
  await reply(phone, '提交后不能修改，确定提交?');
  const report = await phone.page('html/depot/inspection_record');
  await expect(report.getByText('橱窗灯光全亮')).toBeHidden();
  await report.getByText('门头与橱窗').click();
  await expect(report.getByText('橱窗灯光全亮')).toBeVisible();
  // The one photo and the one video that were added both match `.photo`, hence 2.
  await expect(report.locator('.photo')).toHaveCount(2);
  // The items window has to be gone, so that going back from the report leads to the home page and
  // not to a list that was already handed in. It is polled because the window may close a little
  // later.
  await expect.poll(() => phone.windows()).toEqual(['test', 'inspection_record']);
  expect(phone.requests(commit)).toEqual([{ depot_id: '104', user_id }]);
  await phone.back();

  // The event `onCommitInspect` makes the home page load both its stores and its month anew, so
  // the date and the count change without a pull.
  await expect(store).toContainText(`上次巡店：${day()}`);
  await home.getByText('巡店记录').click();
  await expect(home.locator('.user .figure')).toHaveText(String(before + 1));
  const again = await phone.opened('html/depot/inspection_record', () =>
    home.locator('.records').getByText('上海静安店').click(),
  );
  await expect(again.getByText('门头与橱窗')).toBeVisible();

  const records = await phone.open('html/depot/inspection_records', { user: 'office', edition, title: '巡店查询' });
  const ofStore = await phone.opened('html/depot/inspection_record_depot', () => records.getByText('上海静安店').click());
  const found = ofStore.locator('.records').getByText('周明辉');
  const sameReport = await phone.opened('html/depot/inspection_record', () => found.click());
  await expect(sameReport.getByText('门头与橱窗')).toBeVisible();
  // Head office has reached the report through the store's calendar, yet it asks for the very id
  // that the inspector's evaluation was saved with.
  expect(phone.requests('keloBrelService.serviceCkdepot.VqCheckDeportDetailsQueryService').at(-1)).toEqual({ id: log_id });
  const counts = await phone.open('html/OA/report_analysis', { user: 'office', edition, title: '巡店报告' });
  await expect(counts.locator('tr', { hasText: '上海' })).toHaveText(/上海\s*1\s*1/);
});

test('a report that got no answer counts on the home page too, though its calendar is out of sight', async ({ phone }) => {
  const home = await phone.open('html/depot/inspection', { user, edition, title: '巡店管理' });
  const count = home.locator('.user .figure');
  // The figure is "-" until the month's reply has come, and `Number('-')` would be NaN. So a digit
  // is awaited before the count is read.
  await expect(count).toHaveText(/\d/);
  const before = Number(await count.textContent());
  const store = home.locator('.store', { hasText: '上海静安店' });
  const items = await phone.opened('html/depot/inspection_items', () => store.getByText('开始巡店').click());
  const item = await phone.opened('html/depot/inspection_item', () => items.getByText('门头与橱窗').click());
  await item.locator('.scores > [val="8"]').click();
  await item.locator('textarea').fill('橱窗灯光全亮');
  await item.getByRole('button', { name: '保存' }).click();
  await expect(items.locator('.count')).toHaveText('1');
  // Only the answer is lost: the server has taken the report, but the page can't know that. With
  // 'request', as for the upload in a later test, the call itself would be lost.
  phone.lose(commit, 'answer');
  await items.getByText('提交报告').click();
  await reply(phone, '提交后不能修改，确定提交?');
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.back();
  // The count can rise only if the kept reply for this month was forgotten, because `ask` would
  // otherwise give the old reply with the old number again.
  await expect(count).toHaveText(String(before + 1));
});

test('a report that was handed in is only to be read', async ({ phone }) => {
  const items = await phone.open('html/depot/inspection_items', { user, title: '巡店项目', params: { depot_id: '102' } });
  await expect(items.locator('.count')).toHaveText(/^[67]$/);
  await expect(items.getByText('提交报告')).toBeHidden();
  // In a report that was handed in, an item without an evaluation doesn't open. This tap is
  // expected to do nothing, which the single request at the end confirms.
  await items.locator('.row[state="0"]').first().click();
  const item = await phone.opened('html/depot/inspection_item', () => items.locator('.row[state="1"]').first().click());
  await expect(item.getByText('门头与橱窗')).toBeVisible();
  await expect(item.locator('.saved')).toContainText('评分');
  await expect(item.locator('textarea, .photo-add, .foot-bar').filter({ visible: true })).toHaveCount(0);
  expect(phone.requests(`${services}.VqQueryEvaluateInfoService`)).toHaveLength(1);
});

test('who saves decides about a photo that failed, and what went up once doesn’t go again', async ({ phone }) => {
  const item = await openItem(phone);
  const save = item.getByRole('button', { name: '保存' });
  await item.locator('.scores > [val="6"]').click();
  await item.locator('textarea').fill('已整改');
  await addPhoto(phone, item.locator('.photo-box'));
  await addPhoto(phone, item.locator('.photo-box'));
  let uploads = 0;
  // Loses the second upload alone. Of two photos the first arrives and the second fails, while the
  // later attempt, number 3, gets through.
  phone.lose('UploadFile', () => (++uploads === 2 ? 'request' : undefined));
  const mend = phone.refuse(saveItem, '服务繁忙');
  await save.click();
  await reply(phone, '有图片或视频上传失败，是否继续保存？', '取消');
  expect(phone.requests(saveItem)).toEqual([]);
  // A tap on the failed photo uploads it again. The next save must wait until no photo is failed
  // or loading, or it would ask its question once more.
  await item.locator('.photo.failed').click();
  await expect(item.locator('.photo.failed, .photo.loading')).toHaveCount(0);
  await tapAgain(save);
  await phone.expectToast('服务繁忙');
  await expect(item.locator('textarea')).toHaveValue('已整改');
  mend();
  await tapAgain(save);
  await phone.expectToast('保存成功');
  // Two uploads in the first save and one for the failed photo make 3. The two saves after that,
  // one refused and one accepted, add none.
  expect(uploads).toBe(3);
  expect(phone.requests(saveItem).at(-1)!.picPath.split(',')).toHaveLength(2);
});

test('an item takes six photos, and videos of six seconds', async ({ phone }) => {
  const photos = Array.from({ length: 6 }, (_, at) => `Style/Original/${at}.jpg`);
  // There are already six photos, so one more must be refused. The score 11 fits none of the
  // scores on offer, so none may be checked.
  const saved = { log_id: '9', content: '好', score: 11, picPath_Array: photos, isPicture: '1', isVideo: '1' };
  phone.answer(`${services}.VqQueryEvaluateInfoService`, () => saved);
  const item = await openItem(phone);
  await expect(item.locator('.photo-box .photo')).toHaveCount(6);
  await expect(item.locator('.scores > .checked')).toHaveCount(0);
  await item.locator('.photo-box .photo-add').click();
  await phone.expectToast('最多只能上传6张');
  // Puts a video of the given length in place of what the phone would pick. The function runs
  // inside the page, so the length is passed in as an argument and not taken from the test's
  // scope.
  const film = (duration: number) =>
    item.evaluate((seconds) => {
      const items = [{ path: `album://${seconds}.mp4`, type: 'video' as const, bytes: 9, duration: seconds }];
      device.media.pick = async () => ({ ok: true, items });
    }, duration);
  // 7 is just over the limit and 6 just on it. One video at the end therefore means that the first
  // was turned away and the second kept.
  for (const duration of [7, 6]) {
    await film(duration);
    await tapAgain(item.locator('.video-box .photo-add'));
    await phone.top.getByRole('button', { name: '录视频' }).click();
    if (duration === 7) await phone.expectToast('视频时长不能超过6秒');
  }
  await expect(item.locator('.video-box .photo')).toHaveCount(1);
});

test('a month is asked for once, and a failed one again', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2024-04-15T09:00:00+08:00'));
  const times = ['2024-03-31 10:00:00', '2024-03-31 09:00:00', '', '2024-02-29 15:00:00'];
  phone.answer(ofInspector, ({ text }) =>
    times
      .filter((time) => !time || time.startsWith(text('end_date').slice(0, 7)))
      .map((start_date, id) => ({ id, start_date, end_date: id ? start_date : '不详', department_name: `店铺${id}` })),
  );
  const params = { user_id, _userInfo: { USER_NAME: '周明辉', COUNTDEPOT: 3, NUMDEPOT: 21 }, date: '2024-03-31' };
  const page = await phone.open('html/depot/inspection_record_user', { user: 'office', title: '巡店报告', params });
  const rows = page.locator('.records .row');
  await expect(rows).toHaveText([/店铺0/, /店铺1\s*09:00/]);
  await expect(page.locator('.day-name')).toHaveText('2024-03-31 星期日');

  const mend = phone.refuse(ofInspector, '');
  await page.getByLabel('上个月').click();
  await expect(page.getByText('获取巡店报告记录失败')).toBeVisible();
  await expect(rows).toHaveCount(0);
  // A month that failed to load must not claim to be empty, so neither reports nor the words for
  // an empty day may appear.
  await expect(page.getByText('暂无数据')).toHaveCount(0);
  mend();
  phone.answer(ofInspector, () => [{ id: 5, start_date: times[3], end_date: times[3], department_name: '店铺5' }]);
  await page.getByText('重试').click();
  await expect(rows).toHaveText([/店铺5\s*15:00/]);
  await tapAgain(page.getByLabel('下个月'));
  // February cut the 31st to the 29th, and the step forward keeps the 29th instead of returning to
  // the 31st.
  await expect(page.locator('.day-name')).toHaveText('2024-03-29 星期五');
  await page.locator('.day[val="2024-03-31"]').click();
  // The service now answers with 店铺5 alone, so these two can only come from the reply that was
  // kept for March.
  await expect(rows).toHaveText([/店铺0/, /店铺1/]);
  // The 29th has not come yet.
  await tapAgain(page.getByLabel('下个月'));
  await expect(page.locator('.day-name')).toHaveText('2024-04-15 星期一');
  await pickMonth(phone, page, '03月');
  await expect(page.locator('.day-name')).toHaveText('2024-03-01 星期五');
  // March, February refused, February again, then April. Coming back to March twice adds no
  // request.
  expect(phone.requests(ofInspector).map(({ end_date }) => end_date)).toEqual([
    '2024-03-31',
    '2024-02-29',
    '2024-02-29',
    '2024-04-29',
  ]);
});

test('a month that was picked keeps the day, and blanks are no search', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2024-05-31T09:00:00+08:00'));
  phone.answer(monthOf, () => ({ signedList: [], user: { user_name: '周明辉', ckDepot_Count: 0 } }));
  const home = await phone.open('html/depot/inspection', { user, edition, title: '巡店管理' });
  await expect(home.locator('.store').first()).toBeVisible();
  await typeIn(home.locator('.ipt'), '   ');
  await expect(home.locator('.ipt')).toHaveValue('');
  const stores = `${services}.VqQueryUserDepotService`;
  // Opening the page has made the first request. The search must make another before the last one
  // is looked at.
  await expect.poll(() => phone.requests(stores).length).toBeGreaterThan(1);
  expect(phone.requests(stores).at(-1)).toMatchObject({ pageindex: '1', pagesize: '10', user_id, checkName: '' });
  await expect(home.locator('.store', { hasText: '绍兴柯桥店' }).locator('.row-side')).toHaveText('--');
  await home.getByText('巡店记录').click();
  await expect(home.locator('.day-name')).toHaveText('2024-05-31 星期五');
  await pickMonth(phone, home, '04月');
  // April has no 31st, so its last day is chosen.
  await expect(home.locator('.day-name')).toHaveText('2024-04-30 星期二');
  // May is loaded when the page opens and shown again by the tab, but asked for once.
  expect(phone.requests(monthOf).map(({ queryDate }) => queryDate)).toEqual(['2024-05', '2024-04']);
});

test('a store tells who worked on a day, and asks for each day once', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2024-04-15T09:00:00+08:00'));
  const attendance = 'keloBrelService.serviceCkdepot.ClockCountDepotByUserQueryService';
  phone.answer('keloBrelService.serviceCkdepot.VqCheckDeportByTimeQueryService', () => []);
  // One person has only an arrival and the other only a departure. The patterns below end with
  // `$`, so nothing may stand where a time is unknown.
  const people = [
    { user_id: '1002', user_name: '陈晓雯', in_date: '2024-04-15 08:55:00', out_date: '不详' },
    { user_name: '临时工', in_date: '', out_date: '2024-04-15 18:05:00' },
  ];
  phone.refuse(attendance);
  const params = { depot_id: '101', depot_info: { department_name: '杭州湖滨路店' } };
  const page = await phone.open('html/depot/inspection_record_depot', { user: 'office', title: '巡店报告', params });
  await page.getByText('店铺考勤').click();
  const card = page.locator('.slide_par');
  await expect(card.getByText('重试')).toBeVisible();
  await expect(card.locator('.usernum')).toHaveText('-');
  // `usernum` is 2 on all days, but only the 15th has people. The 14th thus shows the text for an
  // empty list.
  phone.answer(attendance, ({ text }) => ({ usernum: 2, datas: text('end_date') === '2024-04-15' ? people : [] }));
  await card.getByText('重试').click();
  const rows = card.locator('.row');
  await expect(rows).toHaveText([/陈晓雯\s*上班08:55\s*$/, /临时工\s*下班18:05\s*$/]);
  await page.locator('.day[val="2024-04-14"]').click();
  await expect(card.getByText('暂无考勤数据')).toBeVisible();
  await page.locator('.day[val="2024-04-15"]').click();
  await expect(card.locator('.usernum')).toHaveText('2');
  const days = phone.requests(attendance).map(({ end_date }) => end_date);
  // The 15th is there twice because its first request was refused. Returning to it from the 14th
  // uses the kept reply.
  expect(days).toEqual(['2024-04-15', '2024-04-15', '2024-04-14']);
  await tapAgain(page.getByText('店铺考勤'));
  await expect(rows.first()).toBeHidden();
  await page.locator('.day[val="2024-04-13"]').click();
  // The folded section still shows how many people worked there.
  await expect.poll(() => phone.requests(attendance)).toHaveLength(4);
  await expect(card.locator('.usernum')).toHaveText('2');
  await page.locator('.day[val="2024-04-15"]').click();
  await tapAgain(page.getByText('店铺考勤'));
  // This person has no `user_id`. The tap must not keep the next one from opening the attendance
  // of 陈晓雯.
  await rows.last().click();
  const month = await phone.opened('html/OA/attendance_records', () => rows.first().click());
  await expect(month.getByText('陈晓雯')).toBeVisible();
});
