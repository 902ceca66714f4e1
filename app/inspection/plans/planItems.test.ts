/*
 * Tests the flow in which each item has a page of its own. The first test walks from the kind of
 * visit to a finished report and meets each refusal on the way: no score, no photo, a failed
 * upload, an unchecked item. The second opens the item page directly and covers a failed read and
 * the limit on video length. Both make the backoffice refuse a request, and call the function they
 * got back to end the refusal.
 */
import { addPhoto, expect, reply, tapAgain, test } from '../../../tools/testing';
import { createReport, inspection, saveItem } from '../fixture';

const user = 'supervisor';

test('the earlier flow leads from the kind of visit to a report, item by item', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [shown, unscored] = db.inspectionItems;
  // One item needs a photo, the other gives no points.
  db.inspectionItems = [
    { ...shown!, needsPhoto: true },
    { ...unscored!, fullScore: 0, step: 0 },
  ];
  const types = await phone.open('html/check_depot/check_types', { user, title: '巡店' });
  await types.getByText('计划巡店', { exact: true }).click();
  const plans = await phone.page('html/check_depot/index');
  await plans.getByText('门店日常巡检').click();
  const stores = await phone.page('html/check_depot/check_plan');
  await stores.locator('.row', { hasText: '湖滨路店' }).click();
  const visit = await phone.page('html/check_depot/check_plan_items');
  const items = visit.locator('.ch-type-item');
  // The second item has a full score of 0, so it counts among the two items but adds nothing to
  // the 10 points.
  await expect(visit.locator('.ch-figures')).toHaveText('0/2项，0/10分');

  const first = await phone.opened('html/check_depot/check_plan_item', () => items.first().click());
  await first.getByText('保存').click();
  await phone.expectToast('请先评分');
  await first.locator('.scores > [val="7"]').click();
  await first.getByText('待整改', { exact: true }).click();
  await first.getByText('保存').click();
  await phone.expectToast('请上传图片');
  // While uploads are refused, the photo is on the page but can't reach the server. Even when the
  // user agrees to go on, the item still lacks its required photo.
  const mend = phone.refuse('UploadFile', '文件太大');
  await addPhoto(phone, first.locator('.photo-box'));
  await first.getByText('保存').click();
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await phone.expectToast('请上传图片');
  // None of the attempts so far may have sent a save.
  expect(phone.requests(saveItem)).toEqual([]);
  mend();
  await tapAgain(first.getByText('保存'));
  await phone.expectToast('保存成功');
  await expect(items.first()).toContainText(/已评\s*7\/10分，得分率70%/);
  // The photo's name is made during the run, so imgs is split off and checked by its pattern
  // alone.
  const [{ imgs, ...saved }] = phone.requests(saveItem);
  expect(imgs).toMatch(/^Style\/Original\/u\d+/);
  expect(saved).toMatchObject({ plan_detail_id: '6101', type_name: '陈列', score: '7', result: '0', upload_img: '1' });

  // One of the two items is still unchecked, which is enough to refuse the report.
  await visit.getByText('生成报告').click();
  await phone.expectToast('存在未检查项，不允许生成报告');
  const second = await phone.opened('html/check_depot/check_plan_item', () => items.last().click());
  // An item that gives no points must be rated too: only after the 0 is saved does it count as
  // checked.
  await second.locator('.scores > [val="0"]').click();
  await second.getByText('保存').click();
  await expect(items.last()).toHaveAttribute('check', '1');
  // Counted just before the report is made, so that the last check sees the one request that
  // follows it.
  const lists = phone.requests(`${inspection}.PageQueryCheckPlanListService`).length;
  await visit.getByText('生成报告').click();
  // Nobody has clocked in or out during this visit, so the page asks first.
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await phone.expectToast('生成报告成功');
  const [report] = phone.requests(createReport);
  // The totals are sums over both items: 10 + 0 possible points and 7 + 0 reached.
  expect(report).toEqual({ report_id: report!.report_id, is_rech: '0', rech_finish_date: '', total_score: '10', score: '7' });
  // The home page behind has loaded its list anew.
  await expect.poll(() => phone.requests(`${inspection}.PageQueryCheckPlanListService`)).toHaveLength(lists + 1);
});

test('an item that can’t be read can’t be saved until it is read again, and takes no long videos', async ({ phone }) => {
  // Set before the page opens, so that its very first read fails.
  const mend = phone.refuse(`${inspection}.QueryReportItemsService`);
  const report = phone.backoffice.db.inspectionReports.find(({ state }) => state === '0')!;
  const info = { PLAN_DETAIL_ID: '6101', ITEM_NAME: '橱窗', TOTAL_SCORE: 10, UPLOAD_IMG: '0' };
  const params = { report_id: report.id, info };
  const page = await phone.open('html/check_depot/check_plan_item', { user, title: '巡店内容', params });
  await expect(page.getByText('查询项目数据失败')).toBeVisible();
  await expect(page.getByText('保存')).toBeHidden();
  mend();
  await page.getByText('重试').click();
  // The score saved earlier is marked again once the item has been read.
  await expect(page.locator('.scores > .checked')).toHaveCount(1);
  await expect(page.getByText('保存')).toBeVisible();

  // A video may be ten seconds long, but not longer.
  for (const duration of [11, 10]) {
    // The function runs inside the page and can't see the test's variables, so the duration is
    // passed as an argument.
    await page.evaluate((seconds) => {
      device.media.pick = async () => ({ ok: true, items: [{ path: 'fs://film.mp4', type: 'video', duration: seconds }] });
    }, duration);
    await page.locator('.video-box .photo-add').click();
    await phone.top.getByRole('button', { name: '录视频' }).click();
    if (duration > 10) await phone.expectToast('视频不能超过10秒');
    // The 11 seconds come first, while the box is still empty: the refused video leaves 0 entries,
    // and the one of 10 seconds then makes 1.
    await expect(page.locator('.video-box .photo')).toHaveCount(duration > 10 ? 0 : 1);
  }
});
