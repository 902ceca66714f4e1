/*
 * Serves a small page with template files for the edition `vuq` and runs the template functions
 * inside that page. One template file is read four times under different options, and the results,
 * the callbacks and the page's styles are gathered into one object that is compared as a whole.
 * The calls share the page's state, so their order matters.
 */
import { expect, test } from '@playwright/test';
import { openAlone, serveCore } from './fixture';

/**
 * The escaped fields stay in the text as they are, and only `word` is filled in, which tells which
 * variant was read. Inside a script element the parser keeps the row as text, whereas a bare `tr`
 * outside a table would lose its tags.
 */
const file = (word: string) => `
  <style class="menu">.menu { order: 7 }</style>
  <style name="globalInit">.all { order: 8 }</style>
  <style name="globalInit" class="list">.foreign { order: 9 }</style>
  <script t-type="tmpl" class="menu"><tr \${attrs}><td>${word} \${cb:NAME}</td></tr></script>
  <script t-type="tmpl" class="menu_item"><b>\${NAME}</b></script>
  <script t-type="tmpl" class="wide"><p></p></script>
  <script t-type="tmpl" class="list">\${NAME}</script>`;

/**
 * `runs` builds on the value that an earlier run left in the page, so a second run would make it
 * 2.
 */
const script = `
  core.VekApiUI.defineTemplate('menu', { callback: (record) => record.NAME.toUpperCase(), help: () => 'base', wide_callback: () => 'wide' });
  core.definePage({ runs: (core.Vek.eval('runs') ?? 0) + 1 });`;

test('a template brings its style, its script and the edition’s variant into the page, once', async ({ page: top }) => {
  const site = await serveCore(
    {
      'html/user/page': {
        markup: '<i class="menu all foreign"></i><p id="row">base</p><p id="row_vuq">edition</p><p id="other">base</p>',
      },
    },
    { channel: 'vuq' },
    {
      'html/templates/menus.html': file('base'),
      'html/templates/menus_vuq.html': file('edition'),
      'html/templates/script/menus.js': script,
      'html/templates/script/menus_vuq.js': "core.VekApiUI.defineTemplate('menu', { help: () => 'edition' });",
      'html/user/template/comment.html': 'beside',
      'html/templates/comment.html': 'shared',
      'html/templates/only.html': 'shared',
    },
  );
  const page = await openAlone(top, site, 'html/user/page');
  // The order is copied before `list` is loaded, because that adds a later style with `.foreign`,
  // which would turn 7 into 9.
  const read = await page.evaluate(async () => {
    const { getTemplates, getTemplateByID, readTemplateFile, isFileExit, isDirExit } = core.VekApiUI;
    const calls: string[] = [];
    const menu = (await getTemplates('menus', 'menu', () => calls.push('first')))!;
    const { order } = getComputedStyle(document.querySelector('.menu')!);
    const list = await getTemplates({ name: 'menus', tmpl: 'list' });
    await getTemplates({ file: 'html/templates/menus', tmpl: 'menu', onTemplateReady: () => calls.push('second') });
    const wide = (await getTemplates({ NAME: 'menus', TMPL: 'menu', TMPL_ITEM: 'wide' } as object))!;
    return {
      wide: [wide.tmpl_item, wide.itemCallback!()],
      styles: document.querySelectorAll('style').length,
      tmpl: menu.tmpl,
      item: menu.tmpl_item,
      name: menu.callback!({ NAME: 'anna' }),
      help: menu.help(),
      list: list!.tmpl,
      none: await getTemplates('nowhere', null, () => calls.push('none')),
      calls,
      runs: core.Vek.eval('runs'),
      files: ['comment', 'only', 'nowhere'].map((path) => /\w+$/.exec(readTemplateFile(path))?.[0]),
      byId: ['row', 'other', 'nowhere'].map((id) => getTemplateByID(id)),
      kinds: [isFileExit('widget://html/templates/menus.html'), isDirExit('widget://html'), isFileExit('widget://html')],
      order,
    };
  });
  // There are two styles for four reads: one for `menu` and one for `list`. The `wide` read makes
  // a new record but finds the styles of `menu` installed. `help` comes from the edition's script
  // while `callback` remains from the base, as members are merged.
  expect(read).toEqual({
    wide: ['<p></p>', 'wide'],
    styles: 2,
    tmpl: '<tr ${attrs}><td>edition ${cb:NAME}</td></tr>',
    item: '<b>${NAME}</b>',
    name: 'ANNA',
    help: 'edition',
    list: '${NAME}',
    none: undefined,
    calls: ['first', 'second'],
    runs: 1,
    files: ['beside', 'shared', undefined],
    byId: ['edition', 'base', ''],
    kinds: [true, true, false],
    order: '7',
  });
  site.close();
});
