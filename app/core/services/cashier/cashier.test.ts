import { Refusal } from '../../../../backoffice';
import { expect, test } from '../../../../tools/testing';

test('without an answer a payment is not known', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const status = () => page.evaluate(() => core.VekApi.Pos.checkPayExceptionStatus('1'));
  phone.answer('Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay', () => {
    throw new Refusal('ORDERNOTEXIST');
  });
  expect(await status()).toEqual({ status: 0, isKnown: true });
  await phone.network('lost');
  expect(await status()).toEqual({ status: 0, isKnown: false });
});

test('stock of any number of SKUs is asked for at once', async ({ phone }) => {
  const name = 'miraStockService.Depot.QueryStock.SKU';
  phone.answer(name, ({ params }) => ({
    v1: String(params.clothing_idin).split(',').slice(0, params.pageSize).map((CLOTHING_ID) => ({ CLOTHING_ID, AVA_NUMS: 3 })),
  }));
  const page = await phone.open('html/trial/hello');
  const stock = await page.evaluate(async () => {
    const list = await core.VekApi.Pos.getStocks(Array.from({ length: 150 }, (_, index) => `sku${index}`));
    return { count: list?.length, last: list?.getStock('sku149'), none: list?.getStock('') };
  });
  expect(stock).toMatchObject({ count: 150, last: { ava_nums: 3, ava_nums_txt: '可配库存' } });
  expect(stock.none).toBeUndefined();
});
