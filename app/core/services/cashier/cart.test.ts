/*
 * Runs the cart's functions inside a page of a test phone that talks to a simulated back office.
 * The tests compare three things: what a call returns, which requests the phone sent, and what the
 * back office's `db` holds afterwards. B474 is the request for the open bill, B501 adds a line,
 * and BC8G records the code by which goods were found. Some calls are deliberately left pending
 * while the test answers a pop-up or releases a held reply.
 */
import type { Frame } from '@playwright/test';
import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

/** Two SKUs that the clerk's store has in stock. */
function goods({ backoffice: { db } }: TestPhone) {
  // The largest quantity that the tests sell is 2.346, so more than 3 free pieces cover it.
  const shelf = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 3);
  const [first, second] = shelf.map(({ skuId }) => db.skus.find(({ id }) => id === skuId)!);
  return { first: first!, second: second! };
}

/**
 * The `!` only quiets the type check: with no open bill this gives undefined, which a test below
 * relies on.
 */
const openBill = ({ backoffice: { db } }: TestPhone) => db.bills.find(({ state }) => state === 'open')!;

/** Answers the pop-up in which the clerk chooses a SKU. */
const chooseSku = (page: Frame, clothing_id: string, nums: number) =>
  page.evaluate(
    (data) => {
      // Event and frame are those that `askForSku` hands to `ask`, so this takes the place of a
      // tap in the picker.
      const target = { wName: device.page.window, fName: 'html/UI/choose_clothing_pop' };
      device.events.send('choose_clothing', { data, target });
    },
    { clothing_id, nums },
  );

test('a store has one open bill a mode, and the phone remembers it', async ({ phone }) => {
  const cart = await phone.open('html/trial/hello');
  const ids = await cart.evaluate(async () => [
    await core.getPosBillID(),
    await core.getPosBillID(),
    await core.getPosBillID(null, true),
    await core.getPosBillID(null, true, '2'),
    await core.getPosBillID(null, true, '5' as '0'),
  ]);
  const { db } = phone.backoffice;
  const [sale, presale] = db.bills.filter(({ state }) => state === 'open').map(({ id }) => id);
  expect(ids).toEqual([sale, sale, sale, presale, undefined]);
  // Five calls make three requests. The second call is served from memory, `true` forces the third
  // to ask again, and the unknown mode 5 ends without a request.
  expect(phone.requests('B474').map(({ makeup }) => makeup)).toEqual(['0', '0', '2']);
  // The key joins store and mode, so store 101 in mode 2 is kept under `101_2`.
  expect(await cart.evaluate(() => JSON.parse(device.store.get('PosBillID')!))).toEqual({ '101_0': sale, '101_2': presale });

  // The other page reads the bill from the phone's store. Users of head office have no open bill.
  const other = await phone.open('html/trial/hello', { user: 'manager' });
  expect(await other.evaluate(() => core.getPosBillID())).toBe(sale);
  const office = await phone.open('html/trial/hello', { user: 'office' });
  expect(await office.evaluate(() => core.getPosBillID())).toBeUndefined();
  // The count hasn't risen, so neither the manager's page nor the office's asked the server.
  expect(phone.requests('B474')).toHaveLength(3);
});

test('a typed code adds its goods to the bill, and a style asks for the size first', async ({ phone }) => {
  const { first, second } = goods(phone);
  const cart = await phone.open('html/trial/hello');
  // The listener is set up before the goods are added, as the event would otherwise be missed.
  // Awaiting it here would hang.
  const counted = cart.evaluate(() => new Promise((resolve) => device.events.on('posNums', ({ data }) => resolve(data))));
  const line = await cart.evaluate((code) => core.addPosSku('', code), first.barcode);
  expect(line).toMatchObject({ clothing_id: first.id, billsub_nums: 1 });
  expect(await counted).toEqual({ addNum: 1 });

  // Left pending, because the call settles only once the picker is answered. For a style the
  // quantity given here isn't passed on; the picker's counts.
  const added = cart.evaluate((style) => core.addPosSku('', style, null, '', 1, 1, 'F1'), second.styleId);
  await expect.poll(() => cart.evaluate(() => device.windows.frameNames())).toEqual(['html/UI/choose_clothing_pop']);
  await chooseSku(cart, second.id, 2.346);
  expect(await added).toMatchObject({ clothing_id: second.id, billsub_free: 1, location_id: 'F1' });

  // The picker's 2.346 arrives on the bill rounded to 2.35.
  expect(openBill(phone).lines.map(({ skuId, quantity }) => [skuId, quantity])).toEqual([
    [first.id, 1],
    [second.id, 2.35],
  ]);
  // A style's code is recorded with the style's id, before a size is chosen. The chosen SKU is
  // then added without a code, so no third record follows.
  expect(phone.requests('BC8G').map(({ barcode, clothing_id }) => [barcode, clothing_id])).toEqual([
    [first.barcode, first.id],
    [second.styleId, second.styleId],
  ]);
});

test('a line keeps the code that came with its SKU, and its clerk where sales are split by line', async ({ phone }) => {
  const { first } = goods(phone);
  const cart = await phone.open('html/trial/hello');
  await cart.evaluate(async (id) => {
    // `quantityOf` never goes below 1, so -3 is sent as 1; 'abc' in the next call isn't a number
    // and becomes 1 too.
    await core.addPosSku(id, '', null, '', -3);
    core.VekApi._5066_ = '1';
    await core.addPosSku(id, 'ITEM-7', null, '', 'abc');
  }, first.id);
  // With an empty code the line falls back to the SKU's id. The clerk is sent only after the
  // switch has been set to '1'.
  expect(phone.requests('B501').map(({ barcode, code, nums, clerk_id }) => [barcode, code, nums, clerk_id])).toEqual([
    [first.id, first.id, '1', undefined],
    ['ITEM-7', 'ITEM-7', '1', '3001'],
  ]);
});

test('the overlay keeps a second tap off the goods from the first moment, and goes when there is no bill', async ({ phone }) => {
  const { first } = goods(phone);
  const add = (page: Frame) => page.evaluate((id) => core.addPosSku(id), first.id);
  const cart = await phone.open('html/trial/hello');
  // Holding back the bill's answer proves that the overlay is up before the first reply, not just
  // while the line is being added.
  const release = phone.hold('B474');
  const added = add(cart);
  await expect(cart.getByRole('status')).toBeVisible();
  release();
  expect(await added).toMatchObject({ clothing_id: first.id });

  const office = await phone.open('html/trial/hello', { user: 'office' });
  expect(await add(office)).toBe(false);
  await expect(office.getByRole('status')).toBeHidden();
});

test('an unknown code says so every time', async ({ phone }) => {
  const cart = await phone.open('html/trial/hello');
  const shown = await cart.evaluate(async () => {
    const texts: string[] = [];
    // Catches the texts themselves, so that two equal messages can be counted.
    device.dialogs.toast = ({ text }) => void texts.push(text);
    await core.addPosSku('', 'NOTHING');
    await core.addPosSku('', 'NOTHING');
    return texts;
  });
  expect(shown).toEqual(['没有找到该商品', '没有找到该商品']);
});

test('goods whose bill was settled meanwhile land on the new one, with their code', async ({ phone }) => {
  const { first } = goods(phone);
  const cart = await phone.open('html/trial/hello');
  // Makes the first B474 request, so that the page already remembers a bill when the goods are
  // added.
  const old = await cart.evaluate(() => core.getPosBillID());
  phone.answer('B474', ({ db }) => {
    // The first answer still names the old bill, which a colleague settles at this moment.
    const isFirst = phone.requests('B474').length === 2;
    if (isFirst) openBill(phone).state = 'settled';
    else if (!openBill(phone)) db.bills.push({ ...db.bills.find(({ id }) => id === old)!, id: 'new', state: 'open', lines: [] });
    return { V_BILL_ID: isFirst ? old : 'new' };
  });
  // Adding to the settled bill yields no line, so `add` asks for the bill once more and repeats
  // the addition there.
  expect(await cart.evaluate((code) => core.addPosSku('', code), first.barcode)).toMatchObject({ clothing_id: first.id });
  expect(openBill(phone)).toMatchObject({ id: 'new', lines: [{ skuId: first.id }] });
  // The code was recorded for the old bill first and again on the second attempt; the last record
  // must name the new bill.
  expect(phone.requests('BC8G').at(-1)).toMatchObject({ bill_id: 'new', barcode: first.barcode });
  expect(await cart.evaluate(() => core.VekApi.data('bill_id'))).toBe('new');
});
