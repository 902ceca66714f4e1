/*
 * Plays the exchange of points for coupons on the page, against a backoffice whose records the
 * tests change and read directly. The usual path is `memberWith` for the points, `chooseScheme`
 * for the form and `exchange` to submit it; then points, coupons and requests are compared. The
 * sums rest on the scheme's price of 200 points for a coupon.
 */
import type { Frame } from '@playwright/test';
import { pointsRecord } from '../../../backoffice/promotions/points';
import { choose, expect, reply, tapAgain, test, type TestPhone, typeIn } from '../../../tools/testing';

const address = 'html/coupon/exchange';
const booking = 'miraBillsVipService.conversion.AddIntegralVoucher';

/** Finds a member of the clerk's store, and gives her this many points. */
function memberWith({ backoffice: { db } }: TestPhone, points: number) {
  // This is the backoffice's own record and not a copy, so `member.points` later tells what an
  // exchange has left.
  const member = db.members.find(({ storeId, cardNo }) => storeId === '101' && cardNo)!;
  member.points = points;
  return member;
}

/**
 * The count is a text, so that a test can also enter what the box has to correct, such as "00".
 */
async function chooseScheme(phone: TestPhone, page: Frame, scheme: string, count: string) {
  await page.locator('[tap="onSelectScheme"]').click();
  await choose(phone, scheme);
  await page.locator('[name="exchange-num"]').fill(count);
}

async function exchange(phone: TestPhone, page: Frame) {
  await tapAgain(page.getByText('兑换', { exact: true }));
  // The question is shown in the top frame, outside the page, and the exchange goes on only after
  // this answer.
  await phone.top.getByText('确定', { exact: true }).click();
}

test('points become coupons, which the points record and the member know of', async ({ phone }) => {
  const { db } = phone.backoffice;
  const member = memberWith(phone, 1000);
  // Kept so that the check below sees the new coupons alone.
  const before = db.coupons.length;
  const page = await phone.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  await chooseScheme(phone, page, '200积分换20元抵值券', '2');
  await expect(page.locator('.needed')).toHaveText('400');
  await expect(page.locator('.scheme')).toContainText('按有效天数：180');
  await exchange(phone, page);
  await expect(page.getByText('兑换成功')).toBeVisible();
  await expect((await phone.page('base')).getByText('操作成功')).toBeVisible();

  // Two coupons at 200 points cost 400, which leaves 600 of 1000.
  expect(member.points).toBe(600);
  expect(db.coupons.slice(before).map(({ memberId }) => memberId)).toEqual([member.id, member.id]);
  expect(pointsRecord(db, member.id)[0]).toMatchObject({ points: -400 });
  const [{ id }] = db.pointsExchanges;
  // The notice to the member must name the exchange just booked. `op_type` 1 is `messages.notice`,
  // and the list with one entry also proves that it was sent once.
  await expect.poll(() => phone.requests('BC4Y')).toMatchObject([{ exchanhe_id: id, op_type: '1', multiple: '2' }]);

  await page.getByText('继续兑换').click();
  await expect(page.locator('[name="VIP_SCORE"]')).toHaveText('600');
  // The member stays for the next exchange, with her new points, but the scheme has to be chosen
  // again.
  await expect(page.locator('[tap="onSelectScheme"] output')).toHaveText('');

  const record = await phone.open('html/coupon/present', { title: '目前积分', params: { vip_id: member.id } });
  await expect(record.locator('.row').first().locator('.sp-ye-red')).toHaveText('-400');
  const held = await phone.open('html/vip/vip_coupons', { title: '优惠券', params: { vip_id: member.id } });
  await expect(held.getByText(db.coupons.at(-1)!.code)).toBeVisible();
});

test('where the store asks for it, nothing is exchanged before the member has told her code', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Makes the store ask for a code: 1002 is the operation that `isConfirmed` asks the server
  // about.
  db.codedOperations.push({ id: '1002', storeId: '101' });
  const member = memberWith(phone, 1000);
  const page = await phone.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  await chooseScheme(phone, page, '200积分换20元抵值券', '1');
  const given = await phone.opened('html/UI/sms_validation', () => exchange(phone, page));
  await given.getByText('取消').click();
  // Closing the SMS window counts as a refusal, so no booking may have been sent.
  expect(phone.requests(booking)).toEqual([]);

  const sms = await phone.opened('html/UI/sms_validation', () => exchange(phone, page));
  await expect(sms.getByText(/等待/)).toBeVisible();
  await sms.getByPlaceholder('输入验证码').fill(db.smsCodes.get(member.mobile)!);
  // The member has paid with points meanwhile.
  member.points -= 200;
  await sms.getByText('确定').click();
  await expect(page.getByText('兑换成功')).toBeVisible();
  // 1000 less the 200 spent meanwhile and the 200 exchanged: the booking has to start from the
  // present points, not from those on the page.
  expect(member.points).toBe(600);

  // A code is still needed, but there is no number to send it to, so the exchange stops before the
  // SMS window.
  member.mobile = '';
  const again = await phone.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  await chooseScheme(phone, again, '200积分换20元抵值券', '1');
  await exchange(phone, again);
  await phone.expectToast('会员没有手机号，无法发送短信验证，不能兑换');
  // Without an answer whether an SMS code is needed, nothing is exchanged.
  phone.lose('BC85', 'request');
  await exchange(phone, again);
  // The cancelled try, the confirmed one, the one without a mobile number and the lost one. Just
  // the confirmed one led to a booking.
  await expect.poll(() => phone.requests('BC85').length).toBe(4);
  expect(phone.requests(booking)).toHaveLength(1);
});

test('what is missing is asked for, and too few points are refused', async ({ phone }) => {
  const member = memberWith(phone, 300);
  const page = await phone.open(address, { title: '积分换券' });
  const box = page.getByPlaceholder('会员卡号或手机号');
  await typeIn(box, '没有这个人');
  await phone.expectToast('请选择会员或输入有效的会员卡号');
  await typeIn(box, ` ${member.mobile} `);
  await expect(page.locator('[name="VIP_SCORE"]')).toHaveText('300');
  // One request for each of the two texts, although both the enter key and leaving the box can
  // start a search. The spaces around the number must not matter either.
  expect(phone.requests('miraBillsVipService.vip.archives.QueryVipInformation')).toHaveLength(2);

  const confirm = page.getByText('兑换', { exact: true });
  await confirm.click();
  await phone.expectToast('请选择兑换方案！');
  // A count of zero is no count, so the box ends up empty.
  await chooseScheme(phone, page, '200积分换20元抵值券', '00');
  const count = page.locator('[name="exchange-num"]');
  await expect(count).toHaveValue('');
  await tapAgain(confirm);
  await phone.expectToast('请输入兑换张数！');
  // The refused tap puts in 1, which makes the needed points 200.
  await expect(count).toHaveValue('1');
  await expect(page.locator('.needed')).toHaveText('200');
  // Signs, letters and the decimal point are dropped, so "2.5" becomes 25. This last count stays
  // for the exchange below.
  for (const [typed, kept] of Object.entries({ '12a': '12', '0005': '05', '-3': '3', '2.5': '25' })) {
    await count.fill(typed);
    await expect(count).toHaveValue(kept);
  }
  // 25 coupons would cost 5000 points, and she has 300. The refusal keeps the typed count.
  await exchange(phone, page);
  await phone.expectToast('会员积分不足');
  await expect(count).toHaveValue('25');
  expect(member.points).toBe(300);

  // The first step back leads to the search, which still shows the member.
  await phone.back();
  await expect(box).toBeVisible();
  await expect(page.locator('.finder')).toContainText(member.name);
  await page.getByText('下一步').click();
  await expect(page.locator('[tap="onSelectScheme"] output')).toHaveText('');
  await phone.back();
  await page.getByLabel('清空').click();
  await expect(page.locator('.finder')).not.toContainText(member.name);
  await expect(page.getByText('下一步')).toBeHidden();
});

test('an exchange without an answer leads to the coupons that she holds, and the next one asks first', async ({ phone }) => {
  const member = memberWith(phone, 1000);
  const page = await phone.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  await chooseScheme(phone, page, '200积分换20元抵值券', '1');
  // The booking is made and only its answer gets lost, so the page must read the points anew and
  // show 800.
  phone.lose(booking, 'answer');
  await exchange(phone, page);
  await reply(phone, /兑换可能已经完成/, '取消');
  await expect(page.locator('[name="VIP_SCORE"]')).toHaveText('800');

  // The question also comes when the page is opened anew.
  const later = await phone.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  await chooseScheme(phone, later, '200积分换20元抵值券', '1');
  await exchange(phone, later);
  await reply(phone, '仍要再提交一次吗', '取消');
  // Declining the question books nothing; agreeing to it below takes another 200.
  expect(member.points).toBe(800);
  await exchange(phone, later);
  await reply(phone, '仍要再提交一次吗');
  await expect(later.getByText('兑换成功')).toBeVisible();
  expect(member.points).toBe(600);
});

test('who serves a member after a colleague sees the points that are left', async ({ phone, colleague }) => {
  const member = memberWith(phone, 200);
  const open = (one: TestPhone) => one.open(address, { title: '积分换券', params: { vipListData: member.cardNo } });
  // Both pages are open before either exchange, so each shows 200 points, enough for one coupon.
  const [mine, theirs] = [await open(phone), await open(colleague)];
  await chooseScheme(phone, mine, '200积分换20元抵值券', '1');
  await chooseScheme(colleague, theirs, '200积分换20元抵值券', '1');
  await exchange(colleague, theirs);
  await expect(theirs.getByText('兑换成功')).toBeVisible();
  await exchange(phone, mine);
  await phone.expectToast('会员积分不足');
  // The refusal makes the page read the points again, while the form keeps its count.
  await expect(mine.locator('[name="VIP_SCORE"]')).toHaveText('0');
  expect(member.points).toBe(0);
  await expect(mine.locator('[name="exchange-num"]')).toHaveValue('1');
});
