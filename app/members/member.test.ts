import '../core/ui/fixture';
import { day } from '../../backoffice/data/days';
import { purchases } from '../../backoffice/data/figures';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

const archives = 'miraBillsVipService.vip.archives';

/** On the page that a tap on "打电话" has opened. */
async function talk(phone: TestPhone) {
  await (await phone.page('html/vip/choose_sms_template')).getByText('打电话').click();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');
}

async function takeAward(phone: TestPhone) {
  const award = await phone.page('html/common/gold_award');
  await expect(award.getByText('恭喜获得5金币')).toBeVisible();
  await award.getByText('我知道了').click();
}

test('a clerk finds a member among thousands, calls and writes to her, and enrols a new one', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  for (const member of db.members) Object.assign(member, { storeId: '101', clerkId: '3001' });
  const her = Object.assign(db.members[4321]!, { name: '苏晚晴', mobile: '13900001111', cardTypeId: '55' });

  const list = await phone.open('html/index_vip', { title: '会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  const find = async (text: string) => {
    await search.fill(text);
    await search.press('Enter');
  };
  await expect(list.locator('.total')).toHaveText('5000 位会员');

  await list.getByText('筛选').click();
  const panel = await phone.page('html/vip/vip_filter');
  await panel.getByText('黑金卡').click();
  await panel.getByText('确定').click();
  await expect(list.locator('.total')).toHaveText(`${db.members.filter(({ cardTypeId }) => cardTypeId === '55').length} 位会员`);
  for (const part of ['晚晴', ' 0001111 ', her.cardNo]) {
    await find(part);
    await expect(list.locator('.row-title b')).toHaveText(['苏晚晴']);
  }

  await list.getByLabel('打电话').click();
  await talk(phone);
  await takeAward(phone);

  await list.getByText('苏晚晴').click();
  const detail = await phone.page('html/vip/index');
  await expect(detail.locator('.record')).toContainText('13900001111');
  await detail.getByText('关注', { exact: true }).click();
  await expect(detail.getByText('取消关注')).toBeVisible();
  expect(her.followerIds).toEqual(['3001']);
  await detail.getByText('发短信').click();
  const message = await phone.page('html/vip/choose_sms_template');
  await expect(message.getByText('苏晚晴 13900001111')).toBeVisible();
  await message.getByText('连衣裙补货了').click();
  await message.getByText('发送', { exact: true }).click();
  await expect(phone.top.getByText('收件人：13900001111')).toBeVisible();
  await expect(phone.top.getByLabel('短信内容')).toHaveValue(/连衣裙补货了/);
  await phone.top.getByText('已发送').click();
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');
  expect(db.careRecords.filter(({ memberId, doneAt }) => memberId === her.id && doneAt.startsWith(day())))
    .toMatchObject([{ way: '3', clerkId: '3001' }, { way: '1', content: expect.stringContaining('连衣裙补货了') }]);
  await phone.back();
  await list.getByLabel('更多').click();
  await expect(list.getByText('取消关注')).toBeVisible();

  await list.getByText('筛选').click();
  await (await phone.page('html/vip/vip_filter')).getByText('重置').click();
  await (await phone.page('html/vip/vip_filter')).getByText('确定').click();
  await find('19912345678');
  let giveCard: ((card: object) => void) | undefined;
  phone.answer(`${archives}.GetVipCardId`, () => new Promise((resolve) => (giveCard = resolve)));
  await list.getByText('新建会员').click();
  const form = await phone.page('html/vip/add');
  await form.getByLabel('姓名').fill('欧阳静');
  await form.getByText('女', { exact: true }).click();
  await form.getByText('保存').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await form.getByText('保存').click();
  await expect.poll(() => giveCard).toBeDefined();
  // The customer doesn't wait for a second tap when the card's number comes late.
  giveCard!({ card_id: '81999999' });
  await expect(list.locator('.row')).toContainText(['欧阳静']);
  expect(db.members.at(-1)).toMatchObject({ mobile: '19912345678', sex: '2', clerkId: '3001', birthday: '1990-01-01', cardTypeId: '51' });
});

test('who writes to a list reaches all of its members and nobody else', async ({ phone }) => {
  const { db } = phone.backoffice;
  const bought = purchases(db.bills);
  const ids = db.members
    .filter(({ id, clerkId, cardTypeId }) => clerkId === '3001' && cardTypeId === '52' && (bought.get(id)?.last ?? '') >= day(-180))
    .map(({ id }) => id);
  const params = { filter_condition: '3', vip_type_ids: '52', rightBtnText: '群发' };
  const list = await phone.open('html/index_vip', { title: '消费会员', params });
  await list.getByText('近半年消费').click();
  await expect(list.locator('.total')).toHaveText(`${ids.length} 位会员`);

  // Nobody has searched for it yet.
  await list.getByPlaceholder('姓名、手机号或卡号').fill('苏');
  const shell = await phone.page('base');
  await shell.getByText('群发').click();
  await (await phone.page('html/UI/transparent_pop')).getByText('确定').click();
  await expect.poll(() => phone.windows()).toContain('sms_template');
  expect(db.groupMessages.map(({ memberIds }) => memberIds.sort())).toEqual([ids.sort()]);
  await phone.back();

  // Somebody without a number can't be written to.
  const [silent] = ids;
  db.members.find(({ id }) => id === silent)!.mobile = '';
  await list.getByText('多选').click();
  await list.getByText('全选').click();
  await list.getByText(`发短信（${ids.length}）`).click();
  const { vips } = await (await phone.page('base', [shell])).evaluate(() => device.page.params);
  expect(vips.split(',').sort()).toEqual(ids.slice(1));
});

test('each edition offers what its staff do for members', async ({ phone }) => {
  const common = ['打电话', '发短信', '发微信', '关注'];
  const store = ['积分换券', '365服务', '返单计划', '感动计划', '打标签', '专属档案', '发优惠券'];
  const vuq = ['打电话', '发短信', '发微信', '365服务', '积分换券', '专属档案', '打标签', '关注'];
  for (const [edition, user, expected] of [
    ['base', 'clerk', [...common, ...store]],
    ['base', 'office', common],
    ['nolva', 'clerk', [...common, '客户邀约', ...store]],
    ['tarvon', 'clerk', [...common, '返利换红包', ...store.slice(1, -1), '发红包']],
    ['vuq', 'clerk', vuq],
    ['vuq', 'manager', [...vuq, '修改专属导购']],
  ] as const) {
    const page = await phone.open('html/vip/index', { edition, user, params: { vip_id: '70001' } });
    await expect(page.locator('.options .vek-grid-item-text:visible'), `${edition} ${user}`).toHaveText([...expected]);
  }
});

test('a contact in a care task is recorded for it, and the first one does it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const row = db.taskMembers.find(({ clerkId, state }) => clerkId === '3001' && state !== '2')!;
  const before = db.careRecords.length;
  const page = await phone.open('html/vip/index', { params: { vip_id: row.memberId, task_id: row.taskId, task_canwh: '1' } });
  const done = page.evaluate((id) => new Promise((resolve) => device.events.on(`onVipWh_${id}`, () => resolve(true))), row.memberId);
  for (const count of [1, 2]) {
    await page.getByText('打电话').click();
    await talk(phone);
    await expect.poll(() => db.careRecords.length).toBe(before + count);
    if (count === 1) await takeAward(phone);
  }
  expect(await done).toBe(true);
  expect(db.careRecords.slice(before)).toMatchObject([{ taskId: row.taskId, way: '3' }, { taskId: '', way: '3' }]);
  expect(phone.requests('MiraBrelService.Task.UpdateTaskStateService')).toHaveLength(1);
});

test('each member of a list has the buttons that are for her', async ({ phone }) => {
  const page = await phone.open('html/index_vip', { user: 'manager' });
  const names = (refused: string) => page.evaluate(async (name) => {
    const found: string[] = [];
    await core.doGetVipOpBtns((_, buttons) => found.push(...buttons.map(({ itemText }) => String(itemText))), null, (button) => button !== name);
    return found;
  }, refused);
  expect(await names('phone')).toEqual(['发短信', '发微信', '打标签', '会员关怀', '添加关怀记录', '修改专属导购']);
  expect(await names('sms')).toContain('打电话');
});

test('a store that wants the number proven gets no member without it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ storeId, enabled }) => storeId === '102' && enabled)!;
  phone.answer(`${archives}.CheckSmsParamService`, () => new Response('', { status: 502 }));
  const form = await phone.open('html/vip/add', { title: '新建会员', user: clerk.code, params: { eventName: 'onShopCartAddVip' } });
  const known = db.members.find(({ mobile }) => mobile)!;
  const mobile = form.getByLabel('手机号');
  await mobile.fill(known.mobile);
  await form.getByLabel('姓名').fill('周末');
  await expect(form.getByText(`该手机号已是会员：${known.name}`)).toBeVisible();
  await mobile.fill('16612345678');
  await form.getByText('生日').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  const save = form.getByText('保存');
  await save.click();
  await expect(phone.top.getByText('没有读到店铺的开卡设置，请重试')).toBeVisible();

  phone.answer(`${archives}.CheckSmsParamService`, () => 1);
  await form.getByText('女', { exact: true }).click();
  await save.click();
  await form.getByText('发送验证码').click();
  await expect(form.getByText(/^\d+秒后重发$/)).toBeDisabled();
  await form.getByLabel('验证码').fill('1234');
  await mobile.fill('19912345678');
  await save.click();
  await expect(phone.top.getByText('验证码不正确')).toBeVisible();
  expect(db.members).not.toContainEqual(expect.objectContaining({ name: '周末' }));

  await mobile.fill('16612345678');
  await form.getByLabel('验证码').fill('1234');
  await form.getByText('保密').click();
  await save.click();
  await expect.poll(() => db.members.at(-1)).toMatchObject({ name: '周末', mobile: '16612345678', sex: '0', storeId: '102' });
  await expect.poll(() => phone.windows()).toEqual([]);
});
