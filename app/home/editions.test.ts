/*
 * Runs the home tabs of several editions on a simulated phone and checks what the user sees, which
 * windows open and what is requested. A test usually sets the server's answers first, then opens
 * an edition's page and acts on it. Answers are functions, so a changed variable or a new
 * `phone.answer` takes effect with the next request. Where requests overlap or repeat, the tests
 * steer the clock and the order of the answers themselves.
 */
import { expect, pickPhoto, reply, tapAgain, test } from '../../tools/testing';

/**
 * Only a type for the compiler: the callbacks given to `evaluate` run inside the page, where
 * `core` is a global.
 */
declare const core: typeof import('core');

/**
 * These names must equal those the pages call, since answers are set and requests are looked up by
 * them.
 */
const grants = 'mira-service-mobile/api/mobile/menugroup/app/query/user/menu';
const figures = 'com.kelo.app.service.quota.QueryClerkQuotaSumService';
const indicators = 'MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService';
const identities = 'MiraBrelService.commission.QueryUserIdentitysService';
const roleMessage = 'mira-service-mobile/api/mobile/msgnotify/show/rolemsg';
const slides = 'mira-service-mobile/api/mobile/carousel/query/carousel';
const allChannels = 'mira-service-mobile/api/mobile/allchannelsperfor/home/quotasum';
const news = 'com.kelo.app.brelservice.fashion.VQQueryFashionService';

/** The menus that the server grants, and the tiles that the home tab then shows. */
const choices: Record<string, [granted: string, shown: string, user?: string]> = {
  'the edition has its own first, and the others in a page of their own': [
    '0006 0008 0118 0068 0063 0083 0084 0061',
    '每日签到 成长路径 问答天地 学习乐园 十万个为什么 金币秒杀 产品手册 更多',
  ],
  'seven find room': ['0006 0006 0114 0008 0003 0004 0005', '十万个为什么 收银 绿色通道 打卡 查价格 查库存 查销售'],
  'of eight the green channel gives way': [
    '0006 0114 0008 0003 0004 0005 0007',
    '十万个为什么 收银 打卡 查价格 查库存 查销售 查新品',
  ],
  'a product manual from outside the list keeps the seventh place': [
    '0006 0008 0003 0004 0005 0007 0009 2074',
    '十万个为什么 收银 打卡 查价格 查库存 查销售 产品手册 更多',
  ],
  'head office has the same menus by other codes': ['2043 2074 2040 2074 0077', '每日签到 十万个为什么 产品手册 巡店', 'office'],
};

test('tkw: few menus stand on the home tab, in the order of the edition', async ({ phone }) => {
  let granted = '';
  // Reads `granted` at the time of the request, so the loop only has to set it before it opens the
  // page. "0006" is sent as C1CC0006.
  phone.answer(grants, () => granted.split(' ').map((code) => ({ storeId: `C1CC${code}`, storeType: 0, groupId: '1' })));
  for (const [name, [codes, shown, user]] of Object.entries(choices)) {
    granted = codes;
    const home = await phone.open('html/index_my_tkw', { edition: 'tkw', user });
    // A list of texts must match in number and order, so a surplus tile fails as well as a missing
    // one. In the second case 0006 is granted twice, but 收银 may appear only once.
    await expect(home.locator('.vek-grid-item-text:visible'), name).toHaveText(shown.split(' '));
  }
  // The page is still that of the last case, head office. Its stored list has the repeated 2074
  // once and doesn't contain 0077, so a new case must go before that one or change this
  // expectation.
  const home = await phone.page('html/index_my_tkw');
  expect(await home.evaluate(() => core.VekApi.storage('menus'))).toBe('C1CC2043,C1CC2074,C1CC2040,COMM4594');
});

test('tkw: a clerk sees the figures that are granted, and opens all menus', async ({ phone }) => {
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  // `exact` is needed because 本月 is also a part of 本月业绩, which the next step taps.
  await home.getByText('本月', { exact: true }).click();
  await home.getByText('本月业绩').click();
  await phone.page('base');
  expect(await phone.windows()).toContain('colligationSales');
  await phone.back();
  for (const [text, window] of [
    ['VIP分析', 'vipSales'],
    ['过期未完成', 'taskList'],
  ] as const) {
    await home.getByText(text).click();
    await phone.page('base');
    expect(await phone.windows()).toContain(window);
    await phone.back();
  }
  // The chosen period arrives as JSON text. Its plain dates must reach the server as whole days,
  // from 00:00:00 on the first to 23:59:59 on the last, and the number 4 as the text "4".
  await home.evaluate(() =>
    core.VekApiUI.sendEvent('onIndexDateChose', '{"type":4,"beg_date":"2026-03-01","end_date":"2026-03-09"}'),
  );
  await expect(home.getByText('2026-03-01 ~ 2026-03-09')).toBeVisible();
  await expect
    .poll(() => phone.requests(indicators).at(-1))
    .toMatchObject({
      date_type: '4',
      beg_date: '2026-03-01 00:00:00',
      end_date: '2026-03-09 23:59:59',
    });

  await home.getByText('更多', { exact: true }).click();
  const all = await phone.page('html/menu/groups');
  await expect(all.getByText('收银', { exact: true })).toBeVisible();

  // Must be set before the second page opens. The manager then has a single menu, and the figures
  // and the tasks disappear with their grants.
  phone.answer(grants, () => [{ storeId: 'C1CC0006', storeType: 0, groupId: '1' }]);
  const other = await phone.open('html/index_my_tkw', { edition: 'tkw', user: 'manager' });
  // Comes first because `toBeHidden` also passes on a page that has drawn nothing yet.
  await expect(other.getByText('收银', { exact: true })).toBeVisible();
  await expect(other.getByText('今日业绩')).toBeHidden();
  await expect(other.getByText('会员维护任务')).toBeHidden();
});

test('tkw: the tasks are read again when the clerk comes back from them', async ({ phone }) => {
  // Installed before the page opens, so that the timers the page sets follow `fastForward`.
  await phone.top.clock.install();
  let unfinished = 5;
  phone.answer('MiraBrelService.Task.QueryTaskCountService', () => ({ unfinished, finished: 0, past: 0 }));
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  const open = home.locator('[part="tasks"] [val="1"]');
  await expect(open).toHaveText('待完成5');
  await open.click();
  await phone.page('html/task/list');
  await phone.top.clock.fastForward(60_000);
  unfinished = 3;
  await phone.back();
  await expect(open).toHaveText('待完成3');

  // An answer that comes late doesn't bring the former number back.
  const answers: ((unfinished: number) => void)[] = [];
  // Holds the requests open and keeps their resolvers in the order of asking, so that the test can
  // answer the second before the first.
  phone.answer(
    'MiraBrelService.Task.QueryTaskCountService',
    () => new Promise((resolve) => answers.push((count) => resolve({ unfinished: count, finished: 0, past: 0 }))),
  );
  for (const asked of [1, 2]) {
    await phone.top.clock.fastForward(4000);
    await phone.top.evaluate(() => window.phone!.events.raise('resume'));
    // Waits for the request to arrive before the next resume; both must be open before either is
    // answered.
    await expect.poll(() => answers.length).toBe(asked);
  }
  answers[1]!(1);
  await expect(open).toHaveText('待完成1');
  answers[0]!(2);
  // Waits until the page has finished with the late answer. Without this the last check could pass
  // before the 2 had a chance to replace the 1.
  await expect.poll(() => home.evaluate(() => core.VekApi.isDoneAllTask())).toBe(true);
  await expect(open).toHaveText('待完成1');
});

test('tkw: a change of role is told once, and the next one too', async ({ phone }) => {
  let id = '1';
  phone.answer(roleMessage, () => ({ MSG_ID: id, MSG_REMARK: `${id}号消息` }));
  await phone.top.clock.install();
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  const opened = () => home.evaluate(() => device.windows.frameNames());
  await expect.poll(opened).toContain('index_my_tkw_gold_award');
  // Closed by hand, so that the name can be in the list later only if the message has been opened
  // again.
  await home.evaluate(() => device.windows.closeFrame('index_my_tkw_gold_award'));
  // Resolves once the page has asked for the message at least once more; each try moves the clock
  // on by ten seconds.
  const passes = async () => {
    const before = phone.requests(roleMessage).length;
    await expect
      .poll(async () => {
        await phone.top.clock.fastForward(10_000);
        return phone.requests(roleMessage).length;
      })
      .toBeGreaterThan(before);
  };
  // Two more answers with the same MSG_ID must leave the window closed. A new id then opens it
  // again.
  await passes();
  await passes();
  expect(await opened()).not.toContain('index_my_tkw_gold_award');
  id = '2';
  await passes();
  await expect.poll(opened).toContain('index_my_tkw_gold_award');
});

test('tkw: pictures and notices open what they are about', async ({ phone }) => {
  // The first record has no REF_ID and gets no picture, so five records make four pictures and
  // index 0 is the one with REF_ID 7.
  phone.answer(slides, () =>
    [
      { REF_ID: '', type: 0 },
      { REF_ID: '7', type: 4 },
      { REF_ID: '8', type: 5 },
      { REF_ID: '6201', type: 6 },
      { REF_ID: '5412', type: 3 },
    ].map((slide) => ({ ...slide, COVER_IMG: 'Attachment/a.svg' })),
  );
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  const pictures = home.locator('.slide');
  await expect(pictures).toHaveCount(4);
  // The notices must have been loaded before the picture of type 6 is tapped: the expected
  // `new_info` is the row they have kept, and the slide's record has no such title.
  await expect(home.getByText('元旦假期营业时间调整')).toBeVisible();
  const picture = (at: number) => tapAgain(pictures.nth(at));
  await picture(0);
  await phone.page('base');
  expect(await phone.windows()).toContain('forum_post_info');
  await phone.back();
  // A tap on the picture of a live stream opens nothing.
  await picture(1);
  await picture(2);
  expect(await (await phone.page('base')).evaluate(() => device.page)).toMatchObject({
    window: 'new_detail',
    params: { new_id: '6201', new_info: { newTitle: '元旦假期营业时间调整' } },
  });
  await phone.back();
  await picture(3);
  await expect.poll(() => phone.windows()).toContain('task_info_details');
  // The slide's record holds no group_name, so this also checks that the parameters of the
  // looked-up target reach the window.
  expect(await (await phone.page('base')).evaluate(() => device.page.params)).toMatchObject({
    info_id: '5412',
    group_name: '销售技巧',
  });
});

test('tkw: a notice may be a link, and a section may be empty or not be read', async ({ phone }) => {
  // Answers by section id. The failed one is made anew for each request, because the body of a
  // Response can be read only once.
  const answers: Record<string, () => unknown> = {
    6101: () => [
      { newId: '1', newTitle: '网页', url: 'news.example' },
      { newId: '2', newTitle: '坏的', url: 'javascript:alert(1)' },
    ],
    6102: () => [],
    6103: () => new Response('', { status: 502 }),
  };
  phone.answer(news, ({ text }) => answers[text('group_id')]!());
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  await home.getByText('坏的').click();
  await expect(phone.top.getByText('无法打开链接：javascript:alert(1)')).toBeVisible();
  await home.getByText('网页').click();
  expect(await (await phone.page('base')).evaluate(() => device.page.params.content)).toBe('http://news.example');
  await phone.back();
  // No section was chosen before, so the first tab is active and its id, 6101, goes along to the
  // list.
  await home.getByText('点击查看更多').click();
  expect(await (await phone.page('base')).evaluate(() => device.page)).toMatchObject({
    window: 'companyNotice',
    params: { group_id: '6101' },
  });
  await phone.back();
  await home.getByText('制度流程').click();
  await expect(home.getByText('暂无数据')).toBeVisible();
  await expect(home.getByText('点击查看更多')).toBeHidden();
  // A failed request must look different from an empty section: both draw a single row of text,
  // but only this one has the state "failed".
  await home.getByText('活动通知').click();
  await expect(home.locator('[part="notices"] .failed')).toBeVisible();
});

test('tkw: a clerk changes his photo', async ({ phone }) => {
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  const photo = home.locator('[part="user"] img');
  await expect(photo).toHaveAttribute('src', /User\/3\d+\.svg/);
  // The upload reaches the server and only its answer is lost. The toast therefore leaves the
  // result open, and the new photo must appear nevertheless.
  phone.lose('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserImg', 'answer');
  await photo.click();
  await pickPhoto(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(photo).toHaveAttribute('src', /User\/u\d+/);
  // Both uploads give an address that fits the same pattern, so only a comparison with the first
  // one shows that the second photo has replaced it.
  const stored = await photo.getAttribute('src');
  await tapAgain(photo);
  await pickPhoto(phone);
  await phone.expectToast('头像更改成功');
  await expect(photo).toHaveAttribute('src', /User\/u\d+/);
  await expect(photo).not.toHaveAttribute('src', stored!);
});

test('kqf: identities lead to their earnings or to the application', async ({ phone }) => {
  // FD comes twice and the record with state 2 is the one shown, frozen and with 12.50. An empty
  // state counts as not yet applied for, and the unknown XYZ gets no box. FC and FCP are absent
  // from the answer and are offered for application.
  phone.answer(identities, () => [
    { identityCode: 'FD', state: 1 },
    { identityCode: 'SMB', state: '' },
    { identityCode: 'FD', state: 2, earnMoney: '12.50' },
    { identityCode: 'XYZ', state: 1 },
  ]);
  const home = await phone.open('html/index_my_kqf', { edition: 'kqf' });
  await expect(home.locator('.gold')).toHaveText([
    /申请成为FC\s*0.00元/,
    /FD预期收益\s*已冻结\s*12.50元/,
    /申请成为FCP/,
    /申请成为SMB\s*0.00元\s*申请/,
  ]);
  await home.getByText('FD预期收益').click();
  expect(await (await phone.page('base')).evaluate(() => device.page.params)).toMatchObject({
    drp_role_code: 'FD',
    state: 2,
    title: 'FD收益',
  });
  await phone.back();
  const terms = await phone.opened('html/kqf/apply', () => home.getByText('申请成为FCP').click());
  await terms.getByText('我已阅读并同意').click();
  phone.lose('MiraBrelService.drp.user.ApplyForDrpIdentityService', 'answer');
  await terms.getByRole('button', { name: '申请' }).click();
  await reply(phone, '确定申请?');
  await phone.expectToast('没有收到答复，可能已经成功');
  // Although the answer to the application was lost, the server now lists FCP. Going back must
  // make the page ask again, or the box would still offer the application.
  phone.answer(identities, () => [{ identityCode: 'FCP', state: 1 }]);
  await phone.back();
  await expect(home.getByText('FCP预期收益')).toBeVisible();
});

test('ruvo: another service tells the sales over all channels', async ({ phone }) => {
  phone.answer(allChannels, () => ({ bill_ssum: 1234, plan_sums: 1000, percents: 123.4 }));
  const home = await phone.open('html/index_my', { edition: 'ruvo' });
  await home.getByText('本年', { exact: true }).click();
  await home.getByText('全渠道').click();
  await expect(home.getByText('1,234')).toBeVisible();
  // The list must match in length too: exactly one request, made for the year. The earlier tap on
  // 本年 alone must not have called this service.
  expect(phone.requests(allChannels)).toMatchObject([{ roleId: '0', dateType: '5', depotId: '101' }]);
});

test('vuq: a swipe over the sales changes the period, up to the last one', async ({ phone }) => {
  phone.answer(figures, () => ({ bill_ssum: 123456, plan_sums: 135456.2, percents: 91 }));
  const home = await phone.open('html/index_my_vuq', { edition: 'vuq' });
  // 123456 is shown as 12.3万 and 135456.2 as 13.5万, while the difference, -12000.2, is written out
  // without decimals.
  await expect(home.locator('.sales')).toContainText(/12.3万元\s*目标 13.5万元差额 -12000元/);
  const { x, y } = (await home.locator('.figure').boundingBox())!;
  // Moves 80 pixels sideways but only 5 down, in several steps, so that the page sees a horizontal
  // movement and not a jump.
  const swipe = async (by: number) => {
    await phone.top.mouse.move(x + 100, y + 10);
    await phone.top.mouse.down();
    await phone.top.mouse.move(x + 100 + by, y + 15, { steps: 4 });
    await phone.top.mouse.up();
  };
  // A swipe to the right goes back and one to the left goes on. The first entry finds no earlier
  // period and the second 本年 no later one, so both must leave the period as it is.
  for (const [by, period] of [
    [80, '今日'],
    [-80, '本周'],
    [-80, '本月'],
    [-80, '本年'],
    [-80, '本年'],
    [80, '本月'],
  ] as const) {
    await swipe(by);
    await expect(home.locator('.sale-title')).toHaveText(`${period}业绩`);
    await expect(home.locator('.tab-indicator.active')).toHaveAccessibleName(`${period}业绩`);
  }
});

test('dral has glyphs in three columns, tarvon compares with last year, hux leads to the person centre', async ({ phone }) => {
  // The growth rate is sent to both editions, but dral must not show it. In tarvon -12.5 becomes
  // "12.50%": the sign is told by the class `down` and not by the text.
  phone.answer(figures, () => ({ bill_ssum: 1, plan_sums: 2, tb_rate: -12.5 }));
  const dral = await phone.open('html/index_my', { edition: 'dral' });
  await expect(dral.locator('.col3 [menu_id="C1CC0006"] .icon-cashier')).toBeVisible();
  await expect(dral.locator('.vek-grid img')).toHaveCount(0);
  await expect(dral.locator('.sales .figure')).toBeVisible();
  await expect(dral.getByText('同比')).toBeHidden();

  const tarvon = await phone.open('html/index_my', { edition: 'tarvon' });
  await expect(tarvon.locator('.rate-content.down:visible')).toHaveText('同比 12.50%');
  // Without sales last year there is no growth rate, and so no arrow.
  phone.answer(figures, () => ({ bill_ssum: 1, tb_rate: '' }));
  await tarvon.getByText('本周', { exact: true }).click();
  await expect(tarvon.locator('.rate-content:not(.trend):visible')).toHaveText('同比 -');

  // Counted before hux opens. The comparison comes after the person centre has appeared, so a
  // request for figures made on the way there would be noticed.
  const asked = phone.requests(figures).length;
  const hux = await phone.open('html/index_my_hux', { edition: 'hux' });
  await hux.getByText('个人资料').click();
  await expect((await phone.page('html/hux/person/person_center')).getByText('姓名4')).toBeVisible();
  expect(phone.requests(figures)).toHaveLength(asked);
});
