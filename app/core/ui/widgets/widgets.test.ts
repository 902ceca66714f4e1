/*
 * Drives the widgets on pages of an emulated phone and checks what the user would see or what the
 * callbacks hear. The tests open their page afresh, and several replace its markup with their own.
 * Callbacks push short texts to a list `heard`, which `core.definePage` makes known to the page; a
 * later `core.Vek.eval('heard')` reads it, and `splice(0)` empties it, so that the next step
 * compares just its own entries. Pickers open as pages of their own: the call that opens one is
 * started without `await`, the test works the picker, and then it awaits the answer.
 */
import { expect, test } from '../../../../tools/testing';

const address = 'html/trial/widgets';

test('a tab strip takes over what the page has laid out, and tells taps and new choices apart', async ({ phone }) => {
  const page = await phone.open(address);
  const told = await page.evaluate(() => {
    const heard: string[] = [];
    // The page brings a row with one tab and one pane, but no strip around the row. `createVekTab`
    // has to wrap the row and make the other four tabs, so `onCreateTab` is heard for four of the
    // five names.
    core.$('#tabBar').html(`
      <div class="vektabs"><div class="vektab"></div></div>
      <div class="vektabcontents"><div class="vektabcontent"><p>页面的列表</p><div id="inner"></div></div></div>`);
    const names = ['<b>待办</b>', '已办', '第三个很长的名字', '第四个很长的名字', '第五个很长的名字'];
    // This strip is made first, so that its elements already stand in the pane when the outer
    // strip looks for its own. Without the filter in `layOut` the outer call would take the inner
    // strip for its own.
    core
      .$('#inner')
      .createVekTab({ tabs: [{ name: '内一' }, { name: '内二' }], onTabClick: (_, __, { name }) => heard.push(name!) });
    core.$('#tabBar').createVekTab({
      tabs: names.map((name, index) => ({ name, attr: { index } })),
      onCreateTab: (_, { name }) => heard.push(`new ${name}`),
      // The first pane also contains the names of the inner tabs; five characters are just its
      // paragraph.
      onTabClick: (tab, pane) => heard.push(`tap ${tab.getAttribute('index')} ${pane.textContent!.trim().slice(0, 5)}`),
      onTabSelected: (_, __, { name }) => heard.push(`chosen ${name}`),
    });
    // The page gets the same array that the callbacks fill. The `splice(0)` after it empties this
    // array in place, so the entries from the setup don't turn up again in the next check.
    core.definePage({ heard });
    return heard.splice(0);
  });
  expect(told).toEqual([
    '内一',
    'new 已办',
    'new 第三个很长的名字',
    'new 第四个很长的名字',
    'new 第五个很长的名字',
    'tap 0 页面的列表',
    'chosen <b>待办</b>',
  ]);

  // This tab is already chosen, so the tap is told but no new choice. The name has its tags as
  // visible text, because `fill` sets it with `.text()`.
  await page.getByText('<b>待办</b>').click();
  await page.getByText('内二').click();
  await page.locator('#tabBar [index="0"]').press('Tab');
  await page.locator('#tabBar [index="4"]').press('Enter');
  // The key Tab chose nothing, and the tap on the inner strip wasn't heard by the outer one. The
  // text after "tap 4 " is empty because the fifth pane was made without content.
  expect(await page.evaluate(() => core.Vek.eval('heard'))).toEqual([
    'tap 0 页面的列表',
    '内二',
    'tap 4 ',
    'chosen 第五个很长的名字',
  ]);
  await expect(page.getByText('第五个很长的名字')).toBeInViewport({ ratio: 1 });
  await expect(page.getByText('页面的列表')).toBeHidden();

  // No record has `isActive`, so the class `active` stays on the fifth tab and the strip clicks
  // that one instead of the first. The old tabs are reused and get just new names.
  await page.evaluate(() => core.$('#tabBar').createVekTab({ tabs: [1, 2, 3, 4, 5].map((count) => ({ name: `待办${count}` })) }));
  await expect(page.locator('#tabBar .active').first()).toHaveText('待办5');
  await page.getByText('待办5').press('ArrowLeft');
  // The path goes from the strip to its row to the tab. The tabs of the inner strip lie deeper and
  // don't match, although one of them is active too.
  const chosen = page.locator('#tabBar > * > * > .vektab.active');
  await expect(chosen).toHaveText('待办4');
  // A tab and its pane get the same `tab_id`, the time plus their index, so equal values prove
  // that the right pane is shown.
  await expect(page.locator('#tabBar > * > .vektabcontent.active')).toHaveAttribute(
    'tab_id',
    (await chosen.getAttribute('tab_id'))!,
  );

  // Two records are marked, and `trigger('click')` runs through both in order: tab 0, then tab 2,
  // which stays chosen. The `left` in the callback's record counts from the first tab, hence 0 for
  // the first and more for the other.
  const marked = await page.evaluate(() => {
    const names: unknown[] = [];
    const tabs = [true, false, true, false, false].map((isActive, index) => ({ name: `页${index}`, isActive }));
    core.$('#tabBar').createVekTab({ tabs, onTabClick: (_, __, { name, left }) => names.push([name, left > 0]) });
    return names;
  });
  expect(marked).toEqual([
    ['页0', false],
    ['页2', true],
  ]);
});

test('a chosen date is written by what was asked for', async ({ phone }) => {
  const page = await phone.open(address);
  const input = page.locator('#birthday');
  // Every case starts from 31 May 2024. In the last one the month changes to February, which has
  // no 31st, so the day becomes the last of the month: the 29th, as 2024 is a leap year. The case
  // with an empty date and just a year is filled up with 1 January.
  const cases = [
    [{ type: 'date' }, '2024-05-31'],
    [{ type: 'date', format: 'yyyy年M月d日' }, '2024年5月31日'],
    [{ type: 'datetime' }, '2024-05-31 08:30'],
    [{ type: 'date_day' }, '05-31'],
    [{ type: 'year', date: '', year: 2023 }, '2023-01-01'],
    [{ type: 'year_mon', month: 2 }, '2024-02-29'],
  ] as const;
  for (const [options, text] of cases) {
    // Not awaited here: the promise is fulfilled after the picker has been confirmed, so waiting
    // now would block the test for good.
    const chosen = input.evaluate((element, given) => {
      element.setAttribute('val', '2024-05-31 08:30');
      return core.$(element).showDateChoose(given);
    }, options);
    const picker = await phone.page('html/UI/datechoose_pop');
    if ('month' in options) await picker.getByText('02月').click();
    // A tapped text moves to the middle smoothly and is marked when it gets there. Confirming
    // earlier could still take the former month.
    if ('month' in options) await expect(picker.locator('[aria-selected=true]').last()).toHaveText('02月');
    await picker.getByText('确定').click();
    expect(await chosen).toMatchObject({ date: text });
    await expect(input).toHaveValue(text);
    // The next pass looks for a picker with the same address and could get hold of this one while
    // it is closing.
    await expect.poll(() => phone.top.frames().some((frame) => frame.url().includes('datechoose_pop'))).toBe(false);
  }
});

test('a region is asked for level by level, and the next question begins with it', async ({ phone }) => {
  const page = await phone.open(address);
  await page.locator('#region').click();
  let picker = await phone.page('html/UI/region_pop');
  const wheel = (index: number) => picker.locator('.wheel').nth(index);
  await expect(wheel(0).locator('[aria-selected=true]')).toHaveText('北京市');
  await picker.getByText('确定').click();
  await expect(page.locator('#region')).toHaveText('北京市东城区');

  await expect.poll(() => phone.top.frames().some((frame) => frame.url().includes('region_pop'))).toBe(false);
  // Two columns ask for the province and the city, so the answer has an empty district and its
  // address ends with the city.
  const pair = page
    .locator('#region')
    .evaluate((element) => core.$(element).showAddressSelect({ province: '广东省', city: '深圳市', layout: { col: 2 } }));
  picker = await phone.page('html/UI/region_pop');
  await expect(wheel(1).locator('[aria-selected=true]')).toHaveText('深圳市');
  await wheel(1).press('ArrowDown');
  // Waits for the wheel to come to rest on the next city before the choice is confirmed.
  await expect(wheel(1).locator('[aria-selected=true]')).toHaveText('珠海市');
  await picker.getByText('确定').click();
  expect(await pair).toMatchObject({ province: '广东省', city: '珠海市', district: '', address: '广东省珠海市' });
});

test('photos beyond the limit are hidden behind a hint', async ({ phone }) => {
  const page = await phone.open(address);
  // The expected values are the column class, the number of photos in view and the hint. With 12
  // photos and no limit given, 9 stay and the hint says 12 - 9 = 3; the limit '4' counts as a
  // number and leaves 8. Four photos stand in two columns and stay in view, even with a limit of
  // 2.
  const cases = [
    [{ count: 12 }, ['col3', 9, '+3']],
    [{ count: 12, col: 4, hidelimit: false }, ['col4', 12, '']],
    [{ count: 12, limit: '4' }, ['col3', 4, '+8']],
    [{ count: 4, limit: 2 }, ['col2', 4, '']],
    [{ count: 1 }, ['col1', 1, '']],
    [{ count: 0 }, ['col3', 0, '']],
  ] as const;
  for (const [options, wanted] of cases) {
    expect(
      await page.evaluate(({ count, ...given }) => {
        // Photos may be given as a path or as an object with `img`. Those with odd indexes have a
        // path that would end the attribute and open a tag if it were put into the markup
        // unescaped.
        const photoes = Array.from({ length: count }, (_, index) => (index % 2 ? { img: '"><b>.jpg' } : 'a.jpg'));
        const grid = core.$('<div class="photoes dn">').photoBrowser({ photoes, ...given });
        if (count > 1 && grid.find('img').eq(1).attr('loadsrc') !== '"><b>.jpg') throw new Error('a path became markup');
        // The column class is second in the attribute just because `dn` has been taken away; if it
        // stayed, it would be found here instead.
        return [grid.attr('class')!.split(' ')[1], grid.children('.photo:not(.dn)').length, grid.find('.more-hint').text()];
      }, options),
    ).toEqual(wanted);
  }
});

test('fixed columns stay side by side while the table scrolls; sums are rounded as their parts', async ({ phone }) => {
  const page = await phone.open(address);
  // Adds another page of rows, one of which is higher than its fixed cells.
  await page.evaluate(() => {
    const rows = core.createRows(core.$('#coupon').html().replace('table-row"', 'table-row" tap="open"'), [{ rank: 5 }]);
    core.$('.table-main .table-body').append(rows).children().first().children().eq(2).css('height', 70);
    // Comes after the rows are added and one cell is made higher, since the columns are measured
    // from what stands in the table now.
    core.$('.table-main-con').initeFixtable();
    core.definePage({ open: ({ rank }: { rank: number }) => (document.title = `rank ${rank}`) });
  });
  const tops = (table: string) =>
    page.locator(`${table} .table-row`).evaluateAll((rows) => rows.map((row) => row.getBoundingClientRect().y));
  // Equal lists mean the same number of rows at the same heights, so the higher cell has stretched
  // its row in the fixed part too.
  expect(await tops('.fixed-table-left')).toEqual(await tops('.table-main'));
  await page.locator('.fixed-table-right').getByText('5').click();
  expect(await page.title()).toBe('rank 5');

  const parts = ['.fixed-table-left', '.table-main', '.fixed-table-right'];
  const cells = parts.map((table) => page.locator(`${table} .table-body .table-row:first-child > :visible`));
  // One list for the three parts, from left to right: the boxes 0 and 1 are the fixed cells on the
  // left, 2 is the first that scrolls, and 7 is fixed on the right. After scrolling by 150 the
  // first two stay, box 2 moves 150 to the left, and box 7 still ends at the edge of the 375
  // pixels wide screen.
  const boxes = async () =>
    (
      await Promise.all(cells.map((some) => some.evaluateAll((all) => all.map((cell) => cell.getBoundingClientRect().toJSON()))))
    ).flat();
  const before = await boxes();
  await page.locator('.table-main-con').evaluate((area) => void (area.scrollLeft = 150));
  const after = await boxes();
  expect(after.slice(0, 2)).toEqual(before.slice(0, 2));
  expect(after[2].x).toBe(before[2].x - 150);
  expect(after[7].x + after[7].width).toBeCloseTo(375, 0);

  const sums = await page.evaluate(() => {
    let sum = {};
    // The page has already drawn this table, and with the attribute in place `getSumTableHtml`
    // would return at once without calling back.
    core.$('.sum-table').removeAttr('_sumtable');
    core.VekApiUI.getSumTableHtml(
      {
        el: '.sum-table',
        attrs: ['code'],
        cols: [{ code: 'code' }, { code: 'a' }, { code: 'b', isSum: false }, { code: 'c' }],
        datas: [
          { CODE: '007', A: 1.234, b: 3, c: 0 },
          { CODE: '<i>', A: '2.346', b: 4, c: '' },
        ],
      },
      (table) => (sum = table.sum),
    );
    return sum;
  });
  // The parts are rounded first: 1.234 gives 1.23 and '2.346' gives 2.35, together 3.58. In column
  // `c` the empty text is no number and is passed over, which leaves 0. The records' `CODE` and
  // `A` are found although the columns are written in small letters.
  expect(sums).toMatchObject({ a: 3.58, c: 0 });
  // The texts of a row's cells run together: '007', '1.23', '3' and '0' make the first row. The
  // number 007 keeps its zeros, and the sum row is empty at `b`, which has `isSum: false`.
  await expect(page.locator('.sum-table-list > *')).toHaveText(['0071.2330', '<i>2.354', '合计3.580']);
  await expect(page.locator('.sum-table-list-item').first()).toHaveAttribute('code', '007');
});

test('a sum table takes the page’s own rows, and is drawn until it has some', async ({ phone }) => {
  const page = await phone.open(address);
  const drawn = await page.evaluate(() => {
    core.$(document.body).html(`<div id="box"><div class="sum-table"></div></div>
      <template id="sum-table-head-tmpl"><div class="sum-table-head">自己的表头</div></template>`);
    const draw = (datas?: object[], cols: any[] = [{ CODE: 'size', SUMTEXT: '共' }, { code: 'count' }]) => {
      try {
        core.VekApiUI.getSumTableHtml({ el: '#box', cols, datas });
      } catch (error) {
        return (error as Error).message;
      }
      return `${core.$('#box').text()} ${core.$('.sum-table').attr('state')}`;
    };
    // The order matters. The first call throws before it draws, for want of a `code`. The second
    // finds no records, shows the hint and leaves `_sumtable` unset, so that the third can still
    // draw. The third sets it, and therefore the fourth changes nothing and size S remains.
    return [draw([], [{ colText: '尺码' }]), draw(), draw([{ size: 'S', Count: 2 }]), draw([{ size: 'M', count: 9 }])];
  });
  expect(drawn).toEqual(['code不能为空', '自己的表头暂无数据 undefined', '自己的表头S2共2 1', '自己的表头S2共2 1']);
});

test('the mouse and the keyboard work the widgets, with a thousand rows too', async ({ phone }) => {
  const page = await phone.open(address, { params: { rows: 1000 } });
  const pull = async (selector: string, by: number) => {
    // The mouse works with positions on the screen, so the element must be in view before its box
    // is measured.
    await page
      .locator(selector)
      .first()
      .evaluate((element) => element.scrollIntoView({ block: 'center' }));
    const { y, height } = (await page.locator(selector).first().boundingBox())!;
    await phone.top.mouse.move(250, y + height / 2);
    await phone.top.mouse.down();
    await phone.top.mouse.move(250 + by, y + height / 2, { steps: 4 });
    await phone.top.mouse.up();
  };
  const scrolled = (selector: string) => page.locator(selector).evaluate((area) => area.scrollLeft);
  const tab = page.locator('.vektab.active');

  await pull('.vektabscon', -60);
  expect(await scrolled('.vektabscon')).toBe(60);
  await expect(tab, 'a pull chose a tab').toHaveText('待完成');
  // The same distance that merely scrolled the strip counts as a swipe on the panes and chooses
  // the next tab; the right arrow then does the same.
  await pull('.vektabcontents', -60);
  await expect(tab).toHaveText('已完成');
  await page.locator('.vektabcontents').press('ArrowRight');
  await expect(tab).toHaveText('已过期');

  // Items in view are told apart by their `tabindex` of 0. After the pull these are 5 to 8, the
  // arrow key turns the page to 9 to 12, and the second of them is number 10.
  const inView = page.locator('#pager [tabindex="0"]');
  await pull('#pager', -60);
  await expect(inView).toHaveText(['5 期', '6 期', '7 期', '8 期']);
  await page.locator('#pager').press('ArrowRight');
  await inView.nth(1).press('Enter');
  await expect(page.locator('#pager .current')).toHaveText('10 期');
  await expect(page.locator('#later')).toBeInViewport({ ratio: 1 });

  await pull('.fixed-table-left .table-body .table-row', -80);
  expect(await scrolled('.table-main-con')).toBe(80);
  await page.locator('.table-main-con').press('ArrowLeft');
  // The arrow key scrolls smoothly, so the position is asked for until it has changed.
  await expect.poll(() => scrolled('.table-main-con')).toBeLessThan(80);
  await expect(page.locator('.sum-table-sumrow')).toHaveText('合计501500199449250');

  const asked = page.evaluate(() =>
    core.VekApiUI.showBottomChooseMenuPop({ items: [{ name: 'at', items: [...Array(1000).keys()].map(String) }] }),
  );
  const picker = await phone.page('html/UI/choose_select_pop');
  await picker.locator('.wheel').hover();
  const { x, y, height } = (await picker.locator('.wheel').boundingBox())!;
  await phone.top.mouse.down();
  // The pointer starts in the middle of the wheel, so this pulls it up by 88 pixels. The wheel
  // rounds `scrollTop / height` to an index: with rows of 44 pixels, 88 / 44 = 2.
  await phone.top.mouse.move(x + 100, y + height / 2 - 88, { steps: 4 });
  await phone.top.mouse.up();
  await expect(picker.locator('[aria-selected=true]')).toHaveText('2');
  await picker.getByText('确定').click();
  expect(await asked).toEqual({ at: '2' });
});

test('what is hidden is measured as a block, and slides one way at a time', async ({ phone }) => {
  const page = await phone.open(address);
  const seen = await page.evaluate(async () => {
    // With `fx.off` set, jQuery jumps to the end of each animation, and there would be no running
    // slide to interrupt.
    core.$.fx.off = false;
    core.$(document.body).html('<div style="width:200px"><div id="box" class="dn"><div style="height:80px"></div></div></div>');
    const box = core.$('#box');
    const steps: unknown[] = [box._width(), box._height(), box.is(':visible')];
    // The second call finds the box already opening and is dropped together with its callback, so
    // 'twice' is missing from the result.
    await box
      .slideDown(50, () => steps.push('down'))
      .slideDown(50, () => steps.push('twice'))
      .promise();
    steps.push(box[0].offsetHeight, box.data('state'));
    // The slide down ends the slide up, which would take 50 seconds. The callback of the
    // interrupted slide is still called, and the box ends at its full height.
    await box
      .slideUp(50_000, () => steps.push('up'))
      .slideDown(20)
      .promise();
    steps.push(box[0].offsetHeight);
    await box.slideUp(20).promise();
    return [...steps, box.is(':visible')];
  });
  expect(seen).toEqual([200, 80, false, 'down', 80, '0', 'up', 80, false]);
});

test('a swipe tells its direction and is no tap; a slip of the finger is', async ({ phone }) => {
  const page = await phone.open(address);
  await page.evaluate(() => {
    const heard: string[] = [];
    core.definePage({ heard, tapped: () => heard.push('tap') });
    const say = (text: string) => () => void heard.push(text);
    core
      .$(document.body)
      .html(
        '<div id="area" style="height:200px;background:#ddd"><p tap="tapped" style="padding:80px">商品</p></div><div style="height:2000px">',
      );
    core.$('#area').myGesture({ onStart: say('start'), onEnd: say('end'), onLeft: say('left'), onRight: say('right') });
  });
  const heard = () => page.evaluate(() => core.Vek.eval('heard').splice(0));
  const box = (await page.locator('#area').boundingBox())!;
  const [x, y] = [box.x + 180, box.y + 100];
  // 60 pixels are a swipe, and no tap follows. With 5 pixels `direction()` gives undefined, so
  // just start and end are told and the click goes through as a tap.
  for (const [dx, wanted] of [
    [-60, ['start', 'end', 'left']],
    [60, ['start', 'end', 'right']],
    [5, ['start', 'end', 'tap']],
  ] as const) {
    await phone.top.mouse.move(x, y);
    await phone.top.mouse.down();
    await phone.top.mouse.move(x + dx, y, { steps: 3 });
    await phone.top.mouse.up();
    expect(await heard()).toEqual(wanted);
  }

  // Touches are sent through the browser's own protocol, because the browser scrolls the page for
  // them as it does for a finger, which it wouldn't do for the mouse.
  const finger = await phone.top.context().newCDPSession(phone.top);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: [number, number]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: at ? [{ x: at[0], y: at[1] }] : [] });
  // The steps are repeated four times: (-100, 12) is a swipe to the left, (8, -100) a movement
  // upwards. For the latter the browser scrolls and cancels the pointer, so `onEnd` is called but
  // no direction.
  for (const [dx, dy, wanted] of [
    [-25, 3, ['start', 'end', 'left']],
    [2, -25, ['start', 'end']],
  ] as const) {
    await touch('touchStart', [x, y]);
    for (const step of [1, 2, 3, 4]) await touch('touchMove', [x + step * dx, y + step * dy]);
    await touch('touchEnd');
    // Polls the length without emptying the list. With `splice(0)` in the poll, entries that came
    // in too early would be lost.
    await expect.poll(async () => await page.evaluate(() => core.Vek.eval('heard').length)).toBe(wanted.length);
    expect(await heard()).toEqual(wanted);
  }
  expect(await page.evaluate(() => document.scrollingElement!.scrollTop)).toBeGreaterThan(0);

  // The next gesture of the element keeps the page from scrolling, and the former one no longer reacts.
  await page.evaluate(async () => {
    // A touch can't keep the page from scrolling while it is still moving.
    for (let top = -1; top !== scrollY; await new Promise((resolve) => setTimeout(resolve, 150))) top = scrollY;
    // An element keeps the gesture it has, so without this the new options below would be ignored.
    core.$('#area').data('myGesture').destroy();
    // The page has scrolled by now; the fixed position puts the area back under the touches at the
    // same coordinates.
    core.$('#area').css({ position: 'fixed', top: 0, width: '100%' });
    core.$('#area').myGesture({ onMove: () => false, onEnd: ({ type }) => core.Vek.eval('heard').push(type) });
  });
  await page.locator('#area').hover();
  await touch('touchStart', [x, y]);
  for (const step of [1, 2, 3]) await touch('touchMove', [x, y - step * 25]);
  await touch('touchEnd');
  // `onMove` returns false, so `hold` prevents the scrolling and the touch ends with 'pointerup'.
  // If the browser had scrolled, the type would be 'pointercancel'. Entries of the former gesture
  // would show here as well.
  await expect.poll(() => page.evaluate(() => core.Vek.eval('heard'))).toEqual(['pointerup']);
});

test('a pager shows whole items and brings the neighbours of a chosen one into view', async ({ phone }) => {
  const page = await phone.open(address);
  const start = (options: object) =>
    page.evaluate((given) => {
      // Items of 100 pixels in a pager of 250: two fit as a whole, and the third is cut off.
      const items = [0, 1, 2, 3, 4].map((index) => `<b style="width:100px">项${index}</b>`).join('');
      core.$('#pager').replaceWith(`<div id="pager" style="width:250px"><div>${items}</div></div>`);
      core.definePage({ pager: core.$('#pager').vekPage({ duration: 0, ...given }) });
    }, options);
  const act = async (name: string) => {
    await page.evaluate((called) => core.Vek.eval('pager')[called](), name);
    return inView();
  };
  const inView = () =>
    page.evaluate(async () => {
      // Waits for two frames, so that what the pager has put off until the next frame is done
      // before anything is measured.
      await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
      const [left, right] = [document.querySelector('#pager')!.getBoundingClientRect()].flatMap((box) => [box.left, box.right]);
      return core
        .$('#pager b')
        .toArray()
        .filter((item) => {
          const box = item.getBoundingClientRect();
          return box.left >= left && box.right <= right;
        })
        .map((item) => (item.classList.contains('current') ? '*' : '') + item.textContent!.slice(1))
        .join(' ');
    });

  await start({});
  // From 2 and 3 a whole page further would leave one item, so the pager stops at 3 and 4 and
  // stays there. The star is gone because turning pages doesn't change the current item, which is
  // still 0.
  expect([await inView(), await act('nextPage'), await act('nextPage'), await act('nextPage')]).toEqual([
    '*0 1',
    '2 3',
    '3 4',
    '3 4',
  ]);
  await page.getByText('项4').click();
  expect(await inView()).toBe('3 *4');
  await page.getByText('项3').click();
  expect(await inView()).toBe('2 *3');
  // Now single items are chosen. The current one keeps a neighbour on both sides where it can, and
  // the last step back from 0 goes round to 4 because of `loop`.
  await start({ isPageChange: false, showNum: 3, loop: true });
  expect([
    await act('nextItem'),
    await act('nextItem'),
    await act('preItem'),
    await act('preItem'),
    await act('preItem'),
  ]).toEqual(['0 *1 2', '1 *2 3', '0 *1 2', '*0 1 2', '2 3 *4']);
  // The current item 4 is among those removed, so `init` has to fall back to the one that is left.
  // Returning the length keeps `evaluate` from having to hand over a jQuery object.
  await page.evaluate(() => core.$('#pager b').slice(1).remove().length);
  expect(await act('init')).toBe('*0');
  // The clones also copy the class `current`, and `init` must leave it on the first item alone.
  await page.evaluate(
    () => void core.$('#pager > div').append(core.$('#pager b').clone().text('项1'), core.$('#pager b').clone().text('项2')),
  );
  expect(await act('init')).toBe('*0 1 2');
});

test('scrolling is told at both ends, and a floating button goes where it is dragged', async ({ phone }) => {
  const page = await phone.open(address);
  const scroll = (to: number) =>
    page.evaluate(
      (top) =>
        new Promise((resolve) => {
          core.$('#area').scrollTop(top);
          setTimeout(() => resolve(core.Vek.eval('heard').splice(0)), 50);
        }),
      to,
    );
  await page.evaluate(() => {
    const heard: string[] = [];
    core.definePage({ heard, add: () => heard.push('tap') });
    core.$(document.body).html(`<div id="area" style="height:200px;overflow:auto"><div style="height:1200px"></div></div>
      <button id="add" tap="add" style="position:fixed;right:10px;bottom:10px;width:60px;height:60px">+</button>`);
    core.VekApiUI.onWindowScroll({ onTop: () => heard.push('old') }, '#area');
    core.VekApiUI.onWindowScroll({ onTop: () => heard.push('top'), onBottom: () => heard.push('bottom') }, '#area');
    core.VekApiUI.setTouchMove('#add');
  });
  // The area can scroll by 1200 - 200 = 1000. The bottom is told at 960 but not yet at 940, the
  // top at 15 but not at 30. The first step to 10 is silent, since the area hadn't left the top.
  // 'old' is missing because the second call replaced the first.
  expect([await scroll(10), await scroll(940), await scroll(960), await scroll(30), await scroll(15)]).toEqual([
    [],
    [],
    ['bottom'],
    [],
    ['top'],
  ]);
  await page.evaluate(() => core.VekApiUI.scrollToBottom('#area'));
  expect(await page.evaluate(() => core.$('#area').scrollTop())).toBe(1000);

  const button = page.locator('#add');
  const drag = async (dx: number, dy: number) => {
    const { x, y } = (await button.boundingBox())!;
    await phone.top.mouse.move(x + 30, y + 30);
    await phone.top.mouse.down();
    await phone.top.mouse.move(x + 30 + dx, y + 30 + dy, { steps: 4 });
    await phone.top.mouse.up();
    const moved = (await button.boundingBox())!;
    return [moved.x - x, moved.y - y];
  };
  expect(await drag(-100, -200)).toEqual([-100, -200]);
  // The button began 10 pixels from the right edge and was moved 100 to the left, so 110 remain of
  // the 500.
  expect(await drag(500, 0)).toEqual([110, 0]);
  // This takes it from 315 to 25, near enough to the left edge to be drawn to 0.
  await drag(-290, 0);
  expect((await button.boundingBox())!.x).toBe(0);
  // The one entry comes from `scrollToBottom`; none of the three drags was taken for a tap.
  expect(await page.evaluate(() => core.Vek.eval('heard').splice(0))).toEqual(['bottom']);
  await button.click();
  expect(await page.evaluate(() => core.Vek.eval('heard'))).toEqual(['tap']);

  // The pull-down header also closes if the callback has sent no request.
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        device.events.refreshed = resolve;
        device.events.onPullToRefresh = (pulled) => (pulled(), () => {});
        core.VekApiUI.onHeaderRefresh(() => {});
      }),
  );
});

test('a chart takes the place of the one of its name and follows its element', async ({ phone }) => {
  const page = await phone.open(address);
  const drawn = await page.evaluate(async () => {
    const told: string[] = [];
    core.definePage({ onCreateEchartObj: (_: unknown, name: string) => told.push(name) });
    const { createEchartObj, disPoseEchartObj } = core.VekApiUI;
    const option = { xAxis: { data: ['一', '二'] }, yAxis: {}, series: [{ type: 'line', data: [1, 2] }] };
    // Both are started together under one name, so the second has to displace the first even
    // though neither call was awaited before the other began.
    const [first, second] = await Promise.all([
      createEchartObj('sales', '#chart', option),
      createEchartObj('sales', '#pie', option),
    ]);
    core.$('#pie').width(200);
    // Gives the chart time to notice the new width of its element.
    await new Promise((resolve) => setTimeout(resolve, 100));
    // Read before `disPoseEchartObj()`, which without a name also disposes of the second chart.
    const state = [first!.isDisposed(), Boolean(second!.isDisposed()), second!.getWidth()];
    disPoseEchartObj();
    return [...state, second!.isDisposed(), told.slice(-2)];
  });
  expect(drawn).toEqual([true, false, 200, true, ['sales', 'sales']]);
});
