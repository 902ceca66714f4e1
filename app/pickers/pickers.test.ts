/*
 * Opens the general pop-ups, works them by tap, key and text, and compares what comes back. The
 * helper ask calls a method of VekApiUI in a trial page and gives back that page, the pending
 * answer and the pop-up. What a pop-up answers when it is left differs, from nothing to null or an
 * index of -1, and the tests fix which. The last tests cover markup, the request history and the
 * cutting of a picture.
 */
import { expect, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** Opens a pop-up as a page of the app does. The answer is awaited later, because the test has to choose first. */
async function ask(phone: TestPhone, member: string, options: object, address: string, edition?: string) {
  const opener = await phone.open('html/trial/openers', { title: '试用', edition });
  // The pending answer is returned inside an object, because an async function would wait for a
  // bare promise, and the pop-up could never be worked.
  const answer = opener.evaluate(([name, given]) => (window as any).core.VekApiUI[name](given), [member, options] as const);
  return { opener, answer, popUp: await phone.page(`html/UI/${address}`) };
}

/**
 * The fields are in capitals while the names below are in small letters, so finding them must not
 * depend on case.
 */
const clerks = Array.from({ length: 16 }, (_, id) => ({ CLERK_ID: id, USER_NAME: `导购${id}` }));
const names = { valueName: 'clerk_id', valueTextName: 'user_name' };

test('one of a long list is chosen, found by its name', async ({ phone }) => {
  // The text colour tries to end its rule and hide the body; the checks below need the page still
  // visible, with the checked entry in the other colour.
  const look = { activeColor: '#f00', textColor: 'red; } body { display: none' };
  const { answer, popUp } = await ask(
    phone,
    'showMiddleMenu',
    { textData: clerks, textDefault: '15', ...names, ...look },
    'modal_menu_middle',
  );
  await expect(popUp.locator('.checked')).toHaveCSS('color', 'rgb(255, 0, 0)');
  await expect(popUp.locator('.checked')).toHaveText('导购15');
  // The default is the last of 16 entries, so the list has to scroll to it by itself.
  await expect(popUp.locator('.checked')).toBeInViewport();
  const search = popUp.getByPlaceholder('请输入搜索关键字');
  await typeIn(search, '不存在');
  await expect(popUp.getByText('暂无数据')).toBeVisible();
  await popUp.getByLabel('清空').click();
  await search.press('Enter');
  await expect(popUp.getByRole('option')).toHaveCount(16);
  // Without its blanks, 购1 is found in 导购1 and in 导购10 to 导购15, which makes seven.
  await search.fill(' 购1 ');
  await popUp.locator('.search-ico').click();
  await expect(popUp.getByRole('option')).toHaveCount(7);
  await popUp.getByText('导购12').click();
  // The index is the place in the whole list: among the seven that were found, 导购12 would stand at
  // 3.
  expect(await answer).toEqual({ index: 12, value: clerks[12] });
});

test('several of a group are chosen, also those that the search hides', async ({ phone }) => {
  const textDatas = [
    { ITEMS: [], ITEM_TEXT: '邻店' },
    { ITEMS: clerks, ITEM_TEXT: '本店', ITEM_VALUE: 2, checked: 1 },
  ];
  const { answer, popUp } = await ask(
    phone,
    'showMiddleMenu',
    { textDatas, multi: 1, mustSelect: '1', ...names },
    'modal_menu_middle',
  );
  // With mustSelect the close button is hidden while there is something to choose. The empty group
  // brings it back, or there would be no way out.
  await expect(popUp.getByLabel('关闭')).toBeHidden();
  await popUp.getByText('邻店').click();
  await expect(popUp.getByText('暂无数据')).toBeVisible();
  await expect(popUp.getByLabel('关闭')).toBeVisible();
  await popUp.getByText('本店').click();
  await expect(popUp.getByText('确定')).toBeDisabled();
  // Entry 5 is tapped twice and so dropped again, which leaves 9 and 3.
  for (const index of [9, 3, 5, 5]) await popUp.getByRole('option').nth(index).click();
  await typeIn(popUp.getByPlaceholder('请输入搜索关键字'), '9');
  await expect(popUp.getByRole('option')).toHaveCount(1);
  await popUp.getByText('确定').click();
  // The search hides entry 3, yet it is answered, and the entries come in the order of the list,
  // not of the taps. The index is that of the group, and choose_type is its ITEM_VALUE 2 as text.
  expect(await answer).toEqual({ index: 1, value: [clerks[3], clerks[9]], choose_type: '2' });
});

test('a text is typed, and Enter confirms it only in a single line', async ({ phone }) => {
  const { opener, answer, popUp } = await ask(phone, 'showInputDialog', { textDefault: ' 张' }, 'modal_dialog_input');
  await expect(popUp.locator('.ipt')).toBeFocused();
  await phone.top.keyboard.type('三 ');
  await phone.top.keyboard.press('Enter');
  expect(await answer).toMatchObject({ index: 1, value: ' 张三 ' });

  // Asking for rows gives a textarea, where Enter has to break the line and must not confirm.
  const remark = opener.evaluate(() => (window as any).core.VekApiUI.showInputDialog({ rows: 3 }));
  const dialog = await phone.page('html/UI/modal_dialog_input');
  await expect(dialog.locator('textarea')).toBeFocused();
  await phone.top.keyboard.type('一');
  await phone.top.keyboard.press('Enter');
  await phone.top.keyboard.type('二');
  await dialog.getByText('确定').click();
  expect(await remark).toMatchObject({ value: '一\n二' });
});

test('a number stays within its bounds, whatever it ends with', async ({ phone }) => {
  const options = { inputType: 'number', range: 1, range_start: 10, max: 100, textDefault: 20 };
  const { answer, popUp } = await ask(phone, 'showInputDialog', options, 'modal_dialog_input');
  const [start, end] = [popUp.locator('.ipt').first(), popUp.locator('.ipt').last()];
  await start.pressSequentially('150.');
  // The field begins with 20. The digits 1, 5 and 0 would make 201, 205 and 200, beyond the 100
  // allowed, so they are refused and the point alone is taken. The answer below has lost the point
  // again.
  await expect(start).toHaveValue('20.');
  await popUp.getByText('确定').click();
  await expect(phone.top.getByText('请输入数字')).toBeVisible();
  await expect(end).toBeFocused();
  await phone.top.keyboard.type('99.5');
  await phone.top.keyboard.press('Enter');
  expect(await answer).toMatchObject({ value: { start: '20', end: '99.5' } });
});

test('a password can be tried again, and no other page hears it', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers', { title: '试用' });
  const other = await phone.page('base');
  // Another page listens to the same event name and would change its title if the answer reached
  // it.
  await other.evaluate(() => void device.events.on('dialog-input-callback', () => (document.title = 'heard')));
  const tried = opener.evaluate(async () => {
    const values: string[] = [];
    // With isClose 0 the dialog stays after an answer, so the callback may run more than once. The
    // opener closes the frame itself once the value is right, and this ends the wait.
    await (window as any).core.VekApiUI.showInputDialog({ inputType: 'password', isClose: '0' }, ({ value, frameName }: any) => {
      values.push(value);
      if (value === 'right') device.windows.closeFrame(frameName);
    });
    return values;
  });
  const popUp = await phone.page('html/UI/modal_dialog_input');
  for (const value of ['wrong', 'right']) {
    await popUp.locator('.ipt').fill(value);
    await popUp.getByText('确定').click();
  }
  expect(await tried).toEqual(['wrong', 'right']);
  expect(await other.title()).not.toBe('heard');
});

test('a pop-up hears the keys, and Escape and the back key leave the page below alone', async ({ phone }) => {
  const { opener, answer } = await ask(phone, 'showChooseMenuPop', { items: [{ name: '一' }] }, 'choose_menu_pop');
  await phone.top.keyboard.press('Escape');
  expect(await answer).toBeUndefined();
  expect(opener.isDetached()).toBe(false);

  const page = await phone.open('html/trial/openers');
  const choose = () => page.evaluate(() => (window as any).core.VekApiUI.showMiddleMenu({ textData: ['一', '二'] }));
  const left = choose();
  await phone.page('html/UI/modal_menu_middle');
  await phone.back();
  // This menu answers an index of -1 when left, where the one above answers nothing.
  expect(await left).toEqual({ index: -1 });
  expect(page.isDetached()).toBe(false);

  const taken = choose();
  await phone.page('html/UI/modal_menu_middle');
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await phone.top.keyboard.press(key);
  expect(await taken).toEqual({ index: 1, value: '二' });
});

test('a menu under the header answers its entry, and none when left', async ({ phone }) => {
  const menus = [{ MENU_TEXT: '挂单', MENU_ICO: 'icon-receipt', MENU_BGCOLOR: '#ff8800', id: 7 }, { MENU_TEXT: '整单折扣' }];
  const { opener, answer, popUp } = await ask(phone, 'showRightSlideMenu', { menus }, 'slide_menu_right');
  await expect(popUp.locator('.icon-receipt')).toHaveCSS('background-color', 'rgb(255, 136, 0)');
  await popUp.getByText('挂单').click();
  expect(await answer).toEqual({ data: { index: 0, value: menus[0] } });
  // The labels now come from the field id, so the entry without one gets an empty label.
  const left = opener.evaluate((given) => (window as any).core.VekApiUI.showLeftSlideMenu(given), { menus, value_text: 'id' });
  const menu = await phone.page('html/UI/slide_menu_left');
  await expect(menu.getByRole('option')).toHaveText(['7', '']);
  await menu.locator('.dialog-mask').click({ position: { x: 300, y: 400 } });
  expect(await left).toBeUndefined();
});

test("a choice and a text of one's own take each other's place", async ({ phone }) => {
  const options = { textData: [10, 20, 50], textDefault: '20', inputMaxLength: 3, inputPlaceholder: '其他' };
  const answers = [];
  for (const steps of [['确定'], ['50', '确定'], ['type', '确定'], ['type', '10', '确定'], ['type', '关闭']]) {
    const question = { url: 'html/UI/select_ui', params: options };
    const { answer, popUp } = await ask(phone, 'ask', question, 'select_ui');
    for (const step of steps) {
      if (step === 'type') await popUp.getByPlaceholder('其他').pressSequentially('1234');
      else if (step === '关闭') await popUp.getByLabel(step).click();
      else await popUp.getByText(step, { exact: true }).click();
    }
    answers.push(await answer);
  }
  // The default '20' finds the number 20 at index 1. Typing 1234 is cut to three characters and
  // takes the choice away, so the index falls to -1; choosing 10 afterwards empties the text.
  // Closing answers the typed text too, just as confirming does.
  expect(answers).toEqual([
    { index: 1, value: 20, inputVal: '' },
    { index: 2, value: 50, inputVal: '' },
    { index: -1, inputVal: '123' },
    { index: 0, value: 10, inputVal: '' },
    { index: -1, inputVal: '123' },
  ]);
});

test('a day, a time and a note are one answer, and whoever leaves gives none', async ({ phone }) => {
  const params = { textTitle: '预约', date: [{ valueText: '周一' }, { valueText: '周二' }], time: [{ valueText: '上午' }] };
  // The second day replaces the first, and the note is put straight behind it. No time was chosen,
  // so it adds nothing. After cancelling, the note is dropped.
  for (const [steps, answered] of [
    [['周一', '周二', '确定'], { index: 1, value: '周二请提前联系' }],
    [['取消'], { index: -1 }],
  ] as const) {
    const { answer, popUp } = await ask(phone, 'ask', { url: 'html/UI/dialog', params }, 'dialog');
    await popUp.getByPlaceholder('备注').fill('请提前联系');
    for (const step of steps) await popUp.getByText(step).click();
    expect(await answer).toEqual(answered);
  }
  const { answer, popUp } = await ask(phone, 'ask', { url: 'html/UI/modal_date' }, 'modal_date');
  await popUp.getByLabel('关闭').click();
  // The date pop-up answers null when closed, not undefined, and toBeNull tells the two apart.
  expect(await answer).toBeNull();
});

test('a line at the bottom answers its text', async ({ phone }) => {
  const { answer, popUp } = await ask(
    phone,
    'ask',
    { url: 'html/UI/input_bottom_pop', params: { inputText: '好' } },
    'input_bottom_pop',
  );
  await expect(popUp.locator('.ipt')).toBeFocused();
  await phone.top.keyboard.type('看');
  await phone.top.keyboard.press('Enter');
  expect(await answer).toBe('好看');
});

test('markup from the server is shown and does nothing', async ({ phone }) => {
  const attack = '<script>x</script><img src="x" onerror="x"><a href="javascript:x">链接</a>';
  const contentHtml = `${attack}<video src="a.mp4" controls></video><iframe src="javascript:x"></iframe><iframe src="none.html"></iframe>`;
  const page = await phone.open('html/UI/content_pop', { params: { contentHtml }, title: '视频' });
  await expect(page.locator('video')).toHaveAttribute('controls');
  // Scripts, handlers and script addresses must be gone from the markup, and no frame may be
  // allowed to run scripts, while the video above keeps its controls.
  expect(await page.locator('#content').innerHTML()).not.toMatch(/<script|onerror|javascript:|allow-scripts/);
});

test('a question over the window shows markup that does nothing, and the back key answers nothing', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const html = '<b onclick="x" id="bold">删除？</b><script>x</script><img src="css/x.png" onerror="x">';
  // The markup is passed as the literal part of the template, as if it had been written in the
  // code, and not as a value put into it.
  const answer = opener.evaluate(
    (markup) => (window as any).core.VekApiUI.confirmPop({ html: (window as any).core.html([markup]) }),
    html,
  );
  const host = await phone.page('html/UI/transparent_pop');
  await expect(host.locator('b')).toHaveText('删除？');
  expect(await host.locator('.vek-comfirm-msg').innerHTML()).not.toMatch(/<script|onclick|onerror/);
  await phone.back();
  expect(await answer).toBeUndefined();
});

test('testers see what a window asked the server, the newest first', async ({ phone }) => {
  const entry = { method: 'a.b', log_time: 1709600000000, source: 'html/x.html', msg: '', params: { id: 1, more: { a: 2 } } };
  const items = [
    { ...entry, success: true, times: 10000 },
    { ...entry, success: true, times: 10010 },
    { ...entry, method: 'method', status: 0, times: 5 },
  ];
  const page = await phone.open('html/UI/invoke_history', {
    params: { invoke_history: JSON.stringify({ items }) },
    title: 'API请求历史',
  });
  // Times are in milliseconds and shown in seconds with two decimals at most: 5 becomes 0.01,
  // 10010 becomes 10.01 and 10000 becomes 10. The page reverses the order in which the items were
  // given.
  await expect(page.locator('.row-note')).toHaveText(['0.01秒', '10.01秒', '10秒']);
  // The entry with status 0 is broken however quick it was. Exactly 10000 is still fine, 10010 is
  // slow.
  await expect(page.locator('.state')).toHaveClass([/broken/, /slow/, /fine/]);
  await page.getByText('10.01秒').first().click();
  // A nested value is shown as JSON. The entries share their parameters, so the second match is
  // the one of the entry that was tapped.
  await expect(page.getByText('more：{"a":2}').nth(1)).toBeVisible();
});

test('a square is cut out of a picture and kept', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const cut = (url: string) => opener.evaluate((path) => (window as any).core.doImageClip(path), url);
  // A picture that does not exist ends the call with nothing and a message, without waiting for a
  // tap.
  expect(await cut('cache://gone.jpg')).toBeUndefined();
  await expect(phone.top.getByText('截取图片失败')).toBeVisible();
  const answer = cut('widget://css/images/nouserpic2.png');
  await phone.top.getByText('完成').click();
  const path = await answer;
  expect(path).toMatch(/^fs:\/\/picture\/\d{4}-\d\d-\d\d-nouserpic2.png$/);
  expect(await opener.evaluate((file) => device.files.kind(file), path)).toBe('file');
});
