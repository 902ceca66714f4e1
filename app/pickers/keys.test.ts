/*
 * Answers pop-ups with the Tab and Enter keys alone. The table names each pop-up, its parameters,
 * the texts to press and the expected answer, and one test is made per row. The test opens the
 * pop-up from a trial page, presses the texts in order and compares the answer.
 */
import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';

/** Presses Tab until the control with this text has the focus, and then presses the control. */
async function press(page: Frame, text: string): Promise<void> {
  const { keyboard } = page.page();
  await expect(page.getByText(text).locator('visible=true').first()).toBeVisible();
  // Each failed try presses Tab once more, with no pause between, for ten seconds at most.
  await expect(async () => {
    await keyboard.press('Tab');
    // hasFocus is asked too, because activeElement stays set in a frame that has lost the focus.
    expect(
      await page.evaluate(() => document.hasFocus() && document.activeElement!.closest('[tap], button')?.textContent),
    ).toContain(text);
  }).toPass({ intervals: [0], timeout: 10_000 });
  await keyboard.press('Enter');
}

const datas = {
  stylevers: [{ stylever_id: '1', stylever_name: '标准' }],
  colors: [{ color_id: '01', color_name: '米白' }],
  sizes: [
    { size_id: 'S', size_name: '小号' },
    { size_id: 'L', size_name: '大号' },
  ],
};
const paytypes = [
  { PAY_TYPE: 'CASH', PAY_TYPE_NAME: '现金' },
  { PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信' },
];
const shifts = [{ shiftId: 1, shiftName: '早班' }];

// Steps are split at blanks, so the text of a step may hold none. The clothing id S0101L1 is style
// S01, colour 01, size L and version 1 joined; colour and version, of which there is one each,
// need no step.
for (const [url, params, steps, answered] of [
  ['html/UI/choose_clothing_pop', { style_id: 'S01', datas }, '大号 确定', { clothing_id: 'S0101L1', nums: 1 }],
  [
    'html/UI/choose_plan_clothing',
    { style_id: 'S01', stylever_id: '1', datas },
    '大号 加入',
    expect.objectContaining({ size_id: 'L' }),
  ],
  ['html/UI/choose_pay_type', { paytypes }, '付款方式 微信 确认支付', paytypes[1]],
  ['html/UI/classes-modal', { data: shifts }, '早班 确定', shifts],
  ['html/UI/select_ui', { textData: ['外出'] }, '外出 确定', { index: 0, value: '外出', inputVal: '' }],
  ['html/UI/dialog', { date: [{ valueText: '周一' }] }, '周一 确定', { index: 1, value: '周一' }],
  ['html/UI/share_type', {}, '微信好友', 'session'],
  ['html/popover/vip_concern', {}, '打电话', 'phone'],
  [
    'html/main/common_right_slide_filter',
    { items: [{ code: 'sex', name: '性别', items: { 女: '2' } }] },
    '女 确定',
    { sex: '2' },
  ],
] as const) {
  test(`${url} is answered without a finger`, async ({ phone }) => {
    const opener = await phone.open('html/trial/openers');
    const answer = opener.evaluate((question) => core.VekApiUI.ask(question), { url, params } as { url: string });
    const popUp = await phone.page(url);
    for (const step of steps.split(' ')) await press(popUp, step);
    expect(await answer).toEqual(answered);
  });
}
