/*
 * Drives lists through loading, scrolling, searching, sorting, switching tabs, pulling down and
 * failing, and compares the rows on the screen with the requests that were sent. Some tests open
 * the members page, whose list asks for numbered pages of 20, and others make a list of their own
 * in the kit page. The answers are functions that run at each request, so a test changes what the
 * service says by changing a variable or an array they read. Requests are recorded in order, and a
 * check of the whole record also shows that nothing was asked needlessly.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { expect, reply, test, typeIn } from '../../../tools/testing';

const service = 'MiraBrelService.Vip.QueryVipListService';
const scrollDown = (page: Frame) => page.evaluate(() => window.scrollTo(0, document.body.scrollHeight));
/**
 * Counts only the open tab's rows, because the panes of other tabs keep theirs in the page.
 */
const rows = (page: Frame) => page.locator('.vektabcontent.active .row');

test('a list loads on as it is scrolled, and a tap gets the row’s own record', async ({ phone }) => {
  const members = phone.backoffice.db.members;
  // Cuts the sample data to 45, which makes pages of 20, 20 and 5. There must be at least that
  // many members, or `members[44]` below would be undefined.
  members.length = 45;
  // The tags must show as text. If the name were put in as markup, the tap on the literal text
  // below would find nothing.
  members[44].name = '<b>末位</b>';
  phone.answer(service, (ask) => ask.page(members.map((member) => ({ vip_id: member.id, vip_name: member.name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  // Typed but not searched for, so the third page must still be asked for without a name.
  // Otherwise the last request below would be "3还没搜" and not "3".
  await page.getByPlaceholder('姓名').fill('还没搜');
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(45);
  await rows(page).last().getByText('<b>末位</b> <您好>').click();
  await expect(page.locator('#opened')).toHaveText(`${members[44].id} <b>末位</b>`);
  expect(phone.requests(service).map((query) => query.pageindex + query.check_name)).toEqual(['1', '2', '3']);
});

test('only the answer to the latest search and order is drawn', async ({ phone }) => {
  // Holds the open requests: calling an entry lets its answer go. The key is the searched name or,
  // without one, the order column.
  const waiting: Record<string, () => void> = {};
  phone.answer(service, async (ask) => {
    const name = ask.text('check_name') || ask.text('order_column');
    await new Promise<void>((resolve) => (waiting[name] = resolve));
    return { data: [{ vip_id: name, vip_name: name }], total: 1 };
  });
  const page = await phone.open('html/trial/members');
  await expect.poll(() => Object.keys(waiting)).toEqual(['2']);
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await typeIn(page.getByPlaceholder('姓名'), '林');
  // `Object.keys` lists number-like keys first, in rising order, and then the others. That is also
  // the order of asking here, but wouldn't be if the sort went from 3 to 2.
  await expect.poll(() => Object.keys(waiting)).toEqual(['2', '3', '林']);
  // The newest answer goes first and the two outdated ones follow, which would overwrite it if the
  // list drew whatever came last.
  for (const name of ['林', '2', '3']) waiting[name]();
  await expect(rows(page)).toHaveText(/^\s*林\s/);
  // The right row shows already. The wait lets a late answer do its damage before the second look.
  await page.waitForTimeout(100);
  await expect(rows(page)).toHaveText(/^\s*林\s/);
});

test('each tab keeps its list, and loads anew when the filters have changed meanwhile', async ({ phone }) => {
  const page = await phone.open('html/trial/members');
  const asked = () => phone.requests(service).map((query) => `${query.select_type}/${query.order_column}`);
  await expect(rows(page)).toHaveCount(20);
  await page.getByText('新会员').click();
  await expect.poll(asked).toEqual(['/2', '1/2']);
  await page.getByText('全部').click();
  // Nothing has changed since this tab was loaded, so its rows are there at once. The next check
  // of the requests shows that "/2" wasn't asked a second time.
  await expect(rows(page)).toHaveCount(20);
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  // Only the open tab asks with the new order. The other one does so when it is opened again, as
  // its choices then differ from those it was loaded with.
  await expect.poll(asked).toEqual(['/2', '1/2', '/3']);
  await page.getByText('新会员').click();
  await expect.poll(asked).toEqual(['/2', '1/2', '/3', '1/3']);

  await phone.pull();
  await expect.poll(asked).toEqual(['/2', '1/2', '/3', '1/3', '1/3']);
});

test('a failure says why and can be tried again, on the first page and further down', async ({ phone }) => {
  let isBroken = true;
  phone.answer(service, (ask) => {
    if (isBroken) throw new Refusal('会员库维护中');
    return ask.page(Array.from({ length: 30 }, (_, at) => ({ vip_id: at, vip_name: `会员${at}` })));
  });
  const page = await phone.open('html/trial/members');
  await expect(page.locator('.nodata.failed')).toContainText('会员库维护中');
  isBroken = false;
  await page.getByRole('button', { name: '重试' }).click();
  await expect(rows(page)).toHaveCount(20);
  isBroken = true;
  await scrollDown(page);
  // Further down the reason stands below the rows that are already there, not in their place as on
  // the first page.
  await expect(page.locator('.load-more')).toContainText('会员库维护中');
  isBroken = false;
  await page.getByRole('button', { name: '重试' }).click();
  await expect(rows(page)).toHaveCount(30);
  await expect(page.locator('.load-more')).toHaveCount(0);

  phone.answer(service, (ask) => ask.page([]));
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await expect(page.locator('.vektabcontent.active .nodata')).toHaveText('暂无数据');
});

test('a list that is pulled down without a network keeps its rows', async ({ phone }) => {
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await phone.network('lost');
  await phone.pull();
  await expect(phone.top.getByText('网络异常')).toBeVisible();
  await expect(rows(page)).toHaveCount(20);
});

test('a pane that is opened late asks with the choices of that moment', async ({ phone }) => {
  phone.answer('trial.Rows', () => []);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    // The list is made while its place is hidden, and the order is changed before it shows. The
    // single request at the end proves that it didn't ask while hidden.
    core.$('.list').addClass('dn');
    kit.list({ service: 'trial.Rows', query: ({ sort }) => sort });
  });
  await page.locator('.order-item', { hasText: '日期' }).click();
  await page.evaluate(() => void core.$('.list').removeClass('dn'));
  await expect.poll(() => phone.requests('trial.Rows')).toEqual([{ by: 'day', raise: '1' }]);
});

test('a list that is made again takes the place of the former', async ({ phone }) => {
  phone.answer('trial.Rows', (ask) => [{ name: ask.text('name') + ask.text('by') }]);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    for (const name of ['旧', '新']) kit.list({ service: 'trial.Rows', query: ({ sort }) => ({ name, by: sort.by }) });
  });
  await expect(page.locator('.row')).toHaveText(['新sum']);
  await page.locator('.order-item', { hasText: '日期' }).click();
  await expect(page.locator('.row')).toHaveText(['新day']);
  // Two requests come from making the two lists and one from the tap. If the former list still
  // followed the controls, there would be a fourth.
  expect(phone.requests('trial.Rows')).toHaveLength(3);
});

test('a list without a total goes on past a null row, and after its last row was drawn anew', async ({ phone }) => {
  // The null counts as one of the 40 entries of the first page, though only 39 rows are drawn. The
  // next page must begin at 40: from 39 one row would come twice, and the count would be 45
  // instead of 44.
  const all = Array.from({ length: 45 }, (_, at) => (at === 3 ? null : { name: at }));
  phone.answer('trial.Rows', (ask) => all.slice(ask.number('from')).slice(0, 40));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    const made = kit.list({
      service: 'trial.Rows',
      pageSize: 40,
      query: ({ start }) => ({ from: start }),
      // Replaces the element of the last row as soon as a page is drawn. Loading on must still
      // work when the new element is scrolled to.
      loaded: ({ rows: records }) => made.update(records.at(-1)!, { name: '已读' }),
    });
  });
  await expect(page.locator('.row')).toHaveCount(39);
  await scrollDown(page);
  await page.locator('.row').last().scrollIntoViewIfNeeded();
  await expect(page.locator('.row')).toHaveCount(44);
});

test('who has scrolled down keeps her place when the list is asked for anew', async ({ phone }) => {
  const names = Array.from({ length: 60 }, (_, at) => `会员${at}`);
  phone.answer(service, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  // Row 22 is on the second page, so its place is kept only if both pages are there again when the
  // new rows are drawn.
  await rows(page).nth(22).scrollIntoViewIfNeeded();
  const place = () => rows(page).nth(22).boundingBox();
  const before = await place();

  names[22] = '改名了';
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect(rows(page).nth(22)).toContainText('改名了');
  await expect(rows(page)).toHaveCount(40);
  expect(await place()).toEqual(before);
  expect(phone.requests(service).map(({ pageindex }) => pageindex)).toEqual(['1', '2', '1', '2']);
});

test('a list that is asked for anew keeps the place of who scrolls on meanwhile', async ({ phone }) => {
  const names = Array.from({ length: 60 }, (_, at) => `会员${at}`);
  phone.answer(service, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  let isFirst = true;
  // Holds back the answer to the refresh, while later requests get the usual one. Its long names
  // make the rows taller, which would push down what the user is looking at if the list didn't
  // scroll along.
  const release = phone.hold(
    service,
    () => isFirst,
    (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: `新${name} ${'长'.repeat(99)}` }))),
  );
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect.poll(() => phone.requests(service).length).toBe(2);
  // Only now that the refresh has been sent may the flag change, or that request would not be
  // held.
  isFirst = false;
  for (const count of [40, 60]) {
    await scrollDown(page);
    await expect(rows(page)).toHaveCount(count);
  }
  const place = () => rows(page).last().boundingBox();
  const before = await place();
  release();
  await expect(rows(page).first()).toContainText('新会员0');
  await expect(rows(page)).toHaveCount(60);
  // With 0 digits the place may differ by less than half a pixel.
  expect((await place())!.y).toBeCloseTo(before!.y, 0);
});

test('of a long list only what is near the screen is read anew, and the rest when it is scrolled to', async ({ phone }) => {
  const names = Array.from({ length: 200 }, (_, at) => `会员${at}`);
  phone.answer(service, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: name }))));
  const page = await phone.open('html/trial/members');
  for (let count = 20; count <= 200; count += 20) {
    await expect(rows(page)).toHaveCount(count);
    await scrollDown(page);
  }
  const asked = () => phone.requests(service).map(({ pageindex }) => Number(pageindex));
  expect(asked()).toHaveLength(10);

  // Every later row moves up by one, so a page that is read anew no longer meets the former rows
  // at its edges. The list must end with 199 rows, none lost or doubled.
  names.splice(0, 1);
  names[60] = '改名了';
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect(rows(page).last()).toContainText('会员199');
  await expect(rows(page)).toHaveCount(199);
  // Leaves out the ten requests of the first loading. The rest are sorted, so the order in which
  // pages 1 and 10 are asked for doesn't matter.
  expect(
    asked()
      .slice(10)
      .sort((one, other) => one - other),
  ).toEqual([1, 10]);
  // Row 60 is the first of page 4, which wasn't read by the refresh and still has its former name
  // until it is scrolled to.
  await rows(page).nth(60).scrollIntoViewIfNeeded();
  await expect(rows(page).nth(60)).toContainText('改名了');
  // Twelve requests were sent before this scroll, so at most three more may follow. Reading all
  // ten pages anew would have made 20.
  expect(asked().length).toBeLessThan(16);
  const shown = await page.evaluate(() => core.$('.row').toArray().length);
  expect(shown).toBe(199);
});

test('a long list that is empty when it is asked for anew says so once', async ({ phone }) => {
  const members = Array.from({ length: 40 }, (_, at) => ({ vip_id: at, vip_name: `会员${at}` }));
  phone.answer(service, (ask) => ask.page(members));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  members.length = 0;
  await page.evaluate(() => core.Vek.eval('refresh')());
  // Given as an array, the text must match exactly one element. A message for each of the two
  // emptied pages would fail here.
  await expect(page.locator('.vektabcontent.active .nodata')).toHaveText(['暂无数据']);
});

test('a list that ended with a full page goes on when a row has come', async ({ phone }) => {
  const names = Array.from({ length: 20 }, (_, at) => `第${at}行`);
  phone.answer('trial.Rows', (ask) => names.slice(ask.number('start'), ask.number('end')).map((name) => ({ name })));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => void kit.list({ service: 'trial.Rows', query: ({ start, end }) => ({ start, end }) }));
  const drawn = page.locator('.list .row');
  await expect(drawn).toHaveCount(20);
  await scrollDown(page);
  // Without a total, a full page of 20 doesn't tell that it is the last. The list has to ask once
  // more, and ends with the empty answer.
  await expect.poll(() => phone.requests('trial.Rows').length).toBe(2);
  await expect(page.locator('.load-more')).toHaveCount(0);
  names.unshift('新来的');
  await page.evaluate(() => window.scrollTo(0, 0));
  await phone.pull();
  await expect(drawn.first()).toHaveText('新来的');
  // The row from 20 on exists only since the new one came. The list must forget on the pull that
  // it had ended, or it would stay at 20.
  await scrollDown(page);
  await expect(drawn).toHaveCount(21);
});

test('the number above a list follows it down to none', async ({ phone }) => {
  const data = [{ name: 'A' }];
  phone.answer('trial.Rows', () => ({ data, total: data.length }));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(
    () => void kit.list({ service: 'trial.Rows', loaded: ({ total }) => void core.$('#text').text(`共${total}条`) }),
  );
  await expect(page.locator('#text')).toHaveText('共1条');
  // The answer reads this array, so the next reply is empty with total 0. `loaded` must be called
  // for it too, or the text would still say 1.
  data.length = 0;
  await phone.pull();
  await expect(page.locator('#text')).toHaveText('共0条');
});

test('a text that was typed and not searched for waits for the next search', async ({ phone }) => {
  phone.answer(service, () => ({ data: [{ vip_id: 1, vip_name: '林' }], total: 1 }));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(1);
  const box = page.getByPlaceholder('姓名');
  await typeIn(box, '林');
  await box.fill('陈');
  await page.getByText('新会员').click();
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await phone.pull();
  const asked = () => phone.requests(service).map((query) => `${query.select_type}/${query.order_column}/${query.check_name}`);
  // The requests come from opening, searching, changing the tab, sorting and pulling down. The
  // last three still carry 林, though the box says 陈.
  await expect.poll(asked).toEqual(['/2/', '/2/林', '1/2/林', '1/3/林', '1/3/林']);
  await box.press('Enter');
  await expect.poll(asked).toContain('1/3/陈');
  // A text that the page itself puts into the search box also counts.
  await page.evaluate(() => {
    core.$('.ipt').val('扫到');
    core.Vek.eval('sort')('2');
  });
  await expect.poll(() => asked().at(-1)).toBe('1/2/扫到');
});

test('what was entered in a list stays when others read it anew, or when it is pulled down by mistake', async ({ phone }) => {
  phone.answer('trial.Rows', () => [{ name: 'A' }]);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    // The `${name}` stands in a plain string, so it reaches the page's row template as it is and
    // is filled in for each record.
    core.$('#row').html('<div class="row"><textarea aria-label="${name}"></textarea></div>');
    kit.list({ service: 'trial.Rows' });
  });
  // Without `exact` the label would also match any other that contains an "a".
  const field = page.getByLabel('A', { exact: true });
  const refresh = () =>
    page.evaluate(() => core.VekApiUI.sendEvent('kitChange', { id: 1, window: device.page.window, isKnown: false }));
  await expect(field).toBeVisible();
  await refresh();
  // The field is still empty, so the event makes the list ask a second time. Once something is
  // entered, the same event must leave the list alone.
  await expect.poll(() => phone.requests('trial.Rows').length).toBe(2);
  await field.fill('备注');
  await refresh();
  await page.waitForTimeout(100);
  await expect(field).toHaveValue('备注');
  // The pull-down header closes by itself a second after the last answer. The next pull has to come later.
  await page.waitForTimeout(1100);
  await phone.pull();
  await reply(phone, '刷新后会丢失', '取消');
  await expect(field).toHaveValue('备注');
  // Still two: neither the event after typing nor the pull that was cancelled has sent a request.
  expect(phone.requests('trial.Rows')).toHaveLength(2);
  await phone.pull();
  await reply(phone, '刷新后会丢失');
  await expect(field).toHaveValue('');
});
