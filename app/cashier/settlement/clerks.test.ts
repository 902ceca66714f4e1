/*
 * Drives the settlement page's clerk list in a browser and compares the percentages on screen with
 * the requests sent and with the bill in the test's backoffice. The helpers refer to a clerk by
 * position in the first three of store 101, so an index means the same person in the bill, on the
 * page and in the staff figures. Changing the bill object directly stands for a change made
 * elsewhere while the page is open.
 */
import type { Frame } from '@playwright/test';
import { storeClerks } from '../../../backoffice/cashier/bills/clerks';
import { credited } from '../../../backoffice/reports/figures';
import { expect, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout } from '../fixture';
import { enter, open, settle, tapTo } from './fixture';

const three = (phone: TestPhone) => storeClerks(phone.backoffice.db, '101').slice(0, 3);
/**
 * Shares go to the clerks by position, so two numbers make a bill without the third clerk.
 */
const sharesOf = (phone: TestPhone, ...percents: number[]) => ({
  clerkShares: percents.map((percent, at) => ({ clerkId: three(phone)[at].id, percent })),
});
const shown = (page: Frame) => page.locator('.clerks .figure');
/**
 * Keeps the type in which a percentage was sent: in the default edition a typed share goes out as
 * a string, a calculated one as a number.
 */
const sent = (phone: TestPhone) =>
  phone
    .requests(`${checkout}.CheckOutSaveChooseClerk`)
    .map(({ clerk_list }) => JSON.parse(clerk_list).map(({ sale_percent }: { sale_percent: unknown }) => sale_percent));

/**
 * Needs a bill that already has the first clerk, who is expected to be checked when the chooser
 * opens.
 */
async function chooseAll(phone: TestPhone, page: Frame, folder = 'shop') {
  const chooser = await tapTo(phone, page.getByText('选择营业员'), `html/${folder}/choose_clerks`);
  await expect(chooser.locator('.checked')).toHaveCount(1);
  // Tapped in reverse, yet the bill is later expected in the order of `three`, so the order of
  // tapping must not matter.
  for (const { name } of three(phone).slice(1).reverse()) await chooser.getByText(name).click();
  await chooser.getByRole('button', { name: '确定' }).click();
}

async function setShare(phone: TestPhone, page: Frame, at: number, value: string) {
  const dialog = await tapTo(phone, shown(page).nth(at), 'html/UI/modal_dialog_input');
  await dialog.locator('.ipt').fill(value);
  await dialog.getByText('确定').click();
}

/** The sales that the store's staff list credits to the three clerks. */
async function soldToday(phone: TestPhone): Promise<number[]> {
  const staff = await phone.open('html/clerk/list', { user: 'manager', title: '店员管理' });
  const lines = three(phone).map(({ name }) => staff.locator('.clerk', { hasText: name }).getByText('今日业绩').innerText());
  // Drops label, currency sign and commas, which would make Number return NaN.
  return (await Promise.all(lines)).map((line) => Number(line.replace(/[^-\d.]/g, '')));
}

test('three clerks share a sale, one share is changed, and the sale is credited so', async ({ phone }) => {
  test.setTimeout(60_000);
  const before = await soldToday(phone);
  const { page, bill } = await open(phone, sharesOf(phone, 100), { price: 1057 });
  await chooseAll(phone, page);
  await expect(shown(page)).toHaveText(['33.3334%', '33.3333%', '33.3333%']);
  await setShare(phone, page, 2, '40.1');
  // The first clerk makes up the difference: 40.1 − 33.3333 = 6.7667, and 33.3334 − 6.7667 =
  // 26.5667.
  await expect(shown(page)).toHaveText(['26.5667%', '33.3333%', '40.1%']);
  expect(sent(phone)).toEqual([
    [33.3334, 33.3333, 33.3333],
    [26.5667, 33.3333, '40.1'],
  ]);

  const details = await tapTo(phone, page.locator('.goods .row'), 'html/shop/shop_account_details');
  await expect(details.locator('.row')).toHaveText(/折扣 0.846.*¥1,057/s);
  await phone.back();

  await enter(phone, page, '现金', '1057');
  await expect((await settle(phone, page)).getByText('收款成功')).toBeVisible();
  expect(bill).toMatchObject({ state: 'settled', ...sharesOf(phone, 26.5667, 33.3333, 40.1) });
  expect(credited(bill, three(phone)[2].id)).toBeCloseTo(1057 * 0.401);
  const risen = (await soldToday(phone)).map((sum, at) => sum - before[at]);
  expect(risen).toEqual([0.265667, 0.333333, 0.401].map((share) => expect.closeTo(1057 * share, 1)));
});

test('a change starts from the shares that the server has now, and none falls below 0', async ({ phone }) => {
  const { page, bill } = await open(phone, sharesOf(phone, 40, 35, 25));
  await setShare(phone, page, 0, '80');
  // Here the second clerk would have to give 40 of his 35.
  await expect(phone.top.getByText('不能小于0')).toBeVisible();
  Object.assign(bill, sharesOf(phone, 20, 55, 25));
  await setShare(phone, page, 0, '50');
  await expect(shown(page)).toHaveText(['50%', '25%', '25%']);

  // The page still shows three clerks, so its third one is unknown to the server.
  Object.assign(bill, sharesOf(phone, 70, 30));
  await setShare(phone, page, 2, '10');
  await expect(phone.top.getByText('没有找到要删除的营业员')).toBeVisible();
  await expect(shown(page)).toHaveCount(2);
  await page.getByRole('button', { name: '移除' }).first().click();
  await expect(shown(page)).toHaveText(['100%']);
  await tapAgain(page.getByRole('button', { name: '移除' }));
  await expect(phone.top.getByText('请至少选择一位营业员')).toBeVisible();
  // The refused changes sent nothing. The second entry is the removal, which hands the whole sale
  // to the clerk who stays.
  expect(sent(phone)).toEqual([['50', 25, 25], [100]]);
});

test('edition ruvo shares in hundredths, and a presale does so unless each line has one clerk', async ({ phone }) => {
  phone.setParameter('5066', '2');
  const { page } = await open(phone, sharesOf(phone, 100), { folder: 'presale', edition: 'ruvo' });
  await chooseAll(phone, page, 'presale');
  await expect.poll(() => sent(phone)).toEqual([['33.34', '33.33', '33.33']]);

  // Same parameter and edition, but a shop sale: the goods carry the clerks and the shared list is
  // hidden.
  const shop = await open(phone, sharesOf(phone, 100), { edition: 'ruvo' });
  await expect(shop.page.locator('.goods')).toHaveClass(/with-clerks/);
  await expect(shop.page.locator('.clerks')).toBeHidden();
});
