/*
 * Checks three pages from the opener's side: the sheet for paying, the dialog for shifts and the
 * tiles for colleagues. The first two tests run through tables of cases, opening a fresh page for
 * each, and start the question without awaiting it so that they can tap before the answer arrives.
 */
import { expect, test } from '../../../../tools/testing';

test('a sum is paid as the person says, and by default as the store prefers', async ({ phone }) => {
  // Types 1 and 2 are both marked as default, with orders 1 and 2. The sheet is expected to start
  // with type 2, so the higher order decides.
  const paytypes = ['CASH', 'WXPAY', 'ALIPAY', 'BANKCARD'].map((PAY_TYPE, at) => ({
    PAY_TYPE,
    PAY_TYPE_NAME: `方式${at}`,
    DEFAULT: at % 3 ? 1 : 0,
    ORDER: at,
  }));
  // Each row is what gets tapped and the index of the type expected. An empty choice confirms at
  // once, going back from the list keeps the default, and closing the sheet answers undefined.
  for (const [choice, expected] of [
    ['', 2],
    ['返回', 2],
    ['方式3', 3],
    ['关闭', undefined],
  ] as const) {
    const page = await phone.open('html/trial/openers');
    const answer = page.evaluate((given) => core.Brel.toChoosePayTypes(given), {
      type: 'VIP_PURSE',
      title: '支付信息',
      amount: 100,
      paytypes,
    });
    const sheet = await phone.page('html/UI/choose_pay_type');
    await expect(sheet.getByText('100元')).toBeVisible();
    if (choice === '关闭') await sheet.getByLabel(choice).click();
    else {
      if (choice) {
        await sheet.getByText('付款方式').click();
        await expect(sheet.locator('.checked')).toHaveText('方式2');
        await (choice === '返回' ? sheet.getByLabel(choice) : sheet.getByText(choice)).click();
      }
      await sheet.getByText('确认支付').click();
    }
    expect(await answer).toEqual(expected && paytypes[expected]);
  }
});

test('a clerk keeps his other shifts when one is taken back', async ({ phone }) => {
  const names = ['早班', '晚班', '全班', '开会', ''];
  // Each row holds the shifts checked before, the taps, and the shifts answered, which come in the
  // order of `names` and not of the taps. The second row shows that the only shift left can't be
  // taken back.
  for (const [before, taps, after] of [
    ['开会 早班', '开会', '早班'],
    ['开会', '开会', '开会'],
    ['全班', '早班 晚班', '早班 晚班'],
    ['早班 晚班', '全班', '全班'],
    ['早班 晚班', '开会 早班', '早班 开会'],
    ['', '', ''],
  ]) {
    // Every string includes the empty one, so without the first check the nameless shift would
    // start out checked in each row.
    const data = names.map((shiftName, at) => ({
      shiftId: at + 1,
      shiftName,
      checked: shiftName && before.includes(shiftName) ? 'checked' : '',
    }));
    const page = await phone.open('html/trial/openers');
    const answer = page.evaluate(
      (params) => core.VekApiUI.ask({ url: 'html/UI/classes-modal', eventName: 'onClasses', params }),
      { data, user_name: '林静怡' },
    );
    const dialog = await phone.page('html/UI/classes-modal');
    for (const tap of taps.split(' ').filter(Boolean)) await dialog.getByText(tap).click();
    await dialog.getByText('确定').click();
    // A soft expectation lets the remaining rows run after a failure, and the message tells which
    // row it was.
    expect
      .soft((await answer).map(({ shiftName }: { shiftName: string }) => shiftName).join(' '), `${before}: ${taps}`)
      .toBe(after);
  }
});

test('tiles lead to what the user may open with colleagues', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { edition: 'tkw' });
  const open = (menus: string) =>
    page.evaluate((codes) => {
      device.store.set('menus', codes);
      core.VekApiUI.openPopover('html/UI/find_popover', 'find', {}, 0, 0, 'auto', 'auto');
    }, menus);
  // Of these codes only C1CC0083 belongs to this user's kind. C1CC2051 is granted too but listed
  // for another kind, so it gets no tile, while the tile for tasks needs no grant.
  await open('C1CC0001,C1CC0083,C1CC2051');
  const tiles = await phone.page('html/UI/find_popover');
  await expect(tiles.locator('.vek-grid-item-text:visible')).toHaveText(['任务', '问答天地']);
  // The second Tab reaches the second tile, so this also proves that tiles work from the keyboard.
  for (const key of ['Tab', 'Tab', 'Enter']) await phone.top.keyboard.press(key);
  await expect.poll(() => phone.windows()).toContain('question_answer_list');
});
