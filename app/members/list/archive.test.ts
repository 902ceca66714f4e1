import { day } from '../../../backoffice/server/days';
import { expect, reply, test, typeIn } from '../../../tools/testing';
import { filterBy, giveTo, idsIn, openedBy } from './fixture';

const services = 'keloBrelService.service.vip';
const centre = 'mira-service-mobile/api/mobile/vip';

test('a clerk writes to two members who have their birthday, and it stands in their records', async ({ phone }) => {
  const { db } = phone.backoffice;
  const two = db.members.filter(({ storeId, clerkId, mobile }) => storeId === '101' && clerkId !== '3001' && mobile).slice(0, 2);
  for (const member of db.members) if (member.cardTypeId === '55') member.cardTypeId = '54';
  for (const member of two) Object.assign(member, { birthday: `1988${day(3).slice(4)}`, cardTypeId: '55' });

  const archive = await phone.open('html/vip/vip_manage', { title: '会员档案', params: { menuType: 1 } });
  await archive.getByText('生日会员', { exact: true }).click();
  const list = await phone.page('html/vip/vip_manage', [archive]);
  expect(await phone.windows()).toContain('vip-manage');
  const view = list.locator('.common-tab', { hasText: '近30天生日' });
  await expect(view).toHaveText(/生日\d+/);
  await view.click();
  await expect(view).toHaveClass(/active/);
  await expect(list.locator('.total')).toHaveText(`${await view.locator('[count]').textContent()} 位会员`);

  await filterBy(phone, list, 'html/vip/vip_filter', { 会员等级: '黑金卡' });
  await expect(list.locator('.row')).toHaveCount(2);
  const role_id = db.users.find(({ id }) => id === '3001')!.roleIds[0];
  for (const name of ['VipNewHomePageQueryService', 'QueryVipHomePageNumsService']) {
    for (const sent of phone.requests(`${services}.${name}`)) expect(sent).toMatchObject({ menu_type: '1', role_id });
  }
  await list.getByText('多选').click();
  for (const row of await list.locator('.row').all()) await row.click();
  await list.getByText('发短信（2）').click();
  const message = await phone.page('html/vip/choose_sms_template');
  await message.getByLabel('内容').fill('生日快乐，到店有礼');
  await message.getByText('发送', { exact: true }).click();
  await reply(phone, '是否确认发送？', '发送');
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');

  for (const { id } of two) {
    const detail = await phone.open('html/vip/index', { params: { vip_id: id } });
    await detail.getByText('维护纪录').click();
    await expect(detail.getByText('生日快乐，到店有礼')).toBeVisible();
  }
});

test('in the archive all are the loaded rows, and ids and numbers are handed over apart', async ({ phone }) => {
  const rows = Array.from({ length: 57 }, (_, at) => ({
    vip_id: `${at + 1}`,
    vip_name: `会员${at}`,
    vip_phone: at === 1 ? '' : `1390000${1000 + at}`,
  }));
  phone.answer(`${services}.VipNewHomePageQueryService`, (ask) => ask.page(rows));
  const list = await phone.open('html/vip/vip_manage', { title: '会员档案' });
  await expect(list.locator('.total')).toHaveText('57 位会员');
  // The second page loads by itself, because the end of the first one is near the screen.
  const loaded = 20;
  await expect(list.locator('.row')).toHaveCount(loaded);
  await list.getByText('多选').click();
  await list.getByText('全选').click();
  await expect(list.locator('.foot-bar .btn')).toHaveText(`发短信（${loaded}）`);
  await list.locator('.row').first().click();
  await expect(list.getByText('全选')).not.toHaveClass(/checked/);
  const params = await openedBy(phone, () => list.locator('.foot-bar .btn').click());
  expect([params.vips.split(',').length, params.vip_ps.split(',').length, params.selectAll]).toEqual([
    loaded - 1,
    loaded - 2,
    undefined,
  ]);
});

test("one edition's archive opens a member with the user's store", async ({ phone }) => {
  const list = await phone.open('html/vip/vip_manage', { title: '会员档案', edition: 'tkw' });
  const params = await openedBy(phone, () => list.locator('.row').first().click());
  expect(params).toMatchObject({ content: 'html/vip/index', depot_id: '101', vip_id: (await idsIn(list))[0] });
  expect(params.concern).toBeUndefined();
});

test.describe('the edition with groups', () => {
  test('a manager gives a member of a group to another clerk, who then finds her', async ({ phone }) => {
    const { db } = phone.backoffice;
    const her = db.members.find(({ storeId, clerkId, openId }) => storeId === '101' && clerkId !== '3001' && openId)!;
    // Who has spent most stands first.
    const sale = db.bills.find(({ type }) => type === 18)!;
    Object.assign(sale, { memberId: her.id, soldAt: `${day()} 00:00:00` }).lines[0]!.quantity = 999;
    const list = await phone.open('html/vip/vip_manage', { title: '会员', edition: 'vuq', user: 'manager' });
    const group = list.locator('.kind', { hasText: '今年消费' });
    await expect(group.locator('.figure')).toHaveText(/\d+/);
    await group.click();
    await expect(list.locator('.total')).toHaveText(`${await group.locator('.figure').textContent()} 位会员`);
    expect(phone.requests(`${centre}/nums`)).toHaveLength(1);

    await filterBy(phone, list, 'html/vip/vip_filter', { 微信会员: '是', 活跃度: '一年内有消费' });
    const year = new Date().getFullYear();
    const sent = phone.requests(`${centre}/list`).at(-1)!;
    expect(sent).toMatchObject({
      queryType: '1',
      menuType: 0,
      bindWechart: '1',
      lastconsume_end: day(),
      haveCoupon: '',
      date: `${year - 3},${year}`,
    });
    const row = list.locator(`.row[vip_id="${her.id}"]`);
    await row.getByLabel('更多').click();
    await list.getByText('修改专属导购').click();
    await giveTo(phone, '林静怡');
    await expect(row).toContainText('导购 林静怡');
    await expect.poll(() => phone.requests(`${centre}/nums`)).toHaveLength(3);
    await expect(list.locator('.order-item')).toHaveText(['累计消费', '最近消费', '优惠券', '入会时间']);
    await list.getByText('优惠券', { exact: true }).click();
    await expect.poll(() => phone.requests(`${centre}/list`).at(-1)).toMatchObject({ orderBy: '2', orderType: '1' });

    const own = await phone.open('html/vip/vip_manage', { title: '会员', edition: 'vuq' });
    await typeIn(own.locator('.ipt'), her.name);
    await expect.poll(() => idsIn(own)).toContain(her.id);
  });

  test('the reminder of birthdays has no groups, and its filter neither birthdays nor those who bought nothing', async ({
    phone,
  }) => {
    const birthdays = { birthdayDate_beg: '03-01', birthdayDate_end: '03-31' };
    const params = { msg_type_id: '1003', hide_birth: '1', ...birthdays };
    const list = await phone.open('html/vip/vip_manage', { title: '本月生日会员', edition: 'vuq', params });
    await expect(list.locator('.row').first()).toBeVisible();
    await expect(list.locator('.views')).toBeHidden();
    await expect(list.getByText('多选')).toHaveCount(0);
    expect(phone.requests(`${centre}/list`)[0]).toMatchObject(birthdays);
    await list.getByText('筛选').click();
    const panel = await phone.page('html/vip/vip_filter');
    await expect(panel.getByText('去年消费')).toBeVisible();
    await expect(panel.getByText(/生日|无消费/)).toHaveCount(0);
  });

  test('a row tells age and coupons, and its panel the open steps of the 365 care', async ({ phone }) => {
    phone.answer(`${centre}/list`, (ask) =>
      ask.page([
        { vip_id: '70001', vip_name: '苏', vip_state: '失效', vip_age: 35, vip_retail_sums: 999.5, discount_coupon: 2 },
        { vip_id: '70013', vip_name: '周', vip_age: 0 },
      ]),
    );
    phone.answer('mira-service-mobile/api/mobile/vip365/index/vip/count', () => 3);
    const list = await phone.open('html/vip/vip_manage', { title: '会员', edition: 'vuq' });
    await expect(list.locator('.row')).toHaveText([/失效[^]*¥1,000[^]*优惠券 235岁/, /优惠券 0\s*$/]);
    await list.getByLabel('更多').first().click();
    await expect(list.locator('[type="full_service"] .menu-num')).toHaveText('3');
    await expect(list.getByText('修改专属导购')).toHaveCount(0);
    expect(await openedBy(phone, () => list.getByText('优惠券 2').click())).toMatchObject({
      title: '优惠券列表',
      vip_id: '70001',
    });
  });
});

test('while nobody knows the role of who asks, the archive shows no members', async ({ phone }) => {
  const mend = phone.refuse('keloBrelService.service.menu.PeopleRoleQueryService');
  const list = await phone.open('html/vip/vip_manage', { title: '会员档案' });
  await expect(list.getByText('获取用户职位信息失败')).toBeVisible();
  const asked = ['VipNewHomePageQueryService', 'QueryVipHomePageNumsService'].map((name) => `${services}.${name}`);
  expect(asked.flatMap((name) => phone.requests(name))).toEqual([]);
  mend();
  await list.getByText('重试').click();
  await expect(list.locator('.row').first()).toBeVisible();
  for (const name of asked) expect(phone.requests(name)[0]!.role_id).toMatch(/./);
});
