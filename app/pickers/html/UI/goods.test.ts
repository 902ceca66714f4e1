/*
 * Drives the pop-ups for choosing goods the way an opener does: a page asks, the test taps in the
 * pop-up that appears, and the answer is compared at the end. The answers show how a `clothing_id`
 * is put together: style S01, colour 02, size L and version 2 give S0102L2.
 */
import { expect, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const sizes = ['S', 'M', 'L'].map((size_id) => ({ size_id, size_name: size_id }));
const colors = [
  { color_id: '01', color_name: '米白' },
  { color_id: '02', color_name: '<b>黑色</b>' },
];
/**
 * The two versions spell the key of their id differently; the ids ending in 1 and in 2 below prove
 * that both spellings are read.
 */
const stylevers = [
  { STYLEVER_ID: '1', stylever_name: '标准' },
  { stylever_id: '2', stylever_name: '加长' },
];

async function ask(phone: TestPhone, url: string, eventName: string, params: object) {
  const page = await phone.open('html/trial/openers');
  // Not awaited, because it settles only once the pop-up has answered. It is returned inside an
  // object, since an async function would otherwise wait for it and the test could never tap.
  const answer = page.evaluate((question) => core.VekApiUI.ask(question), { url, eventName, params });
  return { answer, popUp: await phone.page(url) };
}

const askSku = (phone: TestPhone, options: object = {}) =>
  ask(phone, 'html/UI/choose_clothing_pop', 'choose_clothing', {
    style_id: 'S01',
    datas: { stylevers, colors, sizes },
    ...options,
  });

test('a SKU is put together from a version, then a colour, then a size', async ({ phone }) => {
  // A quantity below one is raised: -2 is answered as 1.
  const first = await askSku(phone, { num: -2 });
  await first.popUp.getByText('确定').click();
  expect(await first.answer).toEqual({ clothing_id: 'S0101S1', nums: 1 });

  const { answer, popUp } = await askSku(phone, { num: 3 });
  // Each row is a tap and the three entries checked after it. A new version puts colour and size
  // back to their first entries, a new colour only the size. The tags in a colour's name have to
  // appear as plain text.
  for (const [text, chosen] of [
    ['<b>黑色</b>', '标准 <b>黑色</b> S'],
    ['L', '标准 <b>黑色</b> L'],
    ['加长', '加长 米白 S'],
    ['M', '加长 米白 M'],
    ['<b>黑色</b>', '加长 <b>黑色</b> S'],
    ['L', '加长 <b>黑色</b> L'],
  ]) {
    await popUp.getByText(text, { exact: true }).click();
    await expect(popUp.locator('.checked')).toHaveText(chosen.split(' '));
  }
  const quantity = popUp.getByLabel('数量');
  await expect(quantity).toHaveValue('3');
  await quantity.fill('2');
  // From 2, three taps stop at 1 instead of reaching -1; two more then give the 3 that is
  // answered.
  for (const _ of [1, 2, 3]) await popUp.getByLabel('减少').click();
  await expect(quantity).toHaveValue('1');
  for (const _ of [1, 2]) await popUp.getByLabel('增加').click();
  await popUp.getByText('确定').click();
  expect(await answer).toEqual({ clothing_id: 'S0102L2', nums: 3 });
});

test('without goods to choose from the pop-up says so and goes', async ({ phone }) => {
  const { answer } = await askSku(phone, { datas: { stylevers, colors, sizes: [] } });
  await expect(phone.top.getByText('加载商品尺码信息失败')).toBeVisible();
  expect(await answer).toBeUndefined();
});

test('a plan takes no goods twice', async ({ phone }) => {
  const taken = { style_id: 'S01', stylever_id: '1', color_id: '01', size_id: 'S' };
  // Of these, S is taken in the first colour and M in the second. L is taken only in version 2, so
  // it stays free for version 1, which is asked for here.
  const isList = [taken, { ...taken, color_id: '02', size_id: 'M' }, { ...taken, stylever_id: '2', size_id: 'L' }];
  const { answer, popUp } = await ask(phone, 'html/UI/choose_plan_clothing', 'choose_plan_clothing', {
    style_id: 'S01',
    stylever_id: '1',
    datas: { colors, sizes, isList },
  });
  await expect(popUp.getByText('加入')).toBeDisabled();
  await popUp.getByText('S', { exact: true }).click();
  await expect(popUp.getByText('加入')).toBeDisabled();
  await popUp.getByText('M', { exact: true }).click();
  await expect(popUp.getByText('加入')).toBeEnabled();
  await popUp.getByText('黑色').click();
  await expect(popUp.locator('#size .checked')).toHaveText('S');
  await expect(popUp.locator('#size .disabled')).toHaveText('M');
  await popUp.getByText('L', { exact: true }).click();
  await popUp.getByText('加入').click();
  expect(await answer).toEqual({
    clothing_id: 'S0102L1',
    colorName: '<b>黑色</b>',
    selectSizeName: 'L',
    color_id: '02',
    size_id: 'L',
  });
});
