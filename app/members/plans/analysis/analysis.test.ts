/*
 * Drives the two analysis pages on a test phone and checks the parameters of their requests. The
 * first test follows one page through week, year and a period of the user's own; the second goes
 * from a filtered search to the window of a plan.
 */
import { expect, test } from '../../../../tools/testing';

const service = 'keloBrelService.service_plan.FdAnalysisQueryService';

test('the results of the plans follow the period, which begins on Sunday', async ({ phone }) => {
  const page = await phone.open('html/reorder/plan_analysis', { title: '返单分析', user: 'manager' });
  await expect.poll(() => phone.requests(service).length).toBe(1);
  const [week] = phone.requests(service);
  // Noon is added because a bare date is read as UTC and could fall on the day before in local
  // time. Day 0 is Sunday and 6 is Saturday.
  const days = [week!.start_time, week!.end_time].map((day) => new Date(`${day}T12:00:00`).getDay());
  expect(days).toEqual([0, 6]);

  await page.getByText('本年').click();
  await expect(page.locator('.card').first()).toContainText('达成金额');
  const [year] = phone.requests(service).slice(-1);
  await page.getByText('自定义').click();
  const picker = await phone.opened('html/UI/datechoose_pop', () => page.locator('#begin').click());
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  // Only the first day was picked, so the last day must still be that of the year shown before.
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject({ type: '3', end_time: year!.end_time, must_sale: '1' });
  // One request each for the week, the year and the picked day. Switching to an own period must
  // not send a fourth.
  expect(phone.requests(service)).toHaveLength(3);
});

test('a plan leads from its results to its goods, and the days asked for are those of the search', async ({ phone }) => {
  const api = 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_SinglePlanaAnalysed';
  const page = await phone.open('html/reorder/analysis', { title: '返单计划分析', user: 'manager' });
  await expect(page.getByText('请搜索或筛选返单计划')).toBeVisible();
  await page.getByText('筛选', { exact: true }).click();
  await page.getByRole('listbox', { name: '销售日期' }).getByText('本年').click();
  await page.getByText('确定').click();
  await page.locator('.card').first().click();
  await expect.poll(() => phone.windows()).toContain('order_plan');
  const [asked] = phone.requests(api);
  // The list counts pages from 1 but the service from 0. Only the sale days were chosen, so the
  // parameters for the plan days must be absent, not empty.
  expect(asked).toMatchObject({ pageIndex: '0', billset_begdate: expect.stringMatching(/-01-01$/) });
  expect(asked).not.toHaveProperty('begdate');
});
