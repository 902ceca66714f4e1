/*
 * Checks the operations on members from end to end: which buttons an edition and a role get, what
 * a tap opens or refuses, and what is recorded afterwards. Most tests open a trial page and call
 * `memberActions` or `core.Brel.VipOpts` inside it, then compare windows, toasts, requests and the
 * records of the simulated back office. The expected lists depend on the order in which operations
 * are registered and sorted.
 */
import '../../core/ui/fixture';
import type { VipOpButton } from '../shared/actionButtons';
import { expect, reply, tapBar, test } from '../../../tools/testing';

// The expected texts are built from shared parts, in the order of the grid. `store` holds what
// needs a store role, so the users `office` and `factory` are left with `common`. In `tarvon`,
// `store.slice(1, -1)` drops the first and last entries, and two others stand in their places.
test('each edition offers what its staff do for members', async ({ phone }) => {
  const common = ['打电话', '发短信', '发微信', '关注'];
  const store = ['积分换劵', '365服务', '返单计划', '感动计划', '打标签', '专属档案', '发优惠券'];
  const vuq = ['打电话', '发短信', '发微信', '365服务', '积分换劵', '专属档案', '打标签', '关注'];
  for (const [edition, user, expected] of [
    ['base', 'clerk', [...common, ...store]],
    ['base', 'office', common],
    ['base', 'factory', common],
    ['nolva', 'clerk', [...common, '客户邀约', ...store]],
    ['tarvon', 'clerk', [...common, '返利换红包', ...store.slice(1, -1), '发红包']],
    ['vuq', 'clerk', vuq],
    ['vuq', 'manager', [...vuq, '修改专属导购']],
  ] as const) {
    const page = await phone.open('html/vip/index', { edition, user, params: { vip_id: '70001' } });
    // Compares the whole list of visible texts, so an extra operation or a changed order fails
    // too.
    await expect(page.locator('.options .vek-grid-item-text:visible'), `${edition} ${user}`).toHaveText([...expected]);
  }
});

// Covers the rules that editions rely on when they add, remove and sort. Everything runs in one
// call inside the page, and the results come back as plain data.
test('the registry keeps places when operations change, and hands out copies', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { edition: 'vuq' });
  expect(
    await page.evaluate(() => {
      const { VipOpts } = core.Brel;
      const places = () => VipOpts.getList().map(({ code, index }) => `${code} ${index}`);
      const atFirst = places();
      const short = VipOpts.getVipOptions2().map((option) => option?.code ?? '');
      // Writes to what `getInfo` returned. The type is still `mark` at the end, which shows that
      // the registry handed out a copy.
      VipOpts.getInfo('mark')!.attr.type = 'changed';
      // Adding a known code merges: text and tone change, while role, background class and index 7
      // remain.
      VipOpts.add('mark', { itemText: '标签', attr: { tone: 'red' } });
      // The unknown code `nothing` is passed over, and `sms` after it is still removed.
      VipOpts.remove('nothing', 'sms');
      // Neither code is in the edition's order of ten places, so both get index 10 and stay in the
      // order of adding, b before a. The count is 9 at first, less `sms`, plus these two: 10.
      for (const code of ['b', 'a']) VipOpts.add(code, {});
      VipOpts.sort();
      return {
        atFirst,
        short,
        mark: VipOpts.getInfo('mark'),
        last: places().slice(-3),
        sms: 'sms' in VipOpts.getInfo(true),
        count: VipOpts.getCount(),
      };
    }),
  ).toMatchObject({
    atFirst: [
      'call 0',
      'sms 1',
      'wechat 2',
      'full_service 3',
      'scoreCoupon 5',
      'vip_infos 6',
      'mark 7',
      'concern 8',
      'vip_exclerk 9',
    ],
    short: ['call', 'sms', 'wechat', 'concern', 'scoreCoupon', '', '', 'vip_infos'],
    mark: { itemText: '标签', role: 'depot', iconBgClass: 'bgc1', index: 7, attr: { type: 'mark', tone: 'red' } },
    last: ['vip_exclerk 9', 'b 10', 'a 10'],
    sms: false,
    count: 10,
  });
});

// The numbers in `rows` are the buttons in each row of the markup, at most four: six buttons give
// 4 and 2, seven give 4 and 3. For `factory` the callback isn't called at all, hence `undefined`
// and no rows.
test('buttons go by the role of the user, and each member of a list has those that are for her', async ({ phone }) => {
  const care = ['mark', 'concern', 'add_wh_record'];
  for (const [edition, user, expected, rows] of [
    ['base', 'clerk', ['phone', 'sms', 'wechat', ...care], [4, 2]],
    ['base', 'manager', ['phone', 'sms', 'wechat', ...care, 'exclerk'], [4, 3]],
    ['base', 'office', ['exclerk'], [1]],
    ['base', 'factory', undefined, []],
    ['tkw', 'clerk', ['phone', ...care], [4]],
  ] as const) {
    const page = await phone.open('html/trial/openers', { edition, user });
    const [first, second] = await page.evaluate(async () => {
      const found: string[][] = [];
      const keep = (_: unknown, buttons: VipOpButton[]) => found.push(buttons.map(({ name }) => name));
      // The first call passes a filter that drops `phone`; the second passes none and returns the
      // markup, which is put into the page to count its rows.
      await memberActions.doGetVipOpBtns(keep, null, (name) => name !== 'phone');
      core.$(document.body).html(await memberActions.doGetVipOpBtns('', keep));
      return found;
    });
    // The second list is the full one, and the first must equal it without `phone`.
    expect([first, second], `${edition} ${user}`).toEqual([expected?.filter((name) => name !== 'phone'), expected]);
    expect(
      await page
        .locator('.vip-ops-btns')
        .evaluateAll((all) => all.map((row) => row.querySelectorAll('.vip-ops-btn[name]').length)),
    ).toEqual(rows);
  }
});

// The record has upper-case keys and a numeric id, yet the windows get lower-case parameters and
// the id as the string `7`. The two dispatchers differ: `mark` opens `vip_mark` through one and
// `vipLabelWin` through the other.
test('operations open their pages for the member, however her record is spelt', async ({ phone }) => {
  const page = await phone.open('html/trial/openers');
  const member = {
    VIP_ID: 7,
    CARD_ID: 'C7',
    VIP_MOBILE: '13900001111',
    VIP_NAME: '苏',
    VIPTYPE_NAME: '金卡',
    eventName: 'onChange',
  };
  const plan = { vip_code: 'C7', vip_name: '苏', crade_name: '金卡' };
  // A row gives the dispatcher, the code, the window's name and some of its parameters. Rows
  // without a name are codes that the dispatcher doesn't know, and these must open nothing.
  const cases = [
    ['onCommonVipOpClick', 'full_service', '365ServiceWin', { content: 'html/365Service/index', vip_phone: '13900001111' }],
    ['onCommonVipOpClick', 'mark', 'vip_mark', { content: 'html/vip/mark' }],
    ['onCommonVipOpClick', 'vip_infos', 'vipInfosWin', { vip_code: 'C7' }],
    ['onCommonVipOpClick', 'plan', 'plan', plan],
    ['onCommonVipOpClick', 'scoreCoupon', 'coupon_exchange', { title: '积分换券', vipListData: 'C7' }],
    ['onCommonVipOpClick', 'vip_coupon', 'send_coupons', { vip_card: 'C7' }],
    ['onCommonVipOpClick', 'voucher'],
    ['doVipOpClick', 'mark', 'vipLabelWin', { content: 'html/vip/mark' }],
    ['doVipOpClick', 'concern', 'VipConcernWin', { vip_info: { vip_name: '苏' } }],
    ['doVipOpClick', 'planmove', 'insert', plan],
    ['doVipOpClick', 'vip_infos'],
  ] as const;
  for (const [dispatch, code, name, params] of cases) {
    const opened = await page.evaluate(
      async ([run, what, record]) => {
        const windows: unknown[] = [];
        // Replaces the opener for the page, so that calls are noted instead of windows opening.
        // The first argument is dropped, which leaves name and parameters.
        core.VekApiUI.openWindow = (_, ...rest) => void windows.push(rest);
        await memberActions[run](what, record);
        return windows;
      },
      [dispatch, code, member] as const,
    );
    // Matches the parameters in part, but the number of windows exactly: one, or none for a row
    // without a name.
    expect(opened, `${dispatch} ${code}`).toMatchObject(name ? [[name, { vip_id: '7', eventName: 'onChange', ...params }]] : []);
  }

  // These records have an id and nothing else, so the missing phone or card number is told in a
  // toast.
  for (const [code, refusal] of [
    ['sms', '操作失败,该会员暂无手机号'],
    ['scoreCoupon', '无卡编号'],
  ]) {
    await page.evaluate((what) => memberActions.onCommonVipOpClick(what, { vip_id: '7' }), code!);
    await phone.expectToast(refusal!);
  }
  // The result is the new state: `-1` after unfollowing and `0` after following. An empty
  // `is_vip_concern` gives way to `ISCONCERN`, a numeric 0 counts like the string, and a record
  // without either counts as not followed.
  for (const [state, expected] of [
    [{ is_vip_concern: '', ISCONCERN: '0' }, '-1'],
    [{ is_vip_concern: 0 }, '-1'],
    [{}, '0'],
  ] as const) {
    const follow = (record: object) =>
      new Promise((resolve) => void memberActions.onCommonVipOpClick('concern', record, (...told) => resolve(told)));
    expect(await page.evaluate(follow, { vip_id: '70001', ...state })).toEqual(['concern', expected]);
  }
});

test('a manager gives a member to another clerk', async ({ phone }) => {
  // This is the back office's own record, not a copy, so the last check sees the change made
  // through the page.
  const her = phone.backoffice.db.members.find(({ clerkId }) => clerkId === '3001')!;
  const page = await phone.open('html/trial/openers', { user: 'manager' });
  // Kept as a promise and awaited later, because it settles when the clerk has been chosen and the
  // question answered, which the next steps do.
  const done = page.evaluate(
    (vip_id) => new Promise((resolve) => void memberActions.doVipOpClick('exclerk', { vip_id }, () => resolve(true))),
    her.id,
  );
  await (await phone.page('html/main/choose_clerk_list')).locator('.row', { hasText: '沈佳慧' }).click();
  await reply(phone, '确定要将所选会员的专属导购更改为沈佳慧?');
  await done;
  expect(her.clerkId).toBe(phone.backoffice.db.users.find(({ code }) => code === 'manager')!.id);
});

// Goes through the ways of edition `tkw` and checks the contacts recorded afterwards. Taking both
// phone and card number into the choice of members makes sure that the message can reach them.
test('messages through the platform are recorded for those who got them, and not for a whole list', async ({ phone }) => {
  const { db } = phone.backoffice;
  const members = db.members.filter(({ mobile, cardNo }) => mobile && cardNo).slice(0, 2);
  const chosen = { vip_id: members.map(({ id }) => id).join(), card_id: members.map(({ cardNo }) => cardNo).join() };
  const page = await phone.open('html/trial/openers', { edition: 'tkw' });
  const before = db.careRecords.length;
  // Sends one text message from a template and waits for its outcome. The final poll waits until
  // the template's window is gone, so that the next call starts from the page itself.
  const write = async (record: object, outcome: string) => {
    await page.evaluate((given) => memberActions.doVipOpClick('sms', given), record);
    await (await phone.page('html/main/tmpl_sms')).getByText('生日祝福').click();
    await tapBar(phone, '确定');
    await phone.expectToast(outcome);
    await expect.poll(() => phone.windows()).toEqual(['test']);
  };
  // Three messages, but the last alone may leave records: the first goes to a whole list, and the
  // second finds no number for its card.
  await write({ ...chosen, isAllVip: '1' }, '发送短信成功');
  await write({ ...chosen, card_id: 'none' }, '手机号不存在');
  await write(chosen, '发送短信成功');
  // Arrays must match in length as well, so this proves two new records, one per member, and none
  // from the earlier messages.
  await expect.poll(() => db.careRecords.slice(before)).toMatchObject(members.map(({ id }) => ({ memberId: id, way: '1' })));

  // `chosen` has no `vip_openid`, so the message is refused before a template can be picked.
  await page.evaluate((given) => memberActions.doVipOpClick('wechatmsg', given), chosen);
  await phone.expectToast('该会员不是微信会员，不能发送微信模板消息');
  const { id, openId } = db.members.find((member) => member.openId)!;
  // With an id and its matching open id the message goes out, and its record has way `2` instead
  // of the `1` of a text message.
  await page.evaluate((given) => memberActions.doVipOpClick('wechatmsg', given), { vip_id: id, vip_openid: openId });
  await (await phone.page('html/main/tmpl_wxmsg')).getByText('生日祝福').click();
  await tapBar(phone, '确定');
  await expect.poll(() => db.careRecords.at(-1)).toMatchObject({ memberId: id, way: '2', content: expect.stringMatching(/./) });
});

// A missing open id is accepted here because `isAllVip` is set. The request then carries an empty
// `open_id` with `isallvip` as `1`.
test('a WeChat message to a whole list names no receiver', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { edition: 'tkw' });
  await page.evaluate(() => memberActions.doVipOpClick('wechatmsg', { isAllVip: '1' }));
  await (await phone.page('html/main/tmpl_wxmsg')).getByText('生日祝福').click();
  await tapBar(phone, '确定');
  await phone.expectToast('发送成功');
  expect(phone.requests('MiraBrelService.PlatformService').at(-1)).toMatchObject({ open_id: '', isallvip: '1' });
});
