/*
 * Takes one iPhone in WebKit through a stocktake count, several list pages and a cash sale, and
 * checks the count and the sale in the back office's data, which this process holds.
 */
import { stockOf } from '../../backoffice/goods/shelves';
import { allRights, stocktakeIn } from '../../app/stock/stocktake/fixture';
import { labelOf } from '../../app/stock/transfers/fixture';
import { expect } from '.';
import { test } from './webkit';

/**
 * WebDriver's code for the Enter key, which `type` presses like any other character.
 */
const enter = '\uE007';

test('an iPhone takes a typed count, draws what comes and goes, and sells for cash', async ({
  iPhone,
  office: { backoffice },
}) => {
  const { db } = backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  const count = stocktake.counts.find(({ quantity }) => quantity > 1)!;
  const sku = db.skus.find(({ id }) => id === count.skuId)!;
  const params = { V_BILL_NO: stocktake.id, right: allRights };
  await iPhone.open('html/order/inventory/inventory_add', { title: '新增盘点', params });
  await iPhone.tap(labelOf(db, sku));
  await iPhone.type(`6${enter}`);
  // `type` returns once the keys are sent, perhaps before the back office has the count, so this
  // polls the record itself.
  await expect.poll(() => count.quantity).toBe(6);

  await iPhone.open('html/index_vip', { title: '会员' });
  await iPhone.tap('多选');
  await iPhone.tap('有效');

  await iPhone.open('html/depot/depot_arrange', { title: '排班', user: 'manager' });
  await iPhone.see('一');
  await iPhone.open('html/UI/depot_selected_v2', { title: '筛选', user: 'office' });
  await iPhone.see('全选');

  const sales = () => db.bills.filter(({ state }) => state === 'settled').length;
  const before = sales();
  // Without `user`, `open` signs the clerk in again, after the manager and the office above.
  await iPhone.open('html/shop/shop_cart_frame', { title: '收银', params: { footer_name: 'shop_cart_footer' } });
  await iPhone.tap('扫码');
  await iPhone.showCode(db.skus.find(({ id }) => stockOf(db, '101', id).free)!.barcode);
  await iPhone.see('加');
  // No pauses are needed, as `tap` waits until its text lies still and can be touched.
  for (const step of ['结账', '去收款', '现金', '确定', '结算', '确定', '继续收银']) await iPhone.tap(step);
  expect(sales()).toBe(before + 1);
});
