/*
 * Tests the counting of visitors through the pages that record, list and evaluate them. The first
 * test follows the same few entries from the counting page to the history, the conversion and the
 * sales reports, so its later figures depend on the earlier steps. The others cover quick taps
 * with late or lost answers, and the sorting of the ranking.
 */
import { day } from '../../../backoffice/server/days';
import { expect, tapAgain, tapBar, test } from '../../../tools/testing';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const visits = 'mira-service-mobile/api/mobile/entershop';

test('customers whom a clerk counts stand in total, history, detail and conversion, and a sale makes one a buyer', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  // The sample bill has to be picked before the store's bills are removed. A copy of it later
  // becomes the store's single sale, which makes the number of buyers exactly 1.
  const model = db.bills.find(({ storeId, type }) => storeId === '101' && type === 18)!;
  db.entries = [];
  db.bills = db.bills.filter(({ storeId }) => storeId !== '101');

  const page = await phone.open('html/store_sign', { title: '进店登记', params: { rightBtnText: '进店登记历史' } });
  const total = page.locator('.total .figure');
  await expect(total).toHaveText('0人');
  await page.getByText('21-24').click();
  await page.getByText('+5').click();
  await expect(total).toHaveText('5人');
  // After a refusal the number stays the same: no customers are added, and none disappear.
  const mend = phone.refuse(`${procedures}/Mobile_Input_EnterData`);
  await page.getByText('+2').click();
  await phone.expectToast('登记进店信息失败');
  mend();
  // The refused tap has left the part of the day chosen. The next tap on it clears the choice, so
  // that the following entry gets the present time.
  await expect(page.locator('.slots .checked')).toHaveText('21-24');
  await page.getByText('21-24').click();
  // Here the server does its work and just the answer is lost. The visitor therefore counts, and
  // the total goes from 5 to 6.
  phone.lose(`${procedures}/Mobile_Input_EnterData`, 'answer');
  await page.getByText('+1').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(total).toHaveText('6人');
  // Refused requests are recorded too: the three are +5, the refused +2, which is skipped here,
  // and +1.
  const [inSlot, , now] = phone.requests(`${procedures}/Mobile_Input_EnterData`);
  expect(inSlot).toMatchObject({ clerk_id: '3001', department_id: '101', enter_num: '5', opr_name: '林静怡' });
  // The time is picked at random within 21-24, so the hour can be 21, 22 or 23.
  expect(inSlot!.enter_date).toMatch(new RegExp(`^${day()} 2[123]:\\d\\d:\\d\\d$`));
  expect(Math.abs(Date.now() - new Date(now!.enter_date.replace(' ', 'T')).getTime())).toBeLessThan(60_000);
  await page.locator('.row', { hasText: '1人' }).getByLabel('删除').click();
  await expect(total).toHaveText('5人');
  await expect(page.locator('.row')).toHaveCount(1);
  // The list counts its pages from 1, but this service expects the first page as 0.
  expect(phone.requests(`${procedures}/Mobile_Output_EnterDataByDate`)[0]).toMatchObject({ pageindex: '0', pagesize: '15' });

  const header = await phone.page('base');
  const history = await phone.opened('html/store_history', () => header.locator('.rig-btn').click());
  await expect(history.locator('.figures .figure')).toHaveText(['5人', '5人']);
  const detail = await phone.opened('html/store_history_detail', () => history.locator('.row').click());
  await expect(detail.locator('.row')).toHaveText(/林静怡\s*21-24\s*5人/);
  await detail.getByText('9-12').click();
  await expect(detail.getByText('暂无数据')).toBeVisible();
  await detail.getByText('全天').click();
  const clerks = await phone.opened('html/main/choose_clerk_list', () => detail.getByText('请选择').click());
  for (const name of ['崔蕾', '蒋莹']) await clerks.getByText(name).click();
  await tapBar(phone, '确定');
  // Names and ids come in the order of the picker's answer, which here is not the order of the
  // taps.
  await expect(detail.locator('.names')).toHaveText('蒋莹、崔蕾');
  await expect(detail.getByText('暂无数据')).toBeVisible();
  expect(phone.requests(`${visits}/page/detail`).at(-1)).toMatchObject({
    clerkIds: '3006,3005',
    timeType: '0',
    startDate: day(),
  });

  const clerkShares = [{ clerkId: '3001', percent: 100 }];
  // The sale at 21:30 belongs wholly to the clerk who counted the visitors. With 5 visitors and 1
  // buyer, the conversion is 1 / 5 = 20%.
  db.bills.push({ ...model, id: '999', code: 'T999', soldAt: `${day()} 21:30:00`, clerkShares });
  const ranking = await phone.open('html/conversion', { user: 'manager', title: '进店转化率' });
  await expect(ranking.locator('.list .common-list-item')).toHaveText(/林静怡\s*5\s*1\s*20%/);
  await expect(ranking.locator('.card-title')).toHaveText('进店 5人（转化率：20.0%）');
  await ranking.getByText('15-18').click();
  await expect(ranking.getByText('暂无数据')).toBeVisible();

  const sales = await phone.open('html/depot/salesan_alysis', { user: 'manager', title: '店员销售分析' });
  await expect(sales.locator('.sales .list .common-list-item').first()).toContainText('林静怡');
  const report = await phone.open('html/depot/depot_daily', { user: 'manager', title: '店铺日报' });
  const sold = model.lines.reduce((sum, { quantity, price }) => sum + quantity * price, 0);
  await expect(report.locator('.list .common-list-item').first()).toContainText(
    new RegExp(`林静怡\\s*${sold.toLocaleString('en-US')}`),
  );
});

test('each quick tap counts a customer, though no answer is there yet or one gets lost', async ({ phone }) => {
  phone.backoffice.db.entries = [];
  const page = await phone.open('html/store_sign', { title: '进店登记' });
  const total = page.locator('.total .figure');
  await expect(total).toHaveText('0人');
  // No answer arrives until `release` is called, so all five taps are made while the first is
  // still unanswered.
  const release = phone.hold(`${procedures}/Mobile_Input_EnterData`);
  for (const _ of '12345') await page.getByText('+1').click();
  release();
  await expect(total).toHaveText('5人');
  await expect(page.locator('.row')).toHaveCount(5);
  phone.lose(`${procedures}/Mobile_Input_EnterData`, 'answer');
  for (const _ of '123') await page.getByText('+1').click();
  await expect(total).toHaveText('8人');
});

test('the conversion ranks by each head, which falls again after another was chosen', async ({ phone }) => {
  const page = await phone.open('html/conversion', { user: 'office', title: '进店转化率' });
  const asked = () =>
    phone
      .requests(`${visits}/page/conversion`)
      .flatMap((one) => (one.pageIndex === '1' ? [`${one.orderColumn} ${one.orderType}`] : []));
  await expect(page.locator('.head-name')).toHaveText('店铺');
  for (const [at, head] of ['进店人数', '进店人数', '消费人数', '进店人数'].entries()) {
    await tapAgain(page.getByText(head));
    // Opening the page has already asked once, so the tap at index 0 must bring the count to 2.
    // Waiting for it keeps the order of the requests certain.
    await expect.poll(() => asked().length).toBe(at + 2);
  }
  // The second tap on the same head turns the direction round. The last tap is descending again,
  // because choosing 消费人数 in between has reset the visitors' column.
  expect(asked()).toEqual(['CONVERSION DESC', 'ENTER_NUM DESC', 'ENTER_NUM ASC', 'VIP_NUM DESC', 'ENTER_NUM DESC']);
});
