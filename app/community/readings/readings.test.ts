/*
 * Checks the list of shares and the list of their readers, from the requests they send to the
 * windows they open. The first test follows one sold photo show through all the pages; the other
 * two replace the server's answers to reach rare cases.
 */
import { day } from '../../../backoffice/server/days';
import { expect, test, typeIn } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';

const topic = 'keloBrelService.service.shareRecord';
const shares = `${topic}.QueryInfoShareListByContentService`;
const people = `${topic}.QueryInfoShareReadPeopleListService`;
const history = `${topic}.QueryInfoShareReadPeopleItemHistoryService`;

for (const place of ['shop', 'presale'])
  test(`a clerk sees who has read what she shared (${place})`, async ({ phone }) => {
    const { db } = phone.backoffice;
    // Starts from a deal of this clerk that came from a photo show, then looks up its buyer and
    // the show, so that a reader who is a member is certain to be found.
    const sold = db.deals.find(({ clerkId, photoShowId }) => clerkId === '3001' && photoShowId)!;
    const buyer = db.members.find(({ id }) => id === db.bills.find((bill) => bill.id === sold.id)!.memberId)!;
    const show = db.photoShows.find(({ id }) => id === sold.photoShowId)!;
    // The new text is set before the page opens, and the search for 卖出 below relies on it to leave
    // a single row.
    show.text = '这一件已经卖出';

    const page = await phone.open(`html/${place}/shop_share_history`, { title: '分享阅读记录' });
    await expect(page.locator('.common-date-types .common-tab')).toHaveText(['今日', '本周', '本月', '不限', '']);
    await expect(page.locator('.list .row').first()).toBeVisible();
    // The page starts with today, so both dates are the same day.
    expect(phone.requests(shares)).toEqual([
      { pageindex: '1', pagesize: '10', depot_id: '101', query_search: '', beg_date: day(), end_date: day(), clerk_id: '3001' },
    ]);
    await page.getByText('不限').click();
    await expect(page.locator('.date-types-txt')).toHaveText('不限 ~ 至今');
    await typeIn(page.locator('.ipt'), '卖出');
    await expect(page.locator('.list .row')).toHaveCount(1);
    expect(phone.requests(shares).at(-1)).toMatchObject({ query_search: '卖出', beg_date: '', end_date: '' });
    const photoShow = await phone.opened('html/user/photoshow', () => page.getByText('查看美照').click());
    await expect(photoShow.getByText('这一件已经卖出')).toBeVisible();
    await phone.back();

    const readers = await phone.opened(`html/${place}/shop_share_details`, () => page.locator('.list .row').click());
    await typeIn(readers.locator('.ipt'), buyer.mobile);
    const reader = readers.locator('.reader', { hasText: buyer.name });
    await expect(readers.locator('.reader')).toHaveCount(1);
    await reader.locator('.row-title').click();
    await expect(reader.locator('.reads .fact').first()).toBeVisible();
    const detail = await phone.opened('html/vip/index', () => reader.getByText('会员详情').click());
    expect(await detail.evaluate(() => device.page.params)).toMatchObject({ vip_id: buyer.id, isShowBtns: false });
  });

// The history is refused, then empty, then filled. It has to be requested again until there is
// something to show, and no longer after that.
test('what a reader did is asked for until it is known, and who is no member has no detail', async ({ phone }) => {
  // The fields are in capitals here although the page asks for them in small letters; the name
  // must be found all the same.
  phone.answer(people, () => [{ OPEN_ID: 'wx_1', VIP_ID: '', NICK_NAME: '晚风' }]);
  phone.refuse(history, '系统繁忙', 1);
  const params = { content_id: '850001', clerk_id: '3001' };
  const page = await phone.open('html/shop/shop_share_details', { title: '分享阅读记录', params });
  const row = page.locator('.reader > .row');
  await expect(row).toContainText('晚风');
  await expect(page.getByText('会员详情')).toBeHidden();
  await row.click();
  await expect(page.getByText('系统繁忙')).toBeVisible();
  phone.answer(history, () => []);
  await page.getByText('重试').click();
  await expect(page.locator('.reads').getByText('暂无数据')).toBeVisible();
  phone.answer(history, () => [{ READ_DATE: '2026-01-05 10:00:00' }]);
  // The panel is open at the start, so an even number of taps leaves it open for the check that
  // follows.
  for (let taps = 0; taps < 4; taps++) await tapAgain(row);
  await expect(page.locator('.reads')).toContainText('2026-01-05 10:00:00');
  // One refused, one empty after the retry, and one at the first of the four taps. The other three
  // taps find the history known and send nothing.
  expect(phone.requests(history)).toHaveLength(3);
});

test('only a photo show can be opened from the list', async ({ phone }) => {
  // The types are numbers here, and 0 must still be recognised as a photo show.
  phone.answer(shares, () => [
    { content_id: '1', content_type: 2, content: '文章' },
    { content_id: '2', content_type: 0, content: '美照' },
  ]);
  const page = await phone.open('html/shop/shop_share_history', { title: '分享阅读记录' });
  await expect(page.locator('.list .row')).toHaveCount(2);
  await expect(page.getByText('查看美照')).toHaveCount(1);
});
