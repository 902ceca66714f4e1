/*
 * Drives a page with simulated server replies and compares the drawn tiles with fixed texts. The
 * first test holds back the article counts, so it decides which of two overlapping loads ends
 * first; its later steps build on the badges left by the earlier ones. The second test only draws
 * grids.
 */
import { expect, test } from '../../../../tools/testing';

const [articles, forum] = [
  'keloBrelService.service.fashion.QueryFashionUnreadNumService',
  'MiraBrelService.forum.QueryUnReadMsgCountService',
];

test('tiles and their groups show what is unread, also when two loads overlap', async ({ phone }) => {
  let unread = 5;
  const slow: (() => void)[] = [];
  phone.answer(articles, async () => {
    // Built before the wait, so a reply keeps the count from the time of its request: 5 for the
    // first load, 6 for the second.
    const rows = [
      ['SETCTION_ID1', unread],
      ['setction_id2', 2],
      ['SETCTION_ID3', 0],
    ].map(([property_field, unreadnum]) => ({ property_field, unreadnum }));
    await new Promise<void>((resolve) => slow.push(resolve));
    return rows;
  });
  phone.answer(forum, () => 0);
  phone.answer('mira-service-mobile/api/mobile/displaytask/app/display/count', () => [{ TYPE: 3, NUM: 4 }]);
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => {
    const menus = ['C1CC0002', 'C1CC0001', 'C1CC0055', 'C1CC0103', 'C1CC4028'];
    core.Menu._allmenus_ = { C1CC0002: { groupId: '7' }, C1CC0001: { groupId: '7' } } as any;
    // The first tile has a group but no `menu_id`, so it shows its group's sum: 6 + 2 = 8.
    const items = [{ itemText: '学习', groupId: '7' }, ...menus.map((menu_id) => ({ itemText: menu_id, attr: { menu_id } }))];
    core
      .$('<div class="menu-group"><div class="menu-group-items"></div></div>')
      .appendTo(document.body)
      .children()
      .html(core.getVekGrideHtml({ items }));
    // Not returned, as `evaluate` would then wait for a load that the test has yet to release.
    void core.getUserUnReadCount();
  });
  await expect.poll(() => slow.length).toBe(1);
  unread = 6;
  await page.evaluate(() => void core.getUserUnReadCount());
  await expect.poll(() => slow.length).toBe(2);
  slow[1]();
  const badges = () => page.locator('.menu-num').allTextContents();
  await expect.poll(badges).toEqual(['8', '6', '2', '', '4', '']);
  slow[0]();
  // The badges match already, so a poll would pass at once; the pause gives the outdated reply
  // time to arrive.
  await page.waitForTimeout(100);
  expect(await badges()).toEqual(['8', '6', '2', '', '4', '']);

  // The badges must stay after a failed request, but disappear when the user changes to another store.
  phone.refuse(articles);
  await page.evaluate(() => core.getUserUnReadCount());
  expect(await badges()).toEqual(['8', '6', '2', '', '4', '']);
  // The articles are still refused, so no new counts replace the old ones. The 4 comes from
  // another service, which still answers.
  await page.evaluate(() => {
    core.VekApi.getLoginUser({ ...core.VekApi.getLoginUser(), DEPARTID: '102' });
    return core.getUserUnReadCount();
  });
  expect(await badges()).toEqual(['', '', '', '', '4', '']);
});

test('a grid fills its last row, and shows texts as texts', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const grid = await page.evaluate(() => {
    const items = Array.from({ length: 7 }, (_, at) => ({ itemText: `<b>${at}`, iconClass: 'icon-x', attr: { op: `"${at}` } }));
    const draw = (col: unknown) => core.$('<div>').html(core.getVekGrideHtml({ items, col: col as number, tap: 'open' }));
    const three = draw(3);
    return {
      counts: [1, '4', 6, 'x', 5].map((col) => draw(col).find('.vek-grid-item').length),
      lastRow: three.find('.lastrow').length,
      empty: three.find('[enabled="false"]').length,
      first: ['op', 'tap'].map((name) => three.find('.vek-grid-item').attr(name)),
      text: three.find('.vek-grid-item-text').first().text(),
      given: items.length,
    };
  });
  // Seven items take 8 places in 4 columns and 10 in 5; for 1, 6 and 'x' there are 9, as with 3.
  // `given` shows that the caller's array isn't extended.
  expect(grid).toEqual({ counts: [9, 8, 9, 9, 10], lastRow: 3, empty: 2, first: ['"0', 'open'], text: '<b>0', given: 7 });
});
