/*
 * Drives the store chooser from the call on a page to the record that page gets back, and checks
 * that leaving the chooser gives nothing. The call runs in the opener and is awaited last, because
 * its promise stays open until the pop-up has been worked.
 */
import { expect, test, typeIn } from '../../../../tools/testing';

const service = 'MiraBrelService.drp.background.common.QueryDeportService';

test('whoever is asked for a store finds it by name, and the page that asked gets its record', async ({ phone }) => {
  const [store, other] = phone.backoffice.db.stores.filter(({ kind }) => kind === 'store');
  // A store without a code is listed by its name alone, without the brackets that the first store
  // shows.
  other.code = '';
  const opener = await phone.open('html/trial/hello');
  const chosen = opener.evaluate(() => core.Brel.chooseAllDepot());
  const dialog = await phone.page('html/popover/choose_depot');
  await expect(dialog.locator('.row').nth(1)).toHaveText(other.name);
  await typeIn(dialog.getByPlaceholder('店铺名称或编号'), store.name);
  await expect(dialog.locator('.row')).toHaveText(`${store.name}（${store.code}）`);
  // The choice works by keyboard too.
  await phone.top.keyboard.press('ArrowDown');
  await phone.top.keyboard.press('Enter');
  expect(await chosen).toMatchObject({ department_id: store.id, department_mobile: store.mobile });
  // Two queries are expected: the empty one at opening and the one for the typed name.
  expect(phone.requests(service).map((query) => query.serch_key)).toEqual(['', store.name]);
  await expect.poll(() => opener.evaluate(() => device.windows.frameNames())).toEqual([]);
});

test('a dialog that is left answers nothing', async ({ phone }) => {
  const opener = await phone.open('html/trial/hello');
  const chosen = opener.evaluate(() => core.Brel.chooseAllDepot({}, () => core.$('#name').text('called')));
  await (await phone.page('html/popover/choose_depot')).getByLabel('关闭').click();
  expect(await chosen).toBeUndefined();
  await expect(opener.locator('#name')).not.toHaveText('called');
});
