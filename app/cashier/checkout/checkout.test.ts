import type { Frame } from '@playwright/test';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { Refusal } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, members, openBill, setParameter } from '../fixture';

/** The store's open bill with one piece on it, at the checkout. */
async function open(phone: TestPhone, mode = 0): Promise<{ page: Frame; bill: Bill }> {
  const bill = openBill(phone, 1, mode);
  const params = { bill_id: bill.id, department_id: '101', ssums: bill.lines[0]!.price };
  const page = await phone.open(`html/${mode === 2 ? 'presale' : 'shop'}/shop_account_cards`, { title: '订单信息', params });
  await expect(page.locator('.vek-switch.checked')).toHaveCount(2);
  return { page, bill };
}

async function goOn(page: Frame): Promise<void> {
  // A quicker one would count as the second half of a double tap.
  await page.waitForTimeout(300);
  // As long as the page is busy it takes no second one.
  await expect(page.getByRole('status')).toBeHidden();
  await page.getByRole('button', { name: '去收款' }).click();
}

test('the bill keeps its member until another one is known', async ({ phone }) => {
  const [first, second] = members(phone);
  const bill = openBill(phone);
  bill.memberId = first!.id;
  const { page } = await open(phone);
  const box = page.getByPlaceholder('卡号或手机号');
  const bindings = () => phone.requests(`${checkout}.CheckOutUpdateVip`);
  await expect(page.locator('.vip')).toContainText(first!.name);

  // Who only looks changes nothing.
  await box.focus();
  await box.blur();
  expect(bindings()).toEqual([]);

  await box.fill('NOBODY');
  await box.press('Enter');
  await expect(phone.top.getByText('没有找到该会员')).toBeVisible();
  await expect(box).toHaveValue(first!.cardNo);
  expect(bill.memberId).toBe(first!.id);

  await box.fill(second!.mobile);
  await box.press('Enter');
  await expect(page.locator('.vip')).toContainText(second!.name);
  await expect(box).toHaveValue(second!.cardNo);

  await page.getByLabel('不记会员').click();
  await expect(page.locator('.vip')).toBeEmpty();
  expect(bill.memberId).toBe('');
  expect(bindings()).toHaveLength(3);
});

test('a member whose number is just typed is on the bill before it is paid; an unknown one stops the sale', async ({ phone }) => {
  const [member] = members(phone);
  const { page, bill } = await open(phone);
  const box = page.getByPlaceholder('卡号或手机号');
  await box.fill('NOBODY');
  await goOn(page);
  await expect(phone.top.getByText('没有找到该会员')).toBeVisible();
  expect(phone.requests('BBJ7')).toHaveLength(0);

  // Nobody has to type a number again because the network failed.
  await phone.network('lost');
  await box.fill(member!.mobile);
  await goOn(page);
  await expect(page.getByRole('button', { name: '重试' })).toBeVisible();
  await phone.network('good');
  await page.getByRole('button', { name: '重试' }).click();
  await expect(box).toHaveValue(member!.mobile);
  await goOn(page);
  await expect.poll(() => phone.windows()).toContain('account');
  expect(bill).toMatchObject({ memberId: member!.id, locked: true });
});

test('where promotions exclude each other the clerk chooses one', async ({ phone }) => {
  phone.answer(`${checkout}.CaclRetailTmp`, ({ number }) => ({ promotions_id: number('p0742_id') > 0 ? 0 : 7 }));
  phone.answer('BA0P', () => ({ V_LIST: [{ P0742_ID: 11 }, { P0742_ID: 12 }] }));
  phone.answer('B8XH', () => ({
    data: [
      { P0742_ID: 11, MODE_NAME: '满1000减100' },
      { P0742_ID: 12, MODE_NAME: '两件八折' },
    ],
  }));
  const { page } = await open(phone);
  await goOn(page);
  const menu = await phone.page('html/UI/modal_menu_middle');
  await menu.getByText('两件八折').click();
  await expect.poll(() => phone.windows()).toContain('account');
  expect(phone.requests(`${checkout}.CaclRetailTmp`).map(({ p0742_id }) => p0742_id)).toEqual([0, 12]);
  expect(phone.requests('B8XH')[0]).toMatchObject({ promotions_id: '7', list: [{ P0742_ID: '11' }, { P0742_ID: '12' }] });
});

test('whatever stops the checkout is told, and leaves the bill free', async ({ phone }) => {
  const cases: [service: string, message: string][] = [
    [`${checkout}.CheckOutCheckInfo`, '单据日期已关账'],
    ['BBBP', '【BBBP】折扣券超过件数'],
    [`${checkout}.CaclRetailTmp`, '促销已结束'],
    [`${checkout}.CheckOutStock`, '库存不足：1001'],
    ['miraBillsService.archives.QuerySysParameterService', '获取收款金额四舍五入类型设置失败'],
  ];
  const { page, bill } = await open(phone);
  let failing = '';
  for (const [service, message] of cases) {
    phone.answer(service, () => {
      if (failing === service) throw new Refusal(message.replace(/【.*】/, ''));
      return {};
    });
  }
  for (const [service, message] of cases) {
    failing = service;
    await goOn(page);
    const shown = service.endsWith('Stock')
      ? (await phone.page('html/UI/transparent_pop')).getByText(message)
      : phone.top.getByText(message);
    await expect(shown).toBeVisible();
    await expect.poll(() => bill.locked, message).toBe(false);
    if (service.endsWith('Stock'))
      await (await phone.page('html/UI/transparent_pop')).getByRole('button', { name: '确定' }).click();
  }
  expect(await phone.windows()).toEqual(['test']);

  // No answer doesn't mean that the bill is gone.
  await phone.network('lost');
  await goOn(page);
  await expect(phone.top.getByText(/网络/)).toBeVisible();
  expect(await phone.windows()).toEqual(['test']);
  await phone.network('good');
  phone.backoffice.db.bills = phone.backoffice.db.bills.filter((other) => other !== bill);
  await goOn(page);
  await expect(phone.top.getByText('单据已不存在')).toBeVisible();
  await expect.poll(() => phone.windows()).toEqual([]);
});

const birthdays: [when: string, isAsked: boolean, needsCode: boolean, rate: number][] = [
  ['if she wants to', true, false, 0.9],
  ['without a question or a code where the store has it so', false, true, 0.9],
  ['but not without the code that she has to confirm it with', true, true, 1],
];

for (const [when, isAsked, needsCode, rate] of birthdays) {
  test(`a member pays less on her birthday, ${when}`, async ({ phone }) => {
    const [member] = members(phone);
    Object.assign(member!, { birthday: `1990-${phone.backoffice.db.bills[0]!.soldAt.slice(5, 10)}`, mobile: '' });
    openBill(phone).memberId = member!.id;
    setParameter(phone, '1101', isAsked ? '0' : '');
    if (needsCode) phone.answer('BC85', () => ({}));
    const { page, bill } = await open(phone);
    const { price } = bill.lines[0]!;
    await goOn(page);
    if (isAsked) await (await phone.page('html/UI/transparent_pop')).getByRole('button', { name: '使用', exact: true }).click();
    await expect.poll(() => phone.windows()).toContain('account');
    expect(bill.lines[0]!.price).toBeCloseTo(price * rate, 2);
  });
}

test('a presale that is not known well enough to be made goes no further', async ({ phone }) => {
  phone.answer(`${checkout}.PresaleCheckBookInfo`, () => ({ status: 2, msg: '请先填写量体信息' }));
  const { page, bill } = await open(phone, 2);
  await goOn(page);
  await expect(phone.top.getByText('请先填写量体信息')).toBeVisible();
  expect(bill.locked).toBe(false);
});

test("a return that needs the supervisor's consent is not settled without it", async ({ phone }) => {
  setParameter(phone, '5075', '1');
  const bill = openBill(phone, 1);
  Object.assign(bill, { type: 3, lines: [{ ...bill.lines[0], quantity: -1, isReturn: true }] });
  const page = await phone.open('html/shop/shop_account_cards', {
    title: '订单信息',
    params: { bill_id: bill.id, department_id: '101' },
  });
  await goOn(page);
  await expect((await phone.page('html/UI/transparent_pop')).getByText('需要主管验证码')).toBeVisible();
  await expect.poll(() => bill.locked).toBe(false);
  expect(await phone.windows()).not.toContain('account');
});
