/*
 * Checks the services for stores and users as pages call them: defaults for omitted arguments,
 * refused input, choices made in other windows, and a broad round of calls to the back office.
 * Calls run inside the page, while requests, windows and stored data are compared outside it.
 * Where a choice needs a second window, the test sends the event that would report it.
 */
import { expect, test } from '../../../../tools/testing';

test('without more words a question about stores means the user’s own, today', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const storeId = await page.evaluate(() => core.userInfo!.DEPARTID);
  const [store, none] = await page.evaluate(async () => {
    const { getDepotInfo, getUserShifts, getDepotShifts } = core.Brel;
    // The arguments are told apart by what they hold: a lone date belongs to the user's own store,
    // a store may come before the date, and a callback alone leaves both to the defaults.
    void getUserShifts('2024-05-01', () => {});
    void getUserShifts('S9', '2024-05-02');
    void getUserShifts(() => {});
    void getDepotShifts('');
    return [await getDepotInfo(), await getDepotInfo('no such store')];
  });
  expect(store).toMatchObject({ department_id: storeId });
  expect(none).toBeUndefined();
  await expect(phone.top.getByText('店铺不存在')).toBeVisible();
  // Today is taken from the page itself, so both sides of the comparison use the same clock.
  const today = await page.evaluate(() => core.GetDateStr(0));
  const asked = phone.requests('keloOaBrelService.appservice.VQQueryDepotDayUserShiftService');
  expect(asked.map(({ depotId, date }) => [depotId, date])).toEqual([
    [storeId, '2024-05-01'],
    ['S9', '2024-05-02'],
    [storeId, today],
  ]);
});

test('a store becomes a favourite, and lists of nothing are lists', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { user: 'office' });
  const store = phone.backoffice.db.stores[0];
  const mark = (id: string, status: string) =>
    page.evaluate((args) => core.Brel.depot.updateCollection(args[0], args[1]), [id, status]);
  // The calls run one after another, since each is awaited within the list. Only the first is
  // valid: the second has no store, and the third has a status other than 0 or 1.
  expect([await mark(store.id, '0'), await mark('', '0'), await mark(store.id, '2')]).toEqual([true, false, false]);
  expect(store.favouriteOf).toHaveLength(1);
  await expect(phone.top.getByText('状态值只能为0、1')).toBeVisible();
  // The two invalid calls are refused before anything is sent, so a single request remains.
  expect(phone.requests('MiraBrelService.depot.UpdateDepotCollectionStatusService')).toHaveLength(1);

  phone.answer('MiraBrelService.Vip.QueryCardTypeService', () => '');
  expect(await page.evaluate(() => core.Brel.getCardTypeList({ dealer_ids: '' }))).toEqual([]);
  // An empty filter is left out of the request instead of being sent as "".
  expect(phone.requests('MiraBrelService.Vip.QueryCardTypeService')[0]).not.toHaveProperty('dealer_ids');
  // `depotId` and `depot_id` count as the same field, as do `vip_ID` and `Vip_Id`. The later
  // spelling and its value stay, here 3 and 4.
  const params = await page.evaluate(() =>
    core.Brel.getServiceParams({ depotId: 1, vip_ID: 2, depot_id: 3, Vip_Id: 4 }, '', '', true),
  );
  expect(params).toEqual({ depot_id: 3, Vip_Id: 4 });
});

test('the page keeps the store filter that was chosen, and the ticks of a running choice', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // This promise must not be awaited yet: it resolves only after the event that is sent further
  // down.
  const stores = page.evaluate(
    () =>
      new Promise((resolve) => {
        void core.Brel.chooseDepotV2({ single: '1', eventName: 'onStores' }, (filter, names) =>
          resolve([filter, names, core.VekApiUI._d_depot_filter]),
        );
      }),
  );
  // The choice has to be open before its result is sent.
  await expect.poll(() => phone.windows()).toContain('depot_selected_v2');
  await page.evaluate(() =>
    core.VekApiUI.sendEvent('onStores', { depot_ids: '1', depot_names: '湖滨店', depot_user_ids: 'HZ01' }),
  );
  // The ids form the filter, which the page also keeps in `_d_depot_filter`; names and user ids
  // come separately as the second argument.
  expect(await stores).toEqual([{ depot_ids: '1' }, { depot_names: '湖滨店', depot_user_ids: 'HZ01' }, { depot_ids: '1' }]);

  const ticks = await page.evaluate(async () => {
    const sums: number[] = [];
    void core.Brel.chooseUser({
      multi: '1',
      choose_key: 'Guests',
      onSingleUserChoose: (_: unknown, all: unknown[]) => sums.push(all.length),
    });
    // User 1 is ticked twice but counted once, and user 2 is removed again, so the sizes are 1, 2,
    // 2, 1.
    for (const [user_id, checked] of [
      ['1', true],
      ['2', true],
      ['1', true],
      ['2', false],
    ] as const) {
      core.VekApiUI.sendEvent('onSingleUserChooseChanged', { user_id, checked });
    }
    // Leaves the events time to arrive before the sums and the kept list are read.
    await new Promise((resolve) => setTimeout(resolve, 100));
    // The ticks are kept under "choose" followed by the `choose_key`, here "chooseGuests".
    return [sums, core.VekApi.data('chooseGuests').map((user: any) => user.user_id)];
  });
  expect(ticks).toEqual([[1, 2, 2, 1], ['1']]);
});

test('the back office answers whatever a page asks about stores and users', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { user: 'manager' });
  const answers = await page.evaluate(async () => {
    const { checkDepot, user, ...stores } = core.Brel;
    const { USERID } = core.userInfo!;
    const results = await Promise.all([
      checkDepot.getHistory(),
      checkDepot.getDepotCheckPlans(),
      checkDepot.getDepotQuestionItems(),
      stores.getDepotListV2(),
      stores.getDepotCompany(),
      stores.getVipListV2({ pageindex: 1, pagesize: 3 }),
      user.queryUserList({ department_id: '101' }),
      user.checkFcUser({ user_id: USERID }),
      user.updateClerkLeaveV2({ clerk_id: USERID, type: '1' }),
    ]);
    const lists = await Promise.all([
      stores.getDepotManageType(),
      stores.getCardTypeList(),
      stores.getDepotShifts(),
      stores.getUserShifts(),
      core.getUserMenus(),
    ]);
    // Each result is reduced to true or false, so that the comparison needs no knowledge of the
    // data. The last entry is the exception: it is the value that `vipConcern` returns.
    return [
      ...results.map(({ success, data }) => success && (data?.data ?? data) !== undefined),
      ...lists.map((list) => Boolean(list && list.length)),
      (await stores.date.getMonthRange())?.is_fiscal === '1',
      Boolean((await user.getUserExtendInfos()).GRADE_NAME),
      await user.vipConcern((await stores.getVipListV2()).data[0].vip_id, '-1'),
    ];
  });
  // Dropping every true leaves just the "0" of `vipConcern`. A call that failed or a list that
  // came back empty would add a false here.
  expect(answers.filter((answer) => answer !== true)).toEqual(['0']);
});
