import type { Frame } from '@playwright/test';
import { expect, tapAgain, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** Opens a window with a page whose functions record their calls and return the given answers. */
async function openShell(phone: TestPhone, params = {}, answers: Record<string, unknown> = {}, title = '会员详情') {
  const content = await phone.open('error/error', { title, params });
  await content.evaluate((given) => {
    (window as any).calls = [];
    core.definePage(
      Object.fromEntries(
        Object.entries(given).map(([name, answer]) => [
          name,
          (...args: unknown[]) => {
            (window as any).calls.push([name, ...args]);
            return answer;
          },
        ]),
      ),
    );
  }, answers);
  const shell = await phone.page('base');
  return { content, shell, calls: () => content.evaluate(() => (window as any).calls as unknown[][]) };
}

/** Calls a function of the window, as its content page does. */
const ask = (content: Frame, name: string, ...args: unknown[]) =>
  content.evaluate(([method, data]) => core.VekApiUI.callFunction(device.page.window, '', method, data), [name, args] as const);

const box = (content: Frame) => content.evaluate(() => window.frameElement!.getBoundingClientRect().toJSON());

test('the page lies between header and footer, however high they are', async ({ phone }) => {
  await phone.open('error/error');
  await phone.top.evaluate(() => window.phone!.simulated.safeArea({ top: 24, right: 0, bottom: 20, left: 0 }));
  const { content, shell } = await openShell(
    phone,
    { footer_name: 'foot_commit_btn', member: 7, keyBackCall: '1', rightBtnText: '保存' },
    { onFootCommitBtn: true },
  );
  expect(await content.evaluate(() => device.page.params)).toMatchObject({
    title: '会员详情',
    member: 7,
    rightBtnText: '保存',
    hHeight: 24 + 45,
  });
  expect(await content.evaluate(() => Object.keys(device.page.params))).not.toContain('keyBackCall');
  expect(await box(content)).toMatchObject({ y: 24 + 45, bottom: 812 - 20 - 61 });
  await ask(content, 'hideFootCommitBtn');
  await expect.poll(async () => (await box(content)).bottom).toBe(812);
  await ask(content, 'showFootCommitBtn', '确认任务');
  await expect(shell.getByRole('button', { name: '确认任务' })).toBeVisible();
  await expect.poll(async () => (await box(content)).bottom).toBe(812 - 20 - 61);
});

test('going back asks the page, unless the window was told otherwise', async ({ phone }) => {
  const cases: [name: string, params: object, answers: object, isOpen: boolean][] = [
    ['a page without an opinion', {}, {}, false],
    ['a page that objects', {}, { onKeyBackCall: false }, true],
    ['a page that agrees', {}, { onKeyBackCall: 0 }, false],
    ['back is switched off', { keyBack: '0' }, {}, true],
    ['the page is not asked', { keyBackCall: false }, { onKeyBackCall: false }, false],
  ];
  for (const [name, params, answers, isOpen] of cases) {
    await openShell(phone, params, answers as Record<string, unknown>);
    await phone.back();
    if (isOpen) await phone.top.waitForTimeout(150);
    await expect.poll(() => phone.windows(), name).toEqual(isOpen ? ['test'] : []);
  }
});

test('buttons at the right call the page, and the page changes them', async ({ phone }) => {
  const answers = { onRightBtnClick: null, getShareData: { title: '', contentUrl: 'https://shop.example/1' } };
  const { content, shell, calls } = await openShell(phone, { rightBtnText: '保存,<b>更多</b>', showShare: true }, answers, '');
  const buttons = shell.locator('[data-type="right"] button');
  await expect(buttons).toHaveText(['保存', '<b>更多</b>', '']);
  await buttons.first().click();
  await expect.poll(calls).toEqual([['onRightBtnClick', { val: '保存' }]]);

  for (const [count, shown] of [
    [120, '保存99+'],
    ['3', '保存3'],
    [0, '保存'],
  ] as const) {
    await ask(content, 'changeRightBtnNum', '保存', count);
    await expect(buttons.first()).toHaveText(shown);
  }
  await ask(content, 'changeRightBtnText', '没有', '无');
  await ask(content, 'onShowRightShare');
  await expect(buttons).toHaveCount(3);
  await ask(content, 'onHideRightShare');
  await expect(buttons).toHaveCount(2);
  await ask(content, 'setRightBtn', { rightBtnIcon: [{ icon: 'icon-eb27', val: 'filter' }, { val: 'nothing to see' }] });
  await expect(buttons).toHaveCount(1);
  await ask(content, 'setRightBtnHtml', '<div class="rig-btn"><div class="rig-text" val="store">天河城店</div></div>');
  await tapAgain(shell.getByText('天河城店'));
  await expect.poll(calls).toContainEqual(['onRightBtnClick', { val: 'store' }]);

  await ask(content, 'onShowRightShare');
  await tapAgain(buttons.last());
  const chooser = () => phone.top.frames().find((frame) => frame.url().includes('/base.html') && frame !== shell);
  await expect
    .poll(() =>
      chooser()
        ?.evaluate(() => device.page.params.shareObj)
        .catch(() => null),
    )
    .toMatchObject({ title: '分享链接', contentUrl: 'https://shop.example/1', shareType: 'webpage' });
});

test('a web page brings its title and its own way back', async ({ phone }) => {
  await phone.open('error/error');
  const shop = `${new URL(phone.top.url()).origin}/shop/index`;
  const shell = await phone.open('base', { params: { title: '商城', content: shop } });
  await expect(shell.locator('[data-type="title"]')).toHaveText('会员商城');
  await expect(shell.locator('[data-type="right"] button')).toHaveText(['关闭', '']);
  const web = phone.top.frames().find((frame) => frame.url() === shop)!;
  await web.waitForLoadState();
  await web.evaluate(() => void (location.href = '/shop/goods'));
  await web.waitForURL('**/shop/goods');
  await phone.back();
  await expect.poll(() => web.url()).toContain('/shop/index');
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a page that the package does not hold is excused, and the way back is open', async ({ phone }) => {
  const params = { title: '直播', content: 'html/none/yet', footer_name: 'foot_commit_btn', rightBtnText: '保存' };
  const shell = await phone.open('base', { params });
  await expect((await phone.page('error/error')).getByText('功能正在开发完善中')).toBeVisible();
  await expect(shell.getByRole('button')).toHaveCount(1);
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a window reports its page, replaces its opener, and shows a download', async ({ phone }) => {
  const opener = await phone.open('error/error');
  const params = {
    title: '升级',
    content: 'error/error',
    function_html: 'html/style/list',
    menu_id: 'M1',
    closeWin: 'test',
    updateEvent: 'got',
  };
  await opener.evaluate((given) => core.VekApiUI.openWindow('base', 'next', given), params);
  await expect.poll(() => phone.windows()).toEqual(['next']);
  expect(phone.requests('com.kelo.web.service.appControl.AppControlInsertService')).toMatchObject([
    { html_name: 'style/list.html', menu_id: 'M1', function_name: '升级' },
  ]);

  const report = (data: object) => phone.top.evaluate((one) => window.phone!.events.send('got', { data: one }), data);
  await report({ success: true, percent: 40.123 });
  await expect(phone.top.getByText('40.12%')).toBeVisible();
  await report({ success: false });
  await expect(phone.top.getByText('下载更新文件失败')).toBeVisible();
  await expect(phone.top.getByText('已下载更新文件')).toBeHidden();
});

test('footers take turns, and each stays itself', async ({ phone }) => {
  const { content, shell, calls } = await openShell(
    phone,
    { footer_name: 'foot_commit_btn', footerBtnText: '提交' },
    { onFootCommitBtn: 1 },
  );
  const button = shell.locator('#footer .primary:visible');
  const turns = [
    ['shop_cart_footer', '结账'],
    ['none', '结账'],
    ['ui_depot_selected_footer', '确定'],
    ['foot_commit_btn', '提交'],
  ];
  for (const [name, text] of turns) {
    await ask(content, 'loadFootFile', JSON.stringify({ NAME: name }));
    await expect(button, name).toHaveText(text);
  }
  await button.click();
  await expect.poll(calls).toEqual([['onFootCommitBtn']]);
});

test('footers call the page and show what it tells them', async ({ phone }) => {
  const select = await openShell(
    phone,
    { footer_name: 'foot_select_btn', footerEventName: 'choose' },
    { onFooterSelectAll: 12, choose: 1 },
  );
  await select.shell.getByText('全选').click();
  await expect(select.shell.locator('.foot-text')).toHaveText('已选 12');
  await select.shell.getByRole('button', { name: '确定' }).click();
  await expect.poll(select.calls).toEqual([['onFooterSelectAll', true], ['choose']]);
  await ask(select.content, 'onSlectAll', false, 3);
  await expect(select.shell.locator('.tick:not(.checked) + .foot-text')).toHaveText('已选 3');

  const confirm = await openShell(
    phone,
    { footer_name: 'foot_confirm_btn', footerSureBtnText: '提交' },
    { onFooterConfirmBtn: 1, onFooterCancelBtn: 1 },
  );
  await confirm.shell.getByRole('button', { name: '提交' }).click();
  await confirm.shell.getByRole('button', { name: '取消' }).click();
  await expect.poll(confirm.calls).toEqual([['onFooterConfirmBtn'], ['onFooterCancelBtn']]);
});

test('the cashier’s footer shows the totals and the operations that the server allows', async ({ phone }) => {
  const { content, shell, calls } = await openShell(phone, { footer_name: 'shop_cart_footer' }, { onFooterAction: 1 });
  await ask(content, 'changeTotal', 2, 199.5, 1);
  await ask(content, 'changeTotal', 3, '—');
  await expect(shell.locator('.foot-text')).toHaveText('共 3 件¥199.5');

  const gift = shell.getByRole('button', { name: '赠品' });
  await gift.click();
  await tapAgain(gift);
  await expect.poll(calls).toEqual([
    ['onFooterAction', 'fnMakePresent', true],
    ['onFooterAction', 'fnMakePresent', false],
  ]);

  const empty = shell.getByRole('button', { name: '作废' });
  await ask(content, 'showCashierBtn', [{ FUNCTION_CODE: 'fnSetEmpty' }], []);
  await expect(empty).toBeHidden();
  await ask(content, 'enableCashierBtn', [
    { function_code: 'fnSetEmpty', show: true, enable: false },
    { FUNCTION_CODE: 'fnCheckout', ENABLE: true },
  ]);
  await expect(empty).toBeDisabled();
  await expect(shell.getByRole('button', { name: '结账' })).toBeEnabled();
});

test('a comment goes to the page with the one whom it answers', async ({ phone }) => {
  const { content, shell, calls } = await openShell(
    phone,
    { footer_name: 'footer_comment_praise_share' },
    { onFooterCommitClick: 1 },
  );
  await ask(content, 'setFooterNums', { PAISE: 3, comment: 'many' });
  await expect(shell.locator('.acts')).toHaveText('3');
  await ask(content, 'onFooterInputShow', { reply_user_name: '李婷', reply_id: 5 });
  const text = shell.getByPlaceholder('回复李婷');
  await text.fill('  ');
  await expect(shell.getByRole('button', { name: '发送' })).toBeDisabled();
  await typeIn(text, '收到 ');
  await expect.poll(calls).toEqual([['onFooterCommitClick', { reply_user_name: '李婷', reply_id: 5, content: '收到' }]]);
  await expect(text).toBeHidden();
});

test('the error page says what went wrong, as text', async ({ phone }) => {
  const cases = [
    [{}, '功能正在开发完善中，敬请期待！'],
    [{ errorMsg: '<i>没有权限</i>' }, '<i>没有权限</i>'],
    [{ errorCode: '-6', errorMsg: '别的' }, '功能正在开发完善中，敬请期待！'],
    [{ errorCode: -6, description: '超时', failedUrl: 'https://a.b/c' }, '错误：超时 网址：https://a.b/c'],
  ] as const;
  for (const [params, text] of cases) {
    await expect((await phone.open('error/error', { params })).locator('#message')).toHaveText(text);
  }
});

test('the header offers the choice of a store also when the store has no name', async ({ phone }) => {
  const { content, shell } = await openShell(phone);
  await ask(content, 'setHeadChooseDepot', { department_id: '101' });
  await expect(shell.locator('.ch-depot-con')).toBeVisible();
});
