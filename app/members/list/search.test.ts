/*
 * Checks the ways to a member and her purchases: enrolling her, searching for her, the active
 * members and the history of bills. The tests act through the pages like a user and compare what
 * they show with the records of the simulated back office or with answers given by the test. Where
 * paging matters, they scroll and then look at the requests sent.
 */
import type { Frame } from '@playwright/test';
import { expect, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const search = 'keloBrelService.service.vip.PageQueryVipListWithoutDepotService';
const history = 'keloBrelService.vipPush.PageQueryVipPushConsumeDetailListService';

/**
 * Picks the date that the picker offers at first. The frames are noted before the tap, so that the
 * picker found is the new one and not one from an earlier call. Waiting until it is detached keeps
 * the next tap from meeting a picker that is still closing.
 */
async function takeFirstDate(phone: TestPhone, place: Pick<Frame, 'getByText'>): Promise<void> {
  const former = phone.top.frames();
  await place.getByText('生日').click();
  const picker = await phone.page('html/UI/datechoose_pop', former);
  await picker.getByText('确定').click();
  await expect.poll(() => picker.isDetached()).toBe(true);
}

// Follows one member through the form, the children's page, the saved record and a search from
// another store.
test('a member is enrolled with her two children, and a related store finds her to look at', async ({ phone }) => {
  const { db } = phone.backoffice;
  const store = db.stores.find(({ keepsChildren }) => keepsChildren)!;
  // Changes the store's settings before the form is opened, which is why the row for the sex is
  // marked as required.
  store.requiredMemberFields.push('vip_sex');
  // The user has to be enabled and still employed, and belong to that very store, as its settings
  // shape the form.
  const user = db.users.find(({ storeId, enabled, hasLeft }) => storeId === store.id && enabled && !hasLeft)!.code;
  const form = await phone.open('html/vip/add', { title: '新建会员', user });
  await expect(form.locator('.form-row', { hasText: '性别' })).toHaveClass(/must/);
  await form.getByLabel('手机号').fill('16612345678');
  await form.getByLabel('姓名').fill('周慕云');
  await takeFirstDate(phone, form);

  await form.getByText('宝宝资料').click();
  const children = await phone.page('html/vip/add_boby');
  const add = (await phone.page('base')).locator('.icon-f311');
  // Fills three blocks, of which the first is deleted below. One block is there from the start, so
  // the button is tapped for the second and third. The last gets no height, which makes the first
  // attempt to leave fail.
  for (const [at, name] of ['写错了', '周小满', '周小雪'].entries()) {
    if (at) await tapAgain(add);
    const block = children.locator('.child').nth(at);
    await block.getByLabel('姓名').fill(name);
    await takeFirstDate(phone, block);
    if (at < 2) await block.getByLabel('身高').fill('112');
  }
  await children.getByText('删除').first().click();
  // After the deletion the former second block is the first, so this sets the sex of the child who
  // stays.
  await children.getByText('女', { exact: true }).first().click();
  await phone.back();
  await phone.expectToast('必填项不能为空');
  await children.getByLabel('身高').last().fill('86');
  await phone.back();
  await expect(form.getByText('2 位宝宝')).toBeVisible();

  await form.getByText('宝宝资料').click();
  // The earlier frame is passed along so that the newly opened page is found and not the old one.
  const again = await phone.page('html/vip/add_boby', [children]);
  // The second child's sex wasn't chosen; it shows the default, which is saved as `0`.
  await expect(again.locator('.vek-op.checked')).toHaveText(['女', '保密']);
  await expect(again.locator('output')).toHaveText([/^\d{4}年\d\d月\d\d日$/, /日$/]);
  await phone.back();
  await form.getByText('保存').click();
  await expect
    .poll(() => db.members.at(-1)!.children)
    .toMatchObject([
      { name: '周小满', sex: '2', height: '112' },
      { name: '周小雪', sex: '0', height: '86' },
    ]);

  const list = await phone.open('html/vip/search_vip', { title: '查会员' });
  // Opening the page sends no search; the first one follows the typing.
  expect(phone.requests(search)).toEqual([]);
  // The spaces around the number are cut off, in the field as well.
  await typeIn(list.locator('.ipt'), ' 16612345678 ');
  await expect(list.locator('.row')).toContainText([store.name]);
  await expect(list.locator('.ipt')).toHaveValue('16612345678');
  await list.getByText('周慕云').click();
  const detail = await phone.page('html/vip/index');
  await expect(detail.locator('.record')).toContainText('16612345678');
  // Another store may look at the member but not act on her: the operations are hidden and
  // `editable` is `0`.
  await expect(detail.getByText('发短信')).toBeHidden();
  expect(await detail.evaluate(() => device.page.params)).toMatchObject({ editable: '0', department_id: store.id });
});

test('the next page belongs to what was searched, whatever is typed since', async ({ phone }) => {
  const list = await phone.open('html/vip/search_vip', { title: '查会员' });
  await list.locator('.ipt').fill('13');
  await list.getByText('搜索').click();
  await expect(list.locator('.row').first()).toBeVisible();
  // Typed but not submitted, so the pages loaded by scrolling still have to ask for `13`.
  await list.locator('.ipt').fill('王');
  // Scrolls again on each try, because a page adds rows and moves the end of the list further
  // down.
  await expect(async () => {
    await list.locator('.row').last().scrollIntoViewIfNeeded();
    expect(await list.locator('.row').count()).toBeGreaterThan(20);
  }).toPass();
  for (const sent of phone.requests(search)) expect(sent).toMatchObject({ search: '13', query_type: '0', department_id: '101' });
});

test('an active member of the last period leads to her bills of that period', async ({ phone }) => {
  const list = await phone.open('html/vip/active_member', { title: '活跃会员' });
  const tab = list.locator('.common-tab').last();
  // The count in the tab must not start with 0, so the period has at least one member to tap.
  await expect(tab).toHaveText(/往期\([1-9]\d*\)\d{4}-\d\d/);
  const month = await tab.locator('.row-note').textContent();
  await tab.click();
  const id = await list.locator('.row').first().getAttribute('vip_id');
  await list.locator('.row').first().click();
  // Works out the expected bills from the records: this member, this store, this month, settled,
  // newest first.
  const bills = phone.backoffice.db.bills
    .filter(({ memberId, storeId, soldAt }) => memberId === id && storeId === '101' && soldAt.startsWith(month!))
    .filter(({ state }) => state === 'settled')
    .sort((a, b) => b.soldAt.localeCompare(a.soldAt));
  const page = await phone.page('html/vip/vip_buy_history');
  await expect(page.locator('.card-title')).toHaveText(bills.map(({ code }) => code));
  // A `Set` keeps the first occurrence of a day, so several bills of one day give a single
  // heading, with `2025-03-09` written as `2025.03.09`.
  await expect(page.locator('.order-group-head')).toHaveText([
    ...new Set(bills.map(({ soldAt }) => soldAt.slice(0, 10).replaceAll('-', '.'))),
  ]);
  expect(phone.requests(history)).toMatchObject([{ vip_id: id, query_type: '1' }]);
});

test('bills of one day stand together across pages', async ({ phone }) => {
  // Twelve bills: one of the 9th, one without a date, nine of the 8th, and one whose date is plain
  // text. The nine run on past the first page.
  const days = ['2025-03-09 10:00:00', '', ...Array.from({ length: 9 }, () => '2025-03-08 12:00:00'), '三月初'];
  const vselist = [{ wh_content: '已回访' }];
  phone.answer(history, (ask) =>
    ask.page(days.map((bill_create_date_, at) => ({ bill_create_date_, bill_code: `单${at}`, vselist: at ? [] : vselist }))),
  );
  const page = await phone.open('html/vip/vip_buy_history', { title: '购买纪录', params: { vip_id: '70001', query_type: '0' } });
  await page.getByText('单9').scrollIntoViewIfNeeded();
  // The 8th has one heading although its bills come in two pages. The bill without a date adds no
  // heading, and the unreadable date is shown as it stands.
  await expect(page.locator('.order-group-head')).toHaveText(['2025.03.09', '2025.03.08', '三月初']);
  await expect(page.locator('[id="20250308"]').getByText('暂无服务记录')).toHaveCount(9);
  await expect(page.locator('[id="20250309"]')).toContainText('已回访');
});
