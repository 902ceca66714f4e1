/*
 * Drives the gold pages on a simulated phone against a back office whose data the tests read and
 * change directly through `db`. They cover signing in, binding and exchanging, ordering prizes,
 * and the tkw edition. phone.refuse, phone.hold and phone.lose are set up before the step that
 * calls the service, to show what a page does when an answer is negative, late or missing. Pages
 * opened without a `user` belong to clerk 3001, and the manager is 3002.
 */
import { changeGold, goldOf } from '../../../backoffice/engagement/gold';
import { day, dayText } from '../../../backoffice/server/days';
import { dismiss, enter, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';

const signIn = 'MiraBrelService.sign.UserSignInService';
const order = 'MiraBrelService.redeem.SubmitGoodsOrderService';

test('a clerk signs in once a day, binds her card, and her gold becomes points', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Read before the sign-in, so that later sums can be told from it: 100 gold before would become
  // 102 after the award of 2, and then 204 points.
  const before = goldOf(db, '3001').available;
  const book = await phone.open('html/clerk/attendance_book', { title: '每日签到' });
  const award = await phone.page('html/clerk/attendance_success');
  await expect(award.locator('.award-text')).toHaveText('金币+2');
  await dismiss(award);
  await expect(book.locator('.run')).toHaveText('您已连续签到5天');
  await expect(book.locator(`.day[val="${day()}"]`)).toHaveClass(/booked/);

  // The second opening sends the sign-in again and is told that today is done. The page must show
  // the signed state all the same, without a second award.
  const again = await phone.open('html/clerk/attendance_book', { title: '每日签到' });
  await expect(again.locator('.streak')).toHaveAttribute('signed', '1');
  await expect.poll(() => phone.requests(signIn).length).toBe(2);
  // With `content` as the only frame, no award has opened over the page.
  expect(await again.evaluate(() => device.windows.frameNames())).toEqual(['content']);

  const page = await phone.open('html/clerk/my_grades', { title: '我的等级' });
  await expect(page.locator('.balance')).toHaveText(String(before + 2));
  // Takes a member with a card number to search for, whose card isn't bound to anyone yet.
  const member = db.members.find(({ id, cardNo }) => cardNo && !db.ownCards.some(({ memberId }) => memberId === id))!;
  const { points } = member;
  const finder = await phone.opened('html/clerk/bind_vip', () => page.getByText('绑定会员卡号').click());
  await typeIn(finder.getByPlaceholder('请输入本人会员手机号/VIP卡号'), member.cardNo);
  await finder.getByRole('button', { name: '确定' }).click();
  await reply(phone, '确定要将当前账号绑定会员');
  await phone.expectToast('绑定成功');
  // The page behind must show the card without being opened again, which is the work of the reload
  // in onBindVipClick.
  await expect(page.locator('.account')).toContainText(`会员卡号：${member.cardNo}`);

  await page.getByRole('button', { name: '兑换' }).click();
  await reply(phone, `您的金币将兑换成${(before + 2) * 2}积分，确定要兑换吗？`);
  await phone.expectToast('兑换成功');
  await expect(page.locator('.balance')).toHaveText('0');
  // With no gold left there are no points to be had, so canExchange turns false and the button
  // goes.
  await expect(page.getByRole('button', { name: '兑换' })).toHaveCount(0);
  // The points must have arrived on the member's card, besides leaving the gold account.
  const detail = await phone.open('html/vip/index', { title: '会员详情', params: { vip_id: member.id } });
  await expect(detail.locator('body')).toContainText(String(points + (before + 2) * 2));
});

test('who left the page open over night is signed in again when she comes back', async ({ phone }) => {
  const { signIns } = phone.backoffice.db;
  // The phone's clock stands still at eight in the evening, so the day changes when the test moves
  // it, whatever the real time is.
  await phone.top.clock.setFixedTime(new Date(`${day()}T20:00:00`));
  const page = await phone.open('html/clerk/attendance_book', { title: '每日签到', edition: 'jov' });
  await dismiss(await phone.page('html/clerk/attendance_success'));
  await expect(page.getByText('已签到')).toContainText('连续5天');

  // A new day has begun on the server: today's sign-in becomes yesterday's.
  for (const one of signIns) one.day = dayText(new Date(Date.parse(one.day) - 24 * 60 * 60 * 1000));
  // It is nine the next morning. After the pull the page has to notice the new day, clear the
  // signed mark and sign in again, which opens another award.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T09:00:00`));
  await phone.pull();
  await dismiss(await phone.page('html/clerk/attendance_success'));
  // The sign-ins that were moved back by a day form a run of five up to yesterday, and today's
  // makes it six.
  await expect(page.getByText('已签到')).toContainText('连续6天');
});

test('who left before the sign-in was answered finds its day and her run when she comes back', async ({ phone }) => {
  // Holds back the answer to the sign-in until late() is called. Until then the manager's run
  // stays at 6.
  const late = phone.hold(signIn);
  const home = await phone.open('html/index_my', { user: 'manager' });
  const open = () => phone.opened('html/clerk/attendance_book', () => tapAgain(home.getByText('每日签到', { exact: true })));
  const first = await open();
  await expect(first.locator('.run')).toHaveText('您已连续签到6天');
  await phone.back();
  // The first page has to be gone before the next tap, so that the second opening is a page of its
  // own.
  await expect.poll(() => first.isDetached()).toBe(true);
  const again = await open();
  await expect(again.locator('.run')).toHaveText('您已连续签到6天');
  // The second page's own try may now be told that today is signed already. Its marks were read
  // before that and lack today, so it still has to load the run and the marks again.
  late();
  await expect(again.locator('.run')).toHaveText('您已连续签到7天');
  await expect(again.locator(`.day[val="${day()}"]`)).toHaveClass(/booked/);
});

test('a failed sign-in says so and can be tried again; a month that fails stays away', async ({ phone }) => {
  // The 1 limits the refusal to one call, so the retry below gets through.
  phone.refuse(signIn, '签到繁忙', 1);
  const page = await phone.open('html/clerk/attendance_book', { title: '每日签到', edition: 'jov' });
  await expect(page.locator('.trouble')).toContainText('签到繁忙');
  await expect(page.locator('.streak')).toContainText('签到');
  await page.getByRole('button', { name: '签到', exact: true }).click();
  await dismiss(await phone.page('html/clerk/attendance_success'));
  await expect(page.getByText('已签到')).toBeVisible();
  await expect(page.locator('.trouble')).toBeEmpty();
  // Kept to show that a month that can't be loaded leaves the calendar where it was.
  const title = await page.locator('.calendar-head b').textContent();
  // Refused without a message, so the page has to use its own words for the failure.
  phone.refuse('MiraBrelService.sign.QueryVqWfUserDailyCheckInService', '', 1);
  await page.getByLabel('上个月').click();
  // The failure comes as a toast, not as a note in the calendar, because an earlier month has
  // loaded and is still shown.
  await phone.expectToast('查询签到纪录失败');
  await expect(page.locator('.calendar-head b')).toHaveText(title!);
  await tapAgain(page.getByLabel('上个月'));
  await expect(page.locator('.calendar-head b')).not.toHaveText(title!);
});

test('a sign-in and an exchange whose answers are lost count once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const before = goldOf(db, '3002').available;
  // The sign-in is booked, but the page never hears of it and offers a retry.
  phone.lose(signIn, 'answer');
  const book = await phone.open('html/clerk/attendance_book', { user: 'manager', title: '每日签到' });
  // The retry is told that today is signed already. As `.trouble` held a note, the page takes this
  // for the success of its first try and loads the run and the marks again, without an award.
  await book.locator('.trouble').getByText('重试').click();
  await expect(book.locator('.run')).toHaveText('您已连续签到7天');
  await expect(book.locator(`.day[val="${day()}"]`)).toHaveClass(/booked/);
  // Two sign-ins were sent, but the gold has been added once.
  expect(goldOf(db, '3002').available).toBe(before + 12);

  const member = db.members.find(({ id }) => db.ownCards.some((card) => card.userId === '3002' && card.memberId === id))!;
  // Copied as a number now, because `member` is the live record that the exchange changes.
  const { points } = member;
  const page = await phone.open('html/clerk/my_grades', { user: 'manager', title: '我的金币' });
  await expect(page.locator('.balance')).toHaveText(String(before + 12));
  // The manager earns more gold while the page is open.
  changeGold(db, { userId: '3002', reason: '', change: 5 });
  // The page still shows the old balance here. If that is 112, the account now holds 117, and the
  // confirmation must speak of 234 points, since the exchange reads the account first.
  const { available } = goldOf(db, '3002');
  phone.lose('miraBillsVipService.vip.gold.GoldExchangeScoreService', 'answer');
  await page.getByRole('button', { name: '兑换' }).click();
  await reply(phone, `您的金币将兑换成${available * 2}积分，确定要兑换吗？`);
  await phone.expectToast('没有收到答复，可能已经成功');
  // save can't know whether the exchange went through, but the account that is read after it can,
  // so the balance drops to 0 and the button goes.
  await expect(page.locator('.balance')).toHaveText('0');
  await expect(page.getByRole('button', { name: '兑换' })).toHaveCount(0);
  expect(member.points).toBe(points + available * 2);
});

test('gold is claimed for what was done, and once', async ({ phone }) => {
  const { members, yearCareRecords } = phone.backoffice.db;
  // A member with a finished care record by clerk 3001, which entitles her to the reward.
  const cared = yearCareRecords.find(({ clerkId, done }) => clerkId === '3001' && done)!.memberId;
  // No care record names this member, so a claim for him must be turned down.
  const stranger = members.find(({ id }) => !yearCareRecords.some(({ memberId }) => memberId === id))!.id;
  const page = await phone.open('html/clerk/attendance_rules', { title: '签到规则' });
  // The rows build on each other and must run in this order: the first claim for `cared` is paid
  // and its repetition isn't, and the last two rows check the same for 1011.
  for (const [type, ref_id, isEarned] of [
    ['1010', cared, true],
    ['1010', cared, false],
    ['1010', stranger, false],
    ['1009', 'nobody', false],
    ['1011', 'made up', false],
    ['1011', '', true],
    ['1011', '', false],
  ] as const) {
    const claim = { type, ref_id, showPopWin: false };
    // Calls the app's own function inside the page. The claim goes in as an argument, since code
    // run by evaluate can't see the test's variables.
    const { success } = await page.evaluate((claimed) => core.Brel.getGoldreward(claimed, () => {}), claim);
    // All rows share this assertion, so the message names the one that failed.
    expect(success, `for ${type} "${ref_id}"`).toBe(isEarned);
  }
});

test('only rewards that staff can earn are told, each in its words', async ({ phone }) => {
  // Builds a rule that pays 5 gold. The numbers can be left out where just the sub_type matters.
  const rule = (sub_type: string, require_num = 3, require_num_max = 0) => ({
    sub_type,
    require_num,
    require_num_max,
    receive_sum: 5,
  });
  // Replaces the answer with four groups, of which two may be told, so that both the choice of
  // groups and that of rules are tested.
  phone.answer('mira-service-mobile/api/mobile/userextend/query', () => ({
    rewardSum: 7.5,
    rewardSettingsGroup: [
      { TYPE: '1003', rewardSettingsList: [rule('10030001')] },
      { TYPE: '1002', rewardSettingsList: [rule('10020003')] },
      { TYPE: '1001', SUB_TYPE: '10020003', rewardSettingsList: [rule('10010001')] },
      { TYPE: '1005', rewardSettingsList: [rule('10050001', 80, 100), rule('99')] },
    ],
  }));
  // The account fails once, so the balance has to come from rewardSum until the retry.
  phone.refuse('mira-service-mobile/api/mobile/gold/query/num', '', 1);
  const page = await phone.open('html/clerk/my_grades', { title: '我的等级' });
  // The numbers count the groups that are told, not their places in the answer: the fourth group
  // becomes number 2.
  await expect(page.locator('.rules .row-title')).toHaveText(['1.经验分享', '2.答题学习']);
  // Both lines belong to the last group. The rule from 80 to 100 gets its words, while sub_type 99
  // has none and leaves an empty line.
  await expect(page.locator('.rules .row-line')).toHaveText(['当80%<得分率<=100%时，奖励5个金币', '']);
  await expect(page.locator('.balance')).toHaveText('7.5');
  await expect(page.locator('.account')).toContainText('查询当前用户会员绑定信息失败');
  await page.locator('.account').getByText('重试').click();
  // Once the account has loaded, its user_gold takes the place of the 7.5 from the rules.
  await expect(page.locator('.balance')).toHaveText(String(goldOf(phone.backoffice.db, '3001').available));
});

test('a clerk has two things for her gold, and the next order knows her address', async ({ phone }) => {
  const { db } = phone.backoffice;
  const before = goldOf(db, '3001').available;
  const [prize] = db.prizes;
  const shop = await phone.open('html/clerk/my_grades_conversion', { title: '金币兑换', params: { rightBtnText: '兑换记录' } });
  const detail = await phone.opened('html/clerk/conversion_shop_details', () => shop.getByText(prize!.name).click());
  const form = await phone.opened('html/clerk/conversion_shop_buy', () => detail.getByRole('button', { name: '兑换' }).click());
  const quantity = form.getByLabel('数量');
  await expect(form.locator('.sum')).toHaveText(String(prize!.gold));
  // Pairs each entry with the total it must give. An entry below 1 has no total, and 2.5 loses its
  // fraction, so a price of 40 gives 80.
  for (const [typed, total] of [
    ['0', '-'],
    ['', '-'],
    ['-3', '-'],
    ['2.5', String(prize!.gold * 2)],
  ] as const) {
    await quantity.fill(typed);
    await expect(form.locator('.sum'), `for "${typed}"`).toHaveText(total);
  }
  // The box starts from 2.5, which counts as 2: the first step down gives 1, and the second must
  // not go below it.
  await form.getByLabel('减少').click();
  await form.getByLabel('减少').click();
  await expect(quantity).toHaveValue('1');
  // Back to 2, the quantity that the order and the gold spent are checked against further down.
  await form.getByLabel('增加').click();
  await form.getByText('提交订单').click();
  // This clerk has no earlier order to take an address from, so the form can't be sent yet.
  await phone.expectToast('请选择收货地址');

  const editor = await phone.opened('html/clerk/add_clerk_address', () => form.getByText('添加收货地址').click());
  async function fillRow(name: string, text: string) {
    await tapAgain(editor.getByText(name));
    await enter(phone, name, text);
  }
  await fillRow('收货人', '林静怡');
  // A malformed number makes the dialog open again, so the next number is entered without another
  // tap on the row.
  await fillRow('联系方式', '123');
  await phone.expectToast('手机号码格式不对');
  await enter(phone, '联系方式', '13800000001');
  await fillRow('详细地址', '永武街8号');
  // The typed rows are filled in, but no region has been picked, so saving must still be refused.
  await editor.getByRole('button', { name: '确定' }).click();
  await phone.expectToast('必填项不能为空');
  // Puts a fixed choice in place of the address picker. The province's name doesn't end in 省, so
  // the full address checked below would reveal anything added to it.
  await editor.evaluate(() => {
    core.$.fn.showAddressSelect = async () => ({
      province: '广西壮族自治区',
      city: '南宁市',
      district: '宾阳县',
      address: '',
      addressShort: '',
    });
  });
  await editor.getByText('所在地区').click();
  await tapAgain(editor.getByRole('button', { name: '确定' }));
  await expect(form.locator('.address')).toContainText('广西壮族自治区南宁市宾阳县永武街8号');

  await tapAgain(form.getByText('提交订单'));
  // The confirmation is shown by the device, so its button is looked for in the top page and not
  // in the form.
  await phone.top.getByRole('button', { name: '确定', exact: true }).click();
  const orders = await phone.page('html/clerk/clerk_conversion_history');
  await expect(orders.locator('.card')).toHaveCount(1);
  await expect(orders.locator('.card')).toContainText('待发货');
  await expect(orders.locator('.card')).toContainText('数量:2');
  expect(goldOf(db, '3001').available).toBe(before - prize!.gold * 2);
  // The list of orders has closed the windows of the prize and of the form, so just it and the
  // test's own window are left.
  await expect.poll(() => phone.windows()).toEqual(['test', 'clerk_conversion_history']);

  const params = { style_id: prize!.id, id: prize!.entryId };
  // A new form has nothing typed in it, so the name and phone it shows must come from the last
  // order.
  const next = await phone.open('html/clerk/conversion_shop_buy', { title: '提交订单', params });
  await expect(next.locator('.address')).toContainText('林静怡 13800000001');
});

test('nothing is ordered without a price, and an order without an answer leads to the list of orders', async ({ phone }) => {
  const { prizes, prizeOrders } = phone.backoffice.db;
  const params = { style_id: prizes[0]!.id, id: prizes[0]!.entryId };
  // Counted beforehand, because `prizeOrders` is the live list that the new order joins.
  const count = prizeOrders.length;
  phone.refuse('MiraBrelService.redeem.QueryGoodsDetailSevice', '', 1);
  const form = await phone.open('html/clerk/conversion_shop_buy', { user: 'manager', title: '提交订单', params });
  await expect(form.locator('.record')).toContainText('获取商品明细数据失败');
  await form.getByText('提交订单').click();
  // Without the record there is no `prize`, so doSubmit stops before it asks for a confirmation.
  await phone.expectToast('商品信息还没有加载，请稍候');
  await form.getByText('重试').click();
  await expect(form.locator('.sum')).toHaveText('40');
  // The order is booked but its answer is lost, so the form has to point to the list of orders
  // instead of reporting a failure.
  phone.lose(order, 'answer');
  await tapAgain(form.getByText('提交订单'));
  await phone.top.getByRole('button', { name: '确定', exact: true }).click();
  await reply(phone, '没有收到答复', '查看记录');
  const orders = await phone.page('html/clerk/clerk_conversion_history');
  await expect(orders.locator('.card').first()).toContainText('待发货');
  expect(prizeOrders).toHaveLength(count + 1);
  // One request as well as one new order: the form hasn't sent it again by itself.
  expect(phone.requests(order)).toHaveLength(1);
});

test('an order at an old price is refused, and the form then knows the new one', async ({ phone }) => {
  const [prize] = phone.backoffice.db.prizes;
  const params = { style_id: prize!.id, id: prize!.entryId };
  const form = await phone.open('html/clerk/conversion_shop_buy', { user: 'manager', title: '提交订单', params });
  await form.getByLabel('数量').fill('2');
  await expect(form.locator('.sum')).toHaveText('80');
  // The price changes while the form is open, so the form still shows 80 and sends that.
  prize!.gold = 50;
  const submit = async () => {
    await tapAgain(form.getByText('提交订单'));
    await phone.top.getByRole('button', { name: '确定', exact: true }).click();
  };
  await submit();
  await phone.expectToast('商品价格已变化，请重新下单');
  // After the refusal the price has been read again and the typed quantity kept, so 2 × 50 gives
  // 100.
  await expect(form.locator('.sum')).toHaveText('100');
  // The same steps succeed now, because the form sends the new price and total.
  await submit();
  await phone.expectToast('提交订单成功');
});

test('tkw: gold is spent in a mall outside, where the person is signed on', async ({ phone }) => {
  const page = await phone.open('html/clerk/my_grades', { user: 'manager', edition: 'tkw', title: '我的金币' });
  await expect(page.locator('.rules .row')).toHaveCount(3);
  await page.getByText('展开更多').click();
  await expect(page.locator('.rules')).toContainText('筛选论坛中的优秀评论');
  // What isHidden filters out must stay away from the unfolded list too.
  await expect(page.locator('.rules')).not.toContainText('转发帖子');
  await page.getByText('点击收起').click();
  await expect(page.locator('.rules .row')).toHaveCount(3);

  const log = await phone.opened('html/clerk/my_grades_history', () => page.getByText('可用金币').click());
  await expect(log.locator('.balance')).toHaveText(String(goldOf(phone.backoffice.db, '3002').available));
  // Spent gold shows its own minus sign, without the plus that gains get.
  await expect(log.locator('.row', { hasText: '兑换商品' }).first().locator('.figure')).toHaveText(/^-\d+$/);
  await phone.back();

  await page.getByRole('button', { name: '兑换' }).click();
  // The test doesn't assume which frame the mall loads in: it joins the contents of all frames and
  // looks again until the greeting appears.
  await expect
    .poll(async () => (await Promise.all(phone.top.frames().map((frame) => frame.content()))).join())
    .toContain('沈佳慧，欢迎来到金币商城');
});

test('tkw: all that show the gold follow what was spent in the mall', async ({ phone }) => {
  const { db } = phone.backoffice;
  const own = await phone.open('html/user/settings', { user: 'manager', edition: 'tkw', title: '个人信息' });
  await expect(own.locator('.user-reward-val')).toHaveText(String(goldOf(db, '3002').available));
  const gold = await phone.opened('html/clerk/my_grades', () => own.getByText('我的金币').click());
  await gold.getByRole('button', { name: '兑换' }).click();
  // The gold must change after the mall has opened and before the way back, so the test waits for
  // the window first.
  await expect.poll(() => phone.windows()).toContain('jbscdh');
  // Spends 5 gold directly in the back office, so neither page learns of it from an answer of its
  // own.
  changeGold(db, { userId: '3002', reason: '', change: -5 });
  await phone.back();
  const left = String(goldOf(db, '3002').available);
  // Both the page on top and the settings beneath it must have read the gold again after the
  // return.
  await expect(gold.locator('.balance')).toHaveText(left);
  await expect(own.locator('.user-reward-val')).toHaveText(left);
});
