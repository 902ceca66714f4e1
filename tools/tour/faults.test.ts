/*
 * Tests the tour's own tools by giving them faults to find. Openings plant one fault each in a
 * blank page, and a second visit with the same guide must come back without faults. Further tests
 * compare what the ways do to a real list and to single replies, how `plan` pairs sources with
 * openings, and how `knockAt` tells bad doors from good ones.
 */
import { expect } from '@playwright/test';
import type { Opening } from '.';
import { type Door, knockAt } from './doors';
import { test } from './fixture';
import { plan } from './stops';
import { emptied, marked, markup, type Way } from './ways';

const blank = 'html/trial/openers';
/**
 * `visit` passes `run` to the page as source text, so this function can use only its parameter and
 * the page's globals, no constant of this module.
 */
const draw = ({ html }: { html: string }) => document.body.insertAdjacentHTML('beforeend', html);
const showing = (html: string): Opening => ({ params: { html }, run: draw });
/** Puts the user's name into markup without escaping it. */
const naming = (form: string): Opening => ({
  params: { form },
  // For the way "markup", `visit` signs in a user whose words have been marked, so a name inserted
  // unescaped becomes elements. The quoted forms check that it also breaks out of attributes.
  run: (params) => void (document.body.innerHTML = params.form.replace('NAME', core.VekApi.getLoginUser().USERNAME)),
});

/**
 * Cases without a way run as "demo", the only way in which `visit` reports missing taps and
 * openings that lead elsewhere.
 */
const cases: [string, Opening, RegExp, Way?][] = [
  ['a script error that comes late', { run: () => setTimeout(() => JSON.parse('{'), 200) }, /script error/],
  ['an unknown service', { run: () => core.VekApi.invoke('service.nobody.Knows', {}) }, /service\.nobody\.Knows/],
  ['undefined', showing('<p>共undefined件</p>'), /shows "undefined"/],
  ['NaN in an input', showing('<input value="NaN">'), /shows "NaN"/],
  ['null', showing('<p>null元</p>'), /shows "null"/],
  ['a record as text', showing('<p>[object Object]</p>'), /shows "\[object/],
  ['an unfilled field', showing('<p>${name}</p>'), /shows "\$\{"/],
  ['a wide page', showing('<p style="width: 400px; flex: none">宽</p>'), /400 px wide/],
  ['a list that failed', showing('<div class="nodata failed">查询数据失败</div>'), /fails with the demo records/],
  ['an overlay', { run: () => device.dialogs.showProgress({ title: '请稍等' }) }, /overlay stays/],
  ['nothing to tap', { taps: ['没有的按钮'] }, /to tap/],
  ['another page', { from: 'error/error' }, /doesn't lead/],
  ['a text as markup', naming('<p>NAME</p>'), /became markup/, 'markup'],
  ['a text in double quotes', naming('<p title="NAME"></p>'), /became markup/, 'markup'],
  ['a text in single quotes', naming("<p title='NAME'></p>"), /became markup/, 'markup'],
];
for (const [name, opening, fault, way] of cases) {
  test(`the tour finds ${name}, and not on the next page`, async ({ guide }) => {
    expect(await guide.visit(blank, opening, way)).toContainEqual(expect.stringMatching(fault));
    expect(await guide.visit(blank, {}, way)).toEqual([]);
  });
}

test('each way changes what a real list shows, and leaves nothing behind', async ({ guide }) => {
  const look = async (way: Way) => {
    await guide.visit('html/shop/vip_list', {}, way);
    // Each look leaves this entry in the storage, so the next one fails here unless `startAnew`
    // has cleared it.
    expect(await guide.top.evaluate(() => window.phone!.store.get('left'))).toBeNull();
    await guide.top.evaluate(() => window.phone!.store.set('left', '1'));
    return guide.top.frames()[1].locator('body').innerText();
  };
  expect(await look('lost')).toContain('网络');
  expect(await look('empty')).toContain('暂无');
  expect(await look('markup')).toContain('<img src=injected');
  // Comes last to show that the lost network and the altered replies of the earlier ways are
  // undone.
  expect(await look('demo')).not.toMatch(/网络|暂无|injected/);
});

test('replies are changed within JSON texts too', () => {
  const reply = { status: 1, obj: '{"TOTAL":1,"rows":[{"name":"苏","day":"2024-03-05","sum":"1.5"}]}' };
  expect(emptied(reply)).toEqual({ status: 1, obj: '{"TOTAL":0,"rows":[]}' });
  const rows = [{ name: `苏${markup}`, day: '2024-03-05', sum: '1.5' }];
  // Only the name is marked: a date or a number within a text stays as it is.
  expect(marked(reply)).toEqual({ status: 1, obj: JSON.stringify({ TOTAL: 1, rows }) });
});

test('pages, variants and openings are paired', () => {
  // Six files give four stops: `a_tkw` has only a style and keeps the address of `a`, `a_vuq` has
  // its own page, and the last two files give none.
  const sources = ['a.html', 'a_tkw.css', 'a_vuq.html', 'b.html', '_part.html', 'menus_tkw.ts'].map(
    (file) => `app/x/html/${file}`,
  );
  const { stops, strays } = plan(sources, [
    { file: 'one', openings: { 'html/a': { title: '甲' }, 'html/a_vuq': { title: '乙' }, 'html/gone': {} } },
    { file: 'two', openings: { 'html/a': {} } },
  ]);
  expect(stops.map(({ name, address, openings }) => [name, address, openings])).toEqual([
    ['html/a', 'html/a', [{ title: '甲' }]],
    ['html/a_tkw', 'html/a', [{ title: '甲', edition: 'tkw' }]],
    ['html/a_vuq', 'html/a_vuq', [{ title: '乙', edition: 'vuq' }]],
    ['html/b', 'html/b', []],
  ]);
  // For `html/a` the first file's opening stays in the plan, and the second is reported. The
  // pattern also fixes the order of the two faults.
  expect(strays.map(({ fault }) => fault).join()).toMatch(/"html\/gone", which is no page.*one and two both open "html\/a"/);
});

test('a door that opens nothing, or leads to a page that is missing, is found among others', async ({ guide }) => {
  const phone = await guide.startAnew();
  // The app also shows this page for a missing one, so `knockAt` must count such frames beforehand
  // and report only additional ones.
  const page = await phone.open('error/error');
  await guide.rest();
  const door = (window: string, address: string): Door => ({
    name: window,
    window,
    knock: () => page.evaluate(([name, content]) => core.VekApiUI.openWindow('base', name, { content }), [window, address]),
  });
  const good = door('good', 'html/settings');
  expect(await knockAt(guide, 'test', [good, door('other', 'html/index_vip')])).toEqual([]);
  const faults = await knockAt(guide, 'test', [
    good,
    door('lost', 'html/nowhere'),
    { name: 'dead', window: 'dead', knock: async () => {} },
  ]);
  // The three windows differ, so the doors are tried together and the missing page is blamed on
  // the whole part. Only `dead` has no window afterwards; it is tried again alone and gets its own
  // fault.
  expect(faults).toEqual([expect.stringMatching(/lost.*the page is missing/), 'dead: opens nothing']);
});
