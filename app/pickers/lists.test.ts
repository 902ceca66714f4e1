/*
 * Puts the pickers that list server rows through the same course: no rows, a refusal, then 3001
 * rows, of which one has no id. The answer of a service is replaced between the steps, so the
 * second page opens on the refusal and its retry finds the rows. A further test compares how two
 * editions write the same sum.
 */
import { Refusal } from '../../backoffice';
import { expect, test } from '../../tools/testing';

/** Each picker that lists what the server has: its page, its service, and the fields of a row's id and name. */
const pickers = [
  ['html/main/choose_clerk_list', 'MiraBrelService.Vip.QueryClerkListService', 'clerk_id', 'clerk_name'],
  ['html/main/choose_user_list', 'MiraBrelService.Common.QueryUserListService', 'user_id', 'user_name'],
  ['html/popover/choose_depot', 'MiraBrelService.drp.background.common.QueryDeportService', 'department_id', 'department_name'],
  ['html/UI/depot_selected_v2', 'MiraBrelService.depot.CheckUserBandingDepotService', 'depot_id', 'depot_name'],
  ['html/UI/depot_selected_v2_company', 'MiraBrelService.depot.CheckUserBandingDealerService', 'dealer_id', 'dealer_name'],
  ['html/shop/vip_list', 'keloBrelService.service.vip.VipHomePageQueryService', 'vip_id', 'vip_name'],
  ['html/main/tmpl_sms', 'MiraBrelService.Message.QueryMessageTemplateService', 'id', 'msg_title'],
];

for (const [address, service, id, name] of pickers) {
  test(`${address} stands no rows, a failure and thousands of rows, and is worked by keys`, async ({ phone }) => {
    const open = () => phone.open(address, { title: '选择' });
    phone.answer(service, (ask) => ask.page([]));
    await expect((await open()).getByText('暂无数据').first()).toBeVisible();

    phone.answer(service, () => {
      throw new Refusal('网络繁忙');
    });
    const page = await open();
    await expect(page.getByText('网络繁忙')).toBeVisible();

    // Ids begin at 0, which must count as an id, while the row that has none must not come first.
    const thousands = Array.from({ length: 3000 }, (_, at) => ({ [id]: at, [name]: `第${at}个` }));
    phone.answer(service, (ask) => ask.page([{ [name]: '没有编号' }, ...thousands]));
    await page.getByText('重试').click();
    const rows = page.locator('.list .row');
    await expect(rows.first()).toContainText('第0个');
    const loaded = await rows.count();
    await rows.last().scrollIntoViewIfNeeded();
    await expect.poll(() => rows.count()).toBeGreaterThan(loaded);
    // Scrolling to the last row adds more, but not the whole list: rows are put into the page in
    // portions.
    expect(await rows.count()).toBeLessThan(thousands.length);

    // The first press takes the focus to row 0, the second to row 1.
    for (const key of ['ArrowDown', 'ArrowDown']) await phone.top.keyboard.press(key);
    await expect(page.locator('.row:focus')).toContainText('第1个');
  });
}

test('what a member has spent is shown to the cent, in one edition in whole yuan', async ({ phone }) => {
  const pages = [
    ['base', 'html/shop/vip_list', 'keloBrelService.service.vip.VipHomePageQueryService', '¥1,611.5'],
    ['vuq', 'html/shop/vip_list_vuq', 'mira-service-mobile/api/mobile/vip/list', '¥1,612'],
  ];
  // The same 1611.5 reads 1,611.5 in one edition and is rounded up to 1,612 in the other.
  for (const [edition, address, service, shown] of pages) {
    phone.answer(service, (ask) => ask.page([{ vip_id: '1', vip_retail_sums: 1611.5 }]));
    await expect((await phone.open(address, { edition })).locator('.row .figure')).toHaveText(shown);
  }
});
