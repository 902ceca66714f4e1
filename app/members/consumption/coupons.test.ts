/*
 * Checks the coupon reports from both ends: a coupon redeemed in a real cashier sale must raise
 * the figures of its group, and the drill-down must then lead through company and store to the
 * member. Results are read from the drawn table and from the requests that the phone has recorded.
 * Where exact wording of figures matters, a test replaces the server's answer with rows of its
 * own. The first test must read its figures before the sale, because it compares against them.
 */
import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { expect, test, typeIn } from '../../../tools/testing';
import type { Opening, TestPhone } from '../../../tools/testing/phone';
import { openBill, PatientClerk } from '../../cashier/fixture';

const groups = 'MiraBrelService.coupon.QueryCouponListService';
const use = 'MiraBrelService.coupon.QueryCouponUseAnalysisService';
const next = 'html/analysis/coupon_type';

const open = (phone: TestPhone, opening: Opening = {}) =>
  phone.open('html/analysis/coupon_types', { title: '权益券使用分析', ...opening });
const row = (page: Frame, name: string) => page.locator('.table-body .table-row', { hasText: name });
/**
 * Without the fixed cell on the left, index 0 is the first figure and not the name.
 */
const cells = (page: Frame, name: string) => row(page, name).locator('> :not(.fixed-cell-left)');

/** The coupons used, the bills and the amount of a row. "-" means that there is no amount. */
async function sold(page: Frame, name: string): Promise<(number | string)[]> {
  // Counting rows doesn't wait, so without this a table that is still loading would look like one
  // that lacks the group.
  await expect(page.locator('.table-body > :not(.load-more)').first()).toBeVisible();
  if (!(await row(page, name).count())) return [0, 0, '-'];
  const texts = await cells(page, name).allTextContents();
  // A count that is drawn as "-" turns into NaN and then into 0, so the caller can add 1 to it.
  return [Number(texts[1]) || 0, Number(texts[3]) || 0, texts[4]!];
}

test('a coupon that is used at the cashier counts for its group, company, store and member', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const type = db.couponTypes.find(({ name }) => name === '新会员30元券')!;
  // The coupon must be unused, still valid today and owned by a member of store 101, because the
  // drill-down below expects that store and its company.
  const coupon = db.coupons.find(
    ({ typeId, usedAt, validTo, memberId }) =>
      typeId === type.id && !usedAt && validTo >= day() && db.members.find(({ id }) => id === memberId)!.storeId === '101',
  )!;
  const member = db.members.find(({ id }) => id === coupon.memberId)!;
  const before = await sold(await open(phone), type.name);

  const bill = openBill(phone, 1);
  Object.assign(bill.lines[0]!, { tagPrice: 1000, price: 1000 });
  Object.assign(bill, { memberId: member.id, couponCodes: [coupon.code] });
  await new PatientClerk(phone, { way: '现金' }).sell();
  expect(coupon.billId).toBe(bill.id);

  let page = await open(phone);
  // The report is read again until both counts have risen by one. The amount is cut off, because
  // only the counts are compared.
  await expect
    .poll(async () => (await sold(page, type.name)).slice(0, 2))
    .toEqual([Number(before[0]) + 1, Number(before[1]) + 1]);
  const store = db.stores.find(({ id }) => id === '101')!;
  const company = db.companies.find(({ id }) => id === store.companyId)!;
  for (const [tapped, found] of [
    [type.name, company.name],
    [company.name, store.name],
    [store.name, member.name],
  ] as const) {
    // Every step opens the same page with other parameters, so the next tap has to go to the
    // window that was just opened.
    page = await phone.opened(next, () => row(page, tapped).click());
    await expect(row(page, found)).toBeVisible();
    await expect(page.locator('.common-date-types .active')).toHaveText('今日');
  }
  await expect(cells(page, member.name).nth(1)).toHaveText('1');
  await expect(page.locator('.parent-name')).toHaveText(store.name);
  // Each level sends just the id of the row that was tapped: the company's on the second request,
  // and on the third the store's without the company's.
  expect(phone.requests(use).map(({ select_type, dealer_ids, depot_ids }) => [select_type, dealer_ids, depot_ids])).toEqual([
    ['1', '', ''],
    ['2', company.id, ''],
    ['3', '', store.id],
  ]);
  // Members are the last level. Their rows lose the tap attribute, so the tap must leave the
  // windows as they are.
  const windows = await phone.windows();
  await row(page, member.name).click();
  expect(await phone.windows()).toEqual(windows);
});

test('figures are written as they are due, and a head turns its own direction', async ({ phone }) => {
  const group = { coupontype_id: 'Q1', coupontype_name: '甲', used_count: '', user_rate: 0, sale_bill: 3, discount_rate: 88.888 };
  phone.answer(groups, () => [
    { ...group, issue_count: 0, sale_sum: 123456 },
    { ...group, coupontype_name: '乙', issue_count: 5, sale_sum: 9999.5, discount_rate: '' },
  ]);
  const page = await open(phone);
  // An empty or zero count becomes "-", but a rate of 0 stays "0%". 123456 is shortened to 12.3万,
  // and 88.888 is rounded to 88.89%.
  await expect(cells(page, '甲')).toHaveText(['-', '-', '0%', '3', '12.3万', '88.89%']);
  await expect(cells(page, '乙')).toHaveText(['5', '-', '0%', '3', '9999.5', '-']);
  const last = () => {
    const { order_column, order_type } = phone.requests(groups).at(-1)!;
    return [order_column, order_type];
  };
  // A tap on the current head turns its direction from 1 to 0. Another head starts with 1, and
  // going back to the first finds its 0 again, so a head keeps its own direction.
  expect(last()).toEqual(['1', '1']);
  await page.getByRole('button', { name: '发送总量' }).click();
  await expect.poll(last).toEqual(['1', '0']);
  await page.getByRole('button', { name: '消费金额' }).click();
  await expect.poll(last).toEqual(['5', '1']);
  await page.getByRole('button', { name: '发送总量' }).click();
  await expect.poll(last).toEqual(['1', '0']);
});

test('an edition has groups of its own to begin with, and head office no store', async ({ phone }) => {
  const last = () => phone.requests(groups).at(-1)!;
  const params = { dateType: '4', begDate: day(-60), endDate: day() };
  const page = await open(phone, { edition: 'tkw', user: 'office', params });
  await expect(page.locator('.table-body .table-row')).toHaveCount(8);
  expect(last()).toMatchObject({ depot_ids: '', beg_date: `${day(-60)} 00:00:00`, end_date: `${day()} 23:59:59` });
  expect(last().coupontype_ids.split(',')).toHaveLength(8);
  await page.getByText('全部', { exact: true }).click();
  await expect.poll(() => page.locator('.table-body .table-row').count()).toBeGreaterThan(8);
  // The "全部" tab leaves the parameter out altogether, unlike the empty string that a page without
  // an edition sends below.
  expect(last().coupontype_ids).toBeUndefined();
  // This group isn't among the edition's eight, so it can be found only once the restriction is
  // gone.
  await typeIn(page.locator('.ipt'), 'Q00001563');
  await expect(page.locator('.table-body .table-row')).toHaveCount(1);

  await expect((await open(phone, { params })).locator('.table-body .table-row').first()).toBeVisible();
  expect(last()).toMatchObject({ depot_ids: '101', coupontype_ids: '' });
});
