/*
 * Tests the collecting of points from the search for a member to her new balance. The cases are
 * using up an offer, two clerks claiming the same last use, a refused claim and one whose answer
 * is lost. Each compares what the page shows with what the back office holds.
 */
import { pointsRecord } from '../../../backoffice/promotions/points';
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';

/**
 * The order of scheme, member and store must match the address that the page builds, or the
 * prepared failures below would not meet its requests.
 */
const generate = (scheme: string, member: string) =>
  `mira-service-bills/api/bills/vip/vipintegralgetactivity/generate/${scheme}/${member}/101`;

test('a member fetches points until no claim is left', async ({ phone }) => {
  const { db } = phone.backoffice;
  const member = db.members.find(({ id, storeId }) => storeId === '101' && !id.endsWith('1'))!;
  const points = member.points;
  // Two uses make the loop below see 1 and then 0 left.
  db.claimSchemes.find(({ name }) => name === '到店签到礼')!.times = 2;
  const finder = await phone.open('html/score/vip_index', { title: '积分领取' });
  await typeIn(finder.getByPlaceholder('手机号、卡号或姓名'), member.mobile);
  const page = await phone.opened('html/score/vip_receive', () => finder.getByText(member.name).click());
  const row = page.locator('.row', { hasText: '到店签到礼' });
  for (const left of ['1', '0']) {
    await tapAgain(row.getByText('领取'));
    await phone.expectToast('积分领取成功');
    await expect(row.locator('.left')).toHaveText(left);
  }
  await expect(row.getByText('领取')).toHaveClass(/disabled/);
  // Two claims of 10 points make 20. The balance is shown with thousands separators, hence the
  // formatting.
  await expect(page.locator('[name="VIP_SCORE"]')).toHaveText((points + 20).toLocaleString('en-US'));
  expect(pointsRecord(db, member.id).slice(0, 2)).toMatchObject([{ points: 10 }, { points: 10 }]);

  // A newly opened page reads the count from the server, whereas the first page lowered its own
  // count after each claim.
  const again = await phone.open('html/score/vip_receive', { title: '积分领取', params: { vip_id: member.id } });
  await expect(again.locator('.row', { hasText: '到店签到礼' }).locator('.left')).toHaveText('0');
  const endless = again.locator('.row', { hasText: '旧衣回收环保积分' });
  // An offer without an end shows one date alone, with no " ~ " after it.
  await expect(endless.locator('.row-line').first()).toHaveText(/^\d{4}-\d\d-\d\d$/);
});

test('the last points, which a colleague has just fetched for the member, are not fetched twice', async ({
  phone,
  colleague,
}) => {
  const { db } = phone.backoffice;
  const { id: vip_id, points } = db.members.find(({ id, storeId }) => storeId === '101' && !id.endsWith('1'))!;
  db.claimSchemes.find(({ name }) => name === '到店签到礼')!.times = 1;
  // Both pages are opened before either claims, so each still shows one use left.
  const [mine, theirs] = await Promise.all(
    [phone, colleague].map((one) => one.open('html/score/vip_receive', { title: '积分领取', params: { vip_id } })),
  );
  const rowOf = (page: typeof mine) => page!.locator('.row', { hasText: '到店签到礼' });
  await rowOf(mine).getByText('领取').waitFor();
  // The double tap must count as one claim. Together with the refused one, the balance may rise by
  // just 10.
  await rowOf(theirs).getByText('领取').dblclick();
  await colleague.expectToast('积分领取成功');
  await rowOf(mine).getByText('领取').click();
  await phone.expectToast('领取失败：领取次数已用完');
  // The refusal has to correct the row too, although this page still believed that one use was
  // left.
  await expect(rowOf(mine).getByText('领取')).toHaveClass(/disabled/);
  expect(db.members.find(({ id }) => id === vip_id)!.points).toBe(points + 10);
});

test('a claim that fails says why, and one whose answer was lost shows what it has done', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id: vip_id, points } = db.members.find(({ id, storeId }) => storeId === '101' && !id.endsWith('1'))!;
  const page = await phone.open('html/score/vip_receive', { title: '积分领取', params: { vip_id } });
  const row = page.locator('.row', { hasText: '到店签到礼' });
  // The reason carries the prefix "Bills:", which the page must cut off. A refused claim leaves
  // the count at 3.
  phone.refuse(generate('9101', vip_id), 'Bills:今日已领取', 1);
  await row.getByText('领取').click();
  await phone.expectToast('领取失败：今日已领取');
  await expect(row.locator('.left')).toHaveText('3');

  // The claim is booked and only its answer is lost, so the page must come to show 2 uses left and
  // 10 points more.
  phone.lose(generate('9101', vip_id), 'answer');
  await tapAgain(row.getByText('领取'));
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(row.locator('.left')).toHaveText('2');
  await expect(page.locator('[name="VIP_SCORE"]')).toHaveText((points + 10).toLocaleString('en-US'));
  await tapAgain(row.getByText('领取'));
  // After an unclear claim the next one needs a confirmation. Here it is given, so a second claim
  // is booked and 1 use is left.
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('积分领取成功');
  await expect(row.locator('.left')).toHaveText('1');

  // For an id that belongs to nobody, the page reports that the member couldn't be read.
  const nobody = await phone.launch('html/score/vip_receive', { title: '积分领取', params: { vip_id: '1' } });
  expect(nobody).toBeTruthy();
  await phone.expectToast('获取会员信息失败');
});
