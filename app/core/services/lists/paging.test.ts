/*
 * Runs the paging functions in an opened page while the test decides how `rows` is answered. One
 * test switches between two lists and holds answers back; the other lets requests fail and looks
 * at rows, text, flag and message after each load. A normal answer has 30 rows in pages of 10, so
 * page 3 is the last.
 */
import { Refusal } from '../../../../backoffice';
import { expect, test } from '../../../../tools/testing';

test('tabs share one paging flag, which always speaks of the list in view', async ({ phone }) => {
  // Each entry releases one held answer, so the test chooses when it arrives.
  const slow: (() => void)[] = [];
  phone.answer('rows', async (ask) => {
    if (ask.text('slow')) await new Promise<void>((resolve) => slow.push(resolve));
    return ask.page(Array.from({ length: ask.text('slow') ? 0 : 30 }, (_, at) => ({ name: `${ask.text('tab')}${at}` })));
  });
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => {
    const { $, doGetListData, getTemplateHtml, checkLoadData, VekApiUI } = core;
    $('<div id="a"></div><div id="b"></div>').appendTo(document.body);
    const load = (tab: string, index: number, more = {}) =>
      doGetListData(`#${tab}`, index, null, 'rows', { pageIndex: index, pageSize: 10, tab, ...more }, (rows) =>
        getTemplateHtml('<p>${name}</p>', rows),
      );
    const show = (tab: string) => checkLoadData(`#${tab}`, () => void load(tab, 1));
    const state = (tab: string) => [$(`#${tab}`).children().length, $(`#${tab}`).attr('pageIndex'), VekApiUI.hideLoadMore];
    core.definePage({ load, show, state });
  });
  const run = (call: string) => page.evaluate((text) => core.Vek.eval(text), call);

  await run('load("a", 1)');
  await run('load("a", 2)');
  expect(await run('state("a")')).toEqual([20, '2', false]);
  // `show` doesn't wait for the load it starts, so the state has to be polled.
  await run('show("b")');
  await expect.poll(() => run('state("b")')).toEqual([10, '1', false]);
  await run('load("b", 2)');
  await run('load("b", 3)');
  expect(await run('state("b")')).toEqual([30, '3', true]);
  // List a kept its result, so this sends no request: page 2 of 3 turns the flag back to false.
  await run('show("a")');
  expect(await run('state("a")'), 'the last page can still be loaded').toEqual([20, '2', false]);
  expect(phone.requests('rows')).toHaveLength(5);

  const late = run('load("b", 1, {slow: 1})');
  // The request must have arrived before its entry in `slow` can be called.
  await expect.poll(() => slow.length).toBe(1);
  await run('show("a")');
  slow[0]();
  await late;
  expect(await run('state("a")')).toEqual([20, '2', false]);
  await run('load("a", 3)');
  expect(await run('state("a")')).toEqual([30, '3', true]);

  // Both loads are for list a, so the second replaces the first in `loads`. If the late, empty
  // answer were drawn, one "no data" element would replace the 10 rows.
  const earlier = run('load("a", 1, {slow: 1})');
  await expect.poll(() => slow.length).toBe(2);
  await run('load("a", 1)');
  slow[1]();
  await earlier;
  expect(await run('state("a")'), 'the answer to an earlier filter draws nothing').toEqual([10, '1', false]);
});

test('a failure leaves later pages to be asked for again, and a first page empty', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  phone.answer('rows', (ask) => {
    if (ask.text('fails')) throw new Refusal('维护中');
    return ask.page(Array.from({ length: 30 }, () => ({})));
  });
  const load = (index: number, fails = '') =>
    page.evaluate(
      async ([at, no]) => {
        const { $, doGetListData, VekApiUI } = core;
        const list = $('#list').length ? $('#list') : $('<div id="list">').appendTo(document.body);
        let message = '';
        const query = { pageIndex: at, pageSize: 10, fails: no };
        await doGetListData(
          list,
          at,
          null,
          'rows',
          query,
          (rows) => core.html`${rows.map(() => core.html`<p></p>`)}`,
          (text) => (message = text),
        );
        return [list.children('p').length, list.text(), VekApiUI.hideLoadMore, Boolean(message)];
      },
      [index, fails] as const,
    );
  expect(await load(1)).toEqual([10, '', false, false]);
  // A failed page 2 leaves `pageIndex` at 1, so 1 < 3 keeps the flag false and page 2 can be
  // loaded next.
  expect(await load(2, '1')).toEqual([10, '', false, true]);
  expect(await load(2)).toEqual([20, '', false, false]);
  // Loading page 1 drops the kept result before asking, so after the failure no page count is left
  // and the flag stays true.
  expect(await load(1, '1')).toEqual([0, '暂无数据', true, true]);
});
