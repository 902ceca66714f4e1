/*
 * Drives pages of the app on a simulated phone and checks both what the page shows and what
 * reaches the back office behind it. A test first sets the stage through `phone`: it changes
 * records in `backoffice.db`, replaces a service's answer, or logs in as another user. It then
 * opens a page and taps in it or calls `core` inside it. Code given to `page.evaluate` runs in the
 * page, so values from the test must be passed as arguments.
 */
import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('a goods row unfolds into its stock once, and a size goes from there to the bill', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 3)!;
  const sku = db.skus.find(({ id }) => id === skuId)!;
  const sizes = db.skus.filter(({ styleColorId }) => styleColorId === sku.styleColorId);
  // A stock record's id is the store's id followed by the SKU's. The sizes get a free piece in
  // store 101 because one of them goes on the bill below.
  for (const { id } of sizes)
    Object.assign(
      db.stock.find((row) => row.id === `101${id}`)!,
      { free: 1, onHand: 2 },
    );
  // The figures follow the index, so a row can be told by its numbers. `REQ_NUM` is text for the
  // first two sizes and undefined from the third on, which tests how the sum treats both.
  phone.answer('com.kelo.app.service.stock.QueryStycolverStockService', () =>
    sizes.map(({ id }, at) => ({
      clothing_id: id,
      SIZE_NAME: `号${at}`,
      sell_nums: 0,
      kp_stock: at,
      mq_stock: at,
      REQ_NUM: ['-1', '3'][at],
    })),
  );
  phone.answer('miraStockService.Organ.QueryStock.SKU', () => ({
    v1: [
      { CLOTHING_ID: sizes[0]!.id, nums: 0 },
      { CLOTHING_ID: sku.id, nums: 7 },
    ],
  }));

  const page = await phone.open('html/trial/stock', { params: { stycolver_id: sku.styleColorId } });
  await page.getByText(sku.styleColorId).click();
  const rows = page.locator('.stock-item');
  await expect(rows).toHaveCount(sizes.length);
  await expect(rows.nth(1).locator('.sum-table-col').nth(1)).toHaveText('');
  await expect(rows.nth(1).locator('.sum-table-col').nth(2)).toHaveText('1');
  await expect(page.locator('.sum-table-sumrow')).toContainText('7');

  // Index 2 is the third size, so the style colour found above must have at least three.
  await rows.nth(2).getByRole('button', { name: '加入收银' }).click();
  await expect(phone.top.getByText('添加商品到购物车成功')).toBeVisible();
  expect(db.bills.find(({ state }) => state === 'open')!.lines).toMatchObject([{ skuId: sizes[2]!.id }]);

  // The second tap must not ask the server again. The pause gives a wrong request time to arrive
  // before the count, which is taken before `getStockHtml` is called directly.
  await page.getByText(sku.styleColorId).click();
  await page.waitForTimeout(50);
  expect(phone.requests('com.kelo.app.service.stock.QueryStycolverStockService')).toHaveLength(1);
  const { sum } = (await page.evaluate(
    (id) => core.VekApiUI.getStockHtml({ stycolver_id: id, sumKey: ['REQ_NUM', 'SKU_NUM'] }),
    sku.styleColorId,
  ))!;
  // `REQ_NUM` is -1 + 3 = 2, and a key that no row has sums to 0. The indexes add up to n(n-1)/2:
  // three sizes give 0 + 1 + 2 = 3.
  expect(sum).toMatchObject({ REQ_NUM: 2, SKU_NUM: 0, qqd_stock: 7, kp_stock: (sizes.length * (sizes.length - 1)) / 2 });
});

test('a page’s own stock table hides the warehouse unless the store may see it, and leads to where else a size is', async ({
  phone,
}) => {
  const setting = phone.backoffice.db.parameters.find(({ code }) => code === '5065')!;
  let page = await phone.open('html/trial/stock');
  // Draws into the same element each time, so the `_stock` mark is removed first. The template
  // stands in single quotes: its placeholders reach `getStockHtml` unfilled.
  const draw = (datas: object[]) =>
    page.evaluate(
      (rows) =>
        core.VekApiUI.getStockHtml({
          el: core.$('#goods').removeAttr('_stock'),
          stycolver_id: 'S1',
          datas: rows,
          tmpl: '<p class="stock-item" clothing_id="${clothing_id}"><b class="bind_stock_nums bind_kq_stock_nums" size_id="M">${bind_stock_nums}</b></p>',
        }),
      datas,
    );
  setting.value = '0';
  await draw([]);
  await expect(page.locator('#goods:not([_stock]) .stock-list')).toHaveText('暂无数据');
  await draw([{ clothing_id: 'S1M', bind_stock_nums: 4 }]);
  await expect(page.locator('.bind_stock_nums')).toBeHidden();
  setting.value = '1';
  page = await phone.open('html/trial/stock');
  // The answer about the setting is held back until the table is drawn. A `getStockHtml` that
  // waited for it would never let `draw` finish, as `release` comes after. The click then waits
  // until the cell is visible.
  const release = phone.hold('miraBillsService.archives.QuerySysParameterService', ({ text }) => text('param_code') === '5065');
  await draw([{ clothing_id: 'S1M', bind_stock_nums: 4 }]);
  release();
  await page.locator('.bind_stock_nums').click();
  const shell = await phone.page('base');
  expect(await shell.evaluate(() => device.page.params)).toMatchObject({
    title: '仓库可配',
    clothing_id: 'S1M',
    size_id: 'M',
    style_id: 'S1',
  });
});

test('a store asks for goods with what was typed into the stock table', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [first, second] = db.skus;
  const page = await phone.open('html/trial/hello');
  // The markup has the classes that `onSkuApply` searches for. The quantities are 0 and 2, and
  // kind 3 counts as an order because it isn't "2".
  await page.evaluate(
    (ids) => {
      const sizes = ids.map((id, at) => `<p class="size" clothing_id="${id}"><input class="sku-num" value="${at * 2}"></p>`);
      core
        .$(
          `<div class="style-list-item"><div class="apply-num"><span></span></div><div class="stocks">${sizes.join('')}<button>申请</button></div></div>`,
        )
        .appendTo('body')
        .find('button')
        .on('click', ({ currentTarget }) => void core.onSkuApply(currentTarget, 3, '.size'));
    },
    [first!.id, second!.id],
  );
  await page.getByText('申请').click();
  await expect(phone.top.getByText('保存补货申请成功')).toBeVisible();
  const wished = db.pendingSkus.filter(({ skuId }) => [first!.id, second!.id].includes(skuId));
  // Both rows are sent, but the one with quantity 0 leaves no pending record.
  expect(wished).toEqual([{ storeId: '101', kind: '1', skuId: second!.id, quantity: 2 }]);
  // Without a callback the row shows the sum, 0 + 2. It is written after the toast has been
  // awaited, so this check may have to retry.
  await expect(page.locator('.apply-num')).toHaveText('2');
  expect(await page.evaluate(() => core.addDemandReturn([{ clothing_id: 'no such', num: 1 }], '2', null))).toBe(false);
});

test("goods are shared as a page of the members' shop", async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // The summary is escaped twice in part. Decoding it once gives a paragraph tag around `羊毛
  // &lt;70%`; without the tag, and decoded again, it reads `羊毛 <70%`.
  await page.evaluate(() => {
    core.definePage({
      getStyleInfo: (id: string, call: (goods: object) => void) =>
        call({
          STYCOLVER_ID: id,
          STYLE_ID: 'S1',
          STYLEVER_ID: '0',
          STYLE_NAME: '大衣',
          FAB_SUMMARY: '&lt;p&gt;羊毛 &amp;lt;70%&lt;/p&gt; ',
        }),
    });
    (window as any).opened = [];
    // Catches the parameters instead of opening a window. They are kept on the page's `window`,
    // where later `evaluate` calls find them.
    device.windows.open = (request) => void (window as any).opened.push(request.params);
    void core.doShareStyle('S10010');
  });
  // `doShareStyle` isn't awaited in the page, so the test polls until the request has come.
  await expect.poll(() => page.evaluate(() => (window as any).opened.length)).toBe(1);
  const [{ shareObj }] = await page.evaluate(() => (window as any).opened);
  expect(shareObj).toMatchObject({ title: '大衣', description: '羊毛 <70%' });
  expect(shareObj.contentUrl).toMatch(
    /\/shop\/Items\/Index\?stycolver_id=S10010&style_id=S1&stylever_id=0&depot_id=101&clerk_id=3001$/,
  );
  await expect(page.locator('[data-type="zy_toast_loading"]')).toBeHidden();
});

test('a manager has other buttons on goods than a clerk', async ({ phone }) => {
  const buttons = async (user: string) => {
    // Each user gets a newly opened page, because `getStyleOpBtns` keeps the drawn markup in the
    // registry and would return it again.
    const page = await phone.open('html/trial/hello', { user });
    return page.evaluate(async () => {
      core.Brel._d_.style_opbtns = { items: [], store: [{ itemText: '进销存' }], clerk: [{ itemText: '为TA收藏' }] };
      return core
        .$('<div>')
        .html(await core.getStyleOpBtns())
        .text()
        .trim();
    });
  };
  expect([await buttons('manager'), await buttons('clerk')]).toEqual(['进销存', '为TA收藏']);
});
