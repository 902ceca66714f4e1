/*
 * Checks the member page of the `tkw` edition in a test phone, from the charts and the list of
 * purchases to tags, levels, the photo and the change of clerk. The tests work against a
 * backoffice whose data they can alter, and replace or refuse single services where a special
 * answer is needed. `open` starts the page as a clerk unless another user is named, and
 * `tapLastBar` turns a drawn bar into a tap. Pages opened by a tap are then checked by their
 * window's parameters and their content.
 */
import '../../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../../backoffice/server/days';
import { expect, pickPhoto, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';
import { giveTo } from '../../list/fixture';
import { expectChart, newcomer, opened, regular, sell, thisYear } from '../fixture';

const topic = 'MiraBrelService.Vip';
const open = (phone: TestPhone, vip_id: string, user = 'clerk') =>
  phone.open('html/vip/index', { edition: 'tkw', user, title: '会员详情', params: { vip_id, editable: '0' } });

/** Taps the foot of the rightmost bar, which is found by its colour. */
async function tapLastBar(page: Frame, place: string) {
  const canvas = page.locator(`${place} canvas`);
  // Reads one row of pixels at half the canvas height and walks left from the right edge until red
  // and blue match the bar colour #CAB47B. Canvas pixels are scaled to layout pixels: at width 750
  // shown as 375, x 600 becomes 300, and the 4 taken off moves the tap inside the bar. If no bar
  // is there, x ends at 0.
  const find = () =>
    canvas.evaluate((element: HTMLCanvasElement) => {
      const { width, height, clientWidth } = element;
      const { data } = element.getContext('2d')!.getImageData(0, height / 2, width, 1);
      let x = width - 1;
      while (x > 0 && !(data[x * 4] === 0xca && data[x * 4 + 2] === 0x7b)) x--;
      return x && { x: (x * clientWidth) / width - 4, y: element.clientHeight / 2 };
    });
  // The chart may not be drawn yet, and 0 counts as not found, so the search is repeated until it
  // gives a position.
  await expect.poll(find).toBeTruthy();
  await canvas.click({ position: (await find()) || undefined });
}

test("this month's bar lists the bill, and each of its lines opens its own colour", async ({ phone }) => {
  const { id } = newcomer(phone);
  const { bill, skus } = sell(phone, id);
  const page = await open(phone, id);
  await tapLastBar(page, '.months');
  // The first eight characters of the day, such as 2024-05-, are completed with 01 to the start of
  // the month.
  expect(await opened(phone, 'vipOrderWin')).toMatchObject({ dateType: '4', begDate: `${day().slice(0, 8)}01` });
  const orders = await phone.page('html/vip/order/list');
  await expect(orders.locator('.card')).toHaveText([new RegExp(bill.code)]);
  await expect(orders.locator('.figures .figure')).toHaveText(['1', '¥600']);
  for (const [at, { styleId, colorId }] of skus.entries()) {
    // Each round opens the same page again. The frames from before the tap are handed on so that
    // the newly opened one can be told from them.
    const former = phone.top.frames();
    await orders.locator('.card .row').nth(at).click();
    expect(await opened(phone, `styleDetailWin_${styleId}`)).toMatchObject({ color_id: colorId, depot_id: '101', vip_id: id });
    await expect((await phone.page('html/style/style', former)).locator('.info')).toContainText(styleId);
    await phone.back();
    // The style window has to be gone before the next line is tapped, or the tap could land on it.
    await expect.poll(async () => (await phone.windows()).at(-1)).toBe('vipOrderWin');
  }
  await phone.back();
  await tapLastBar(page, '.years');
  // The same purchase must also be reachable by the year's bar, this time with the whole year as
  // its range.
  expect(await opened(phone, 'vipOrderWin')).toMatchObject({ begDate: `${thisYear}-01-01`, endDate: `${thisYear}-12-31` });
});

test('purchases come page by page, for twelve months unless told otherwise', async ({ phone }) => {
  const { id } = newcomer(phone);
  // One bill more than the page size of 15, so the last one needs a second request.
  for (let count = 0; count < 16; count++) sell(phone, id);
  const page = await phone.open('html/vip/order/list', { edition: 'tkw', params: { vip_id: id } });
  // The sum is that of all sixteen bills, 16 × 600, although only the first page has been asked
  // for.
  await expect(page.locator('.amount')).toHaveText('¥9,600');
  await page.locator('.card').last().scrollIntoViewIfNeeded();
  await expect(page.locator('.card')).toHaveCount(16);
  // A negative month rolls back into the year before: in January, 0 - 11 gives February of last
  // year.
  const first = new Date(thisYear, new Date().getMonth() - 11, 1);
  expect(new Date(phone.requests(`${topic}.QueryVipBuyRecordService`)[0]!.beg_date)).toEqual(first);
});

test("the header and the charts read the server's many spellings", async ({ phone }) => {
  phone.answer(`${topic}.QueryVipDetailService`, () => [
    {
      VIP_NAME: '苏晚晴',
      vip_retail_sums: 123456,
      vip_score: 8,
      vip_issue_date: '2024/3/5',
      isWechatVip: '微信会员',
      isTMailVip: '0',
    },
  ]);
  // The years come latest first and as numbers, yet the chart must run from 2019 to 2023.
  phone.answer(`${topic}.QueryVipYearContributionService`, () =>
    [2023, 2019].map((year) => ({ date_type: year, history_sale_sum: 1 })),
  );
  // Here the rows are wrapped in `date` and out of order, which covers both `rowsIn` and the
  // sorting of months.
  phone.answer(`${topic}.QueryVipMonthContributionService`, () => ({
    date: ['2024-11', '2024-03'].map((date_type) => ({ date_type, history_sale_sum: 2 })),
  }));
  // The tags come as JSON text. The group without a type name must leave no trace in the page.
  phone.answer(`${topic}.QueryVipLableService`, () =>
    JSON.stringify([{ mList: [{ type_name: '' }] }, { mList: [{ type_name: '风格', option_datavalue: '通勤' }] }]),
  );
  // One refused service may spoil its own section, which then offers a retry, but not the header
  // or the charts.
  phone.refuse(`${topic}.QueryVipCareTaskAndRecordCountService`, '统计繁忙');
  const page = await open(phone, '70001', 'office');
  // 123456 is shortened to 12.3万元, the slashed date gets dashes and zeros, and a count that is
  // absent from the answer leaves its bare unit.
  await expect(page.locator('.record .figure')).toHaveText(['12.3万元', '8分', '张', '2024-03-05', '是', '否']);
  await expect(page.locator('.vip-ops-btn')).toHaveText(['修改专属导购']);
  await expect(page.locator('.tags')).toHaveText('风格：通勤');
  await expect(page.locator('.care')).toHaveText('统计繁忙重试');
  await expectChart(page, '.years', '2019 1，2023 1');
  await expectChart(page, '.months', '03 2，11 2');

  await page.getByAltText('头像').click();
  await page.getByText('优惠券').click();
  await page.getByText('会员等级').click();
  // For this user the taps on the photo and the coupons open no window; the level is the one that
  // does.
  await expect.poll(() => phone.windows()).toEqual(['test', 'VipLevelWin']);
});

test('tags are read anew when they change, and the level history ends in her card', async ({ phone }) => {
  const her = regular(phone);
  const page = await open(phone, her.id);
  await expect(page.locator('.tags')).toContainText('穿衣风格：');
  // The tags are emptied behind the page's back, so it can learn of it only through the event sent
  // next.
  phone.backoffice.db.memberTags = [];
  await page.evaluate(() => core.VekApiUI.sendEvent('onvipLabelChange'));
  await expect(page.locator('.tags')).toHaveText('暂无标签数据');
  // Read before the level window opens, to compare the current card with the newest entry, which
  // stands first.
  const card = await page.locator('.level').innerText();
  await page.getByText('会员等级').click();
  const levels = (await phone.page('html/vip/level/list')).locator('.row');
  await expect(levels.first()).toContainText(card);
  await expect(levels.last()).toContainText(her.joinedOn);
});

test('a new photo is saved, and shows at once in her row of the member tab', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { edition: 'tkw', title: '会员' });
  const row = list.locator('.row[vip_id]').first();
  const id = await row.getAttribute('vip_id');
  // `Object.assign` returns the stored record itself, so `her.photo` later shows what the server
  // has saved.
  const her = Object.assign(
    phone.backoffice.db.members.find((one) => one.id === id)!,
    { photo: '' },
  );
  // Not awaited here, because the event comes only after the photo is picked further down. Waiting
  // at this point would block the test.
  const told = list.evaluate(
    () => new Promise<any>((resolve) => core.VekApiUI.addEventCallback('onVipHeadPhotoChange', resolve)),
  );
  await row.locator('.row-title b').click();
  const page = await phone.page('html/vip/index');
  await page.getByAltText('头像').click();
  await pickPhoto(phone);
  await phone.expectToast('会员头像更改成功');
  const { fileUrl, ...saved } = await told;
  expect(her.photo).not.toBe('');
  expect(saved).toMatchObject({ vip_id: her.id, vip_photo: her.photo });
  await expect(page.getByAltText('头像')).toHaveAttribute('src', fileUrl);
  await phone.back();
  // The photo comes from the phone, or from the server if the list has been read anew since.
  await expect(row.locator(`img[src="${fileUrl}"], img[src$="/${her.photo.split('/').at(-1)}"]`)).toBeVisible();
  // An image that failed to load can still be visible, but its natural width is 0.
  await expect.poll(() => row.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
});

test('head office gives a member to a clerk of her own store, and sees her on when she cannot be read anew', async ({
  phone,
}) => {
  const her = regular(phone);
  const page = await open(phone, her.id, 'office');
  await page.getByText('修改专属导购').click();
  expect(await opened(phone, 'chooseClerk')).toMatchObject({ depot_id: her.storeId });
  // Refused after the page has been read once, so that only the new reading fails.
  phone.refuse(`${topic}.QueryVipDetailService`);
  await giveTo(phone, '林静怡');
  await phone.expectToast('获取会员信息失败');
  // Gives a late closing of the page time to happen, since an immediate check would pass too
  // early.
  await phone.top.waitForTimeout(1500);
  expect(await phone.windows()).toEqual(['test']);
  await expect(page.locator('.name')).toContainText(her.name);
});
