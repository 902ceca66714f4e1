/*
 * Tests the goods picker and the script picker with a clerk's taps, and checks what they send
 * back. `openPicker` puts another page underneath, which listens for the picker's event and
 * outlives the picker, so the answer can still be read after the picker has gone. `takeSize` goes
 * through one round of the size chooser. The requests are checked as well as the answer, because a
 * wrong filter can go unseen on the page.
 */
import type { Frame } from '@playwright/test';
import { expect, tapAgain, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const recommendations = 'keloBrelService.service_plan.RecommendByReturnPlanQueryService';
const favourites = 'com.kelo.app.service.huasu';

/** Opens a picker from another page. That page keeps the answer that the picker sends as `event`. */
async function openPicker(phone: TestPhone, content: string, event: string, params: Record<string, unknown> = {}) {
  const opener = await phone.open('html/trial/openers', { title: '计划' });
  // A member who has bought nothing has all sizes to choose from.
  const { members, bills } = phone.backoffice.db;
  const { id: vip_id } = members.find(({ id, clerkId }) => clerkId === '3001' && !bills.some(({ memberId }) => memberId === id))!;
  // The listener is registered before the picker opens, so that no event can come too early.
  await opener.evaluate((name) => {
    core.VekApiUI.addEventCallback(name, (answer) => Object.assign(window, { answer }));
  }, event);
  const picker = await phone.opened(content, () =>
    opener.evaluate((asked) => core.VekApiUI.openWindow('base', 'picker', asked), { title: '选择', content, vip_id, ...params }),
  );
  // Gives undefined until the event has arrived, which is why the tests poll it.
  return { picker, answer: () => opener.evaluate(() => (window as any).answer) };
}

/** Chooses a size of the first goods, and answers which sizes can't be chosen. */
async function takeSize(phone: TestPhone, picker: Frame, size: string): Promise<string[]> {
  const chooser = await phone.opened('html/UI/choose_plan_clothing', () => tapAgain(picker.getByText('选择').first()));
  // Read before the tap on a size, so the result holds earlier choices and not the one made in
  // this round.
  const taken = await chooser.locator('#size .disabled').allTextContents();
  await chooser.locator('#size').getByText(size, { exact: true }).click();
  await chooser.getByText('加入').click();
  await phone.expectToast('加入成功');
  return taken;
}

test('goods are chosen size by size, and go to the plan when the clerk leaves', async ({ phone }) => {
  const goods = phone.backoffice.db.styleColors.find(({ styleId }) => styleId.endsWith('1'))!;
  const { styleId: style_id, colorId: color_id, versionId: stylever_id } = goods;
  const planned = { style_id, color_id, stylever_id, size_id: '01' };
  const { picker, answer } = await openPicker(phone, 'html/vip/add_shop', 'addShop', { arrayList: [planned] });
  // The spaces and small letters are on purpose: the request checked below must carry the plain
  // `goods.id` again.
  await typeIn(picker.locator('.ipt'), ` ${goods.id.toLowerCase()} `);
  await expect(picker.locator('.row')).toHaveCount(1);

  const [first] = await takeSize(phone, picker, 'M');
  // XS is the size '01' of the line already in the plan. In the next round M is disabled too,
  // because the page sends its own choices along with `arrayList`.
  expect(first).toBe('XS');
  expect(await takeSize(phone, picker, 'L')).toContain('M');

  await picker.getByText('为TA推荐').click();
  // The other tab asks another service but keeps the search text. With no sort chosen, `order_by`
  // falls back to 4 and `order_type` to 1, and both arrive as text.
  await expect
    .poll(() => phone.requests(recommendations).at(-1))
    .toMatchObject({
      styname: goods.id,
      query_type: '0',
      order_by: '4',
      order_type: '1',
      pageindex: '1',
    });
  await phone.back();
  // An array must match in length too, so exactly two lines are handed over, in the order in which
  // they were chosen.
  await expect.poll(answer).toMatchObject({
    list: [
      { size_name: 'M', plansub_nums: 1, plansub_rate: 1, clothing_id: `${style_id}${color_id}03${stylever_id}` },
      { size_name: 'L', style_id, color_id, stycolver_id: goods.id, plansub_sprice: String(goods.tagPrice) },
    ],
  });
});

test('a script that was kept stands among the favourites, and a tap on it answers the plan', async ({ phone }) => {
  const { picker, answer } = await openPicker(phone, 'html/vip/check_service', 'goLis');
  const card = picker.locator('.card').filter({ hasText: '能不能再便宜一点？' });
  // One request is refused, so the first tap fails and the second goes through.
  phone.refuse(`${favourites}.InsetAppHuasuService`, '', 1);
  await card.getByText('收藏').click();
  await phone.expectToast('收藏失败');
  await tapAgain(card.getByText('收藏'));
  await phone.expectToast('收藏成功');

  await picker.getByText('我的收藏').click();
  await expect(card.getByText('取消收藏')).toBeVisible();
  await picker.getByText('筛选').click();
  // A category that the script doesn't belong to empties the list, which shows that tab and
  // category narrow it together. The script's own category then brings it back.
  await picker.getByText('尺码与版型').click();
  await expect(picker.getByText('暂无数据')).toBeVisible();
  await picker.getByText('筛选').click();
  await picker.getByText('价格与活动').click();
  await card.click();
  await expect
    .poll(answer)
    .toMatchObject({ words_question: '能不能再便宜一点？', words_answer: expect.stringContaining('会员价') });
  await expect.poll(() => phone.windows()).not.toContain('picker');
});
