/*
 * Tests the small pop-ups that name an operation, or change the clerks of a style, and hand a
 * result to the page that opened them. Each question goes through ask, which opens the pop-up from
 * a trial page and gives back the pending answer beside it. The test then works the pop-up and
 * awaits the answer.
 */
import { expect, reply, tapBar, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

async function ask(phone: TestPhone, url: string, user = 'clerk', params = {}) {
  const page = await phone.open('html/trial/openers', { user });
  // Not awaited here, as the answer comes after the pop-up has been worked.
  const answer = page.evaluate((question) => core.VekApiUI.ask(question), { url, params });
  return { answer, popUp: await phone.page(url) };
}

test('an operation is named to the page that carries it out', async ({ phone }) => {
  for (const [url, text, name] of [
    ['vip_concern', '打电话', 'phone'],
    ['vip_index_batch', '发微信', 'wechatmsg'],
    ['style_index_batch', '设置为本月主推款', 'style_main_month'],
  ] as const) {
    const { answer, popUp } = await ask(phone, `html/popover/${url}`);
    await popUp.getByText(text).click();
    if (url === 'style_index_batch') {
      await reply(phone, '确定要将所选商品设置为本月主推款?');
    }
    expect(await answer).toBe(name);
  }
});

test('in a store only the manager gives members to another clerk', async ({ phone }) => {
  for (const [user, may] of [
    ['clerk', false],
    ['manager', true],
    ['office', true],
  ] as const) {
    const { answer, popUp } = await ask(phone, 'html/popover/vip_index_batch', user);
    await expect(popUp.getByText('修改专属导购')).toBeVisible({ visible: may });
    // The count runs on over the three rounds: the clerk's round asks once, the manager's makes it
    // 2, and the office user's leaves it at 2, because outside a store the role is not asked for.
    await expect
      .poll(() => phone.requests('keloBrelService.service.menu.PeopleRoleQueryService').length)
      .toBe(user === 'clerk' ? 1 : 2);
    await popUp.getByLabel('关闭').click();
    expect(await answer).toBeUndefined();
  }
});

test('a style gets and loses the clerks who recommend it', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The style is taken before the list is emptied, so the pop-up opens for a known style that has
  // no clerks.
  const [{ styleId }] = db.featured;
  db.featured = [];
  const params = { style_id: styleId, type: '0', depot_id: '101' };
  const { answer, popUp } = await ask(phone, 'html/popover/index_style_main_clerk', 'manager', params);
  await expect(popUp.getByText('还没有导购主推这款商品')).toBeVisible();
  await popUp.getByText('添加导购').click();
  const clerks = await phone.page('html/main/choose_clerk_list');
  for (const name of ['林静怡', '沈佳慧']) await clerks.locator('.row').getByText(name).click();
  await tapBar(phone, '确定');
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await popUp.locator('.row').filter({ hasText: '林静怡' }).getByText('移除').click();
  await expect(popUp.locator('.row')).toHaveText([/沈佳慧/]);
  expect(db.featured).toMatchObject([{ clerkId: db.users.find(({ name }) => name === '沈佳慧')!.id, styleId, kind: '0' }]);
  await popUp.getByLabel('关闭').click();
  expect(await answer).toBe(true);

  // Opened again and left without a change, the pop-up answers nothing rather than true.
  const unchanged = await ask(phone, 'html/popover/index_style_main_clerk', 'manager', params);
  await unchanged.popUp.getByLabel('关闭').click();
  expect(await unchanged.answer).toBeUndefined();
});
