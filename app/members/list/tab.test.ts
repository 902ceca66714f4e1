import { day } from '../../../backoffice/server/days';
import { purchases } from '../../../backoffice/reports/figures';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const service = 'keloBrelService.service.vip.VipNewHomePageQueryService';
const lastFirstPage = (phone: TestPhone) =>
  phone
    .requests(service)
    .filter(({ pageindex }) => pageindex === '1')
    .at(-1);

/** The clerk's members of a card type, or of any, who have bought something within so many days. */
function buyers({ backoffice: { db } }: TestPhone, days: number, type?: string): string[] {
  const bought = purchases(db.bills);
  return db.members
    .filter(
      ({ id, clerkId, cardTypeId }) =>
        clerkId === '3001' && (!type || cardTypeId === type) && (bought.get(id)?.last ?? '') >= day(-days),
    )
    .map(({ id }) => id)
    .sort();
}

test('search, order and category make one request, and the order is kept', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  await list.locator('.row').nth(9).scrollIntoViewIfNeeded();
  await expect(list.locator('.row').nth(19)).toBeAttached();
  await search.fill(' 13 ');
  for (const order_type of ['1', '0']) {
    await list.locator('.order-item', { hasText: '积分' }).click();
    await expect
      .poll(() => lastFirstPage(phone))
      .toMatchObject({
        pagesize: '10',
        paramName: '13',
        vip_extend_id: '3001',
        depot_id: '101',
        order_by: '2',
        order_type,
        query_type: '0',
        have_coupon: '',
      });
  }
  await expect(search).toHaveValue('13');

  await list.getByText('返单计划').click();
  const plans = await phone.page('html/index_vip', [list]);
  await expect(plans.getByText('暂无数据')).toBeVisible();
  for (const [name, query_type] of [
    ['待总结', '7'],
    ['待审批', '6'],
  ]) {
    await plans.getByText(name!).click();
    await expect
      .poll(() => lastFirstPage(phone))
      .toMatchObject({ query_type, query_type_sub: '0', paramName: '', order_by: '2', order_type: '0' });
  }
});

test('a row tells what the server knows of the member, as text', async ({ phone }) => {
  phone.answer(service, (ask) =>
    ask.page([
      {
        VIP_ID: '1',
        VIP_NAME: '苏',
        VIP_SCORE: 12.5,
        VIP_RETAIL_SUMS: 1234.567,
        VIP_STATE: 0,
        VIP_NOTICES: ['<b>久未到店', '即将生日'],
      },
      { vip_id: '2', vip_name: '周', birMsg: '今天生日', VIP_NOTICES: ['久未到店'] },
    ]),
  );
  const list = await phone.open('html/index_vip', { title: '会员' });
  await expect(list.locator('.row')).toHaveText([/失效.*从未消费\s*累计 ¥1,234.57积分 13/, /有效/]);
  await expect(list.locator('.notices .tag')).toHaveText(['<b>久未到店', '即将生日', '今天生日']);

  await list.getByText('多选').click();
  await list.getByText('发短信').click();
  await expect(phone.top.getByText('请先选择会员')).toBeVisible();
  for (const name of ['苏', '周']) await list.getByText(name, { exact: true }).click();
  await expect(list.getByText('全选')).toHaveClass(/checked/);
  await list.getByText('发短信（2）').click();
  await expect(phone.top.getByText('所选会员无手机号码信息')).toBeVisible();
});

for (const [what, filters, view, days, type] of [
  ['a category', {}, '近30天消费', 30, undefined],
  ['a sub-category', {}, '近半年消费', 180, undefined],
  ['a side filter', { vip_type_ids: '52' }, '近30天消费', 30, '52'],
] as const) {
  test(`a group message to the list of ${what} reaches all of its members and nobody else`, async ({ phone }) => {
    const ids = buyers(phone, days, type);
    const list = await phone.open('html/index_vip', {
      title: '消费会员',
      params: { filter_condition: '3', rightBtnText: '更多', ...filters },
    });
    await list.getByText(view).click();
    await expect(list.locator('.total')).toHaveText(`${ids.length} 位会员`);
    // Nobody has searched for it yet.
    await list.getByPlaceholder('姓名、手机号或卡号').fill('苏');
    await (await phone.page('base')).getByText('更多').click();
    await (await phone.page('html/UI/slide_menu_right')).getByText('群发短信').click();
    await expect(phone.top.getByText('当前列表会员加入待发列表成功')).toBeVisible();
    expect(phone.backoffice.db.groupMessages.map(({ memberIds }) => memberIds.sort())).toEqual([ids]);
    await expect.poll(() => phone.windows()).toContain('sms_template');
  });
}

test('who chooses all writes to all who have a number, scrolled to or not', async ({ phone }) => {
  const own = phone.backoffice.db.members.filter(({ clerkId, storeId }) => clerkId === '3001' && storeId === '101');
  own[0]!.mobile = '';
  const list = await phone.open('html/index_vip', { title: '会员' });
  const shell = await phone.page('base');
  await expect(list.locator('.total')).toHaveText(`${own.length} 位会员`);
  await list.getByText('多选').click();
  await list.getByText('全选').click();
  await list.locator('.row').first().click();
  await list.getByText(`发短信（${own.length}）`).click();
  const params = await (await phone.page('base', [shell])).evaluate(() => device.page.params);
  expect(params).toMatchObject({
    selectAll: '1',
    selectAllNum: String(own.length),
    is_index_vip: '1',
    index_vip_filter: { query_type: '0' },
  });
  expect(params.vips.split(',').sort()).toEqual(
    own
      .filter(({ mobile }) => mobile)
      .map(({ id }) => id)
      .sort(),
  );
});
