/*
 * Tries the checks on a small project whose sources are held in memory, then the whole command on
 * real files. A helper lays additions over the sound project, runs eight checks and returns their
 * messages as one text, which is empty if nothing was found. The first test expects a certain
 * message for each mistake, the second expects none for honest code that resembles mistakes. The
 * third writes a temporary folder and starts the check as a process of its own, because the linter
 * reads files from the disk.
 */
import { expect, test } from '@playwright/test';
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { programOf } from '../files';
import type { Sources } from './_sources';
import addresses from './addresses';
import links from './links';
import menus from './menus';
import names from './names';
import rooms from './rooms';
import services from './services';
import spelling from './spelling';
import unsafe from './unsafe';

const page = 'app/forum/html/forum/list';
/**
 * The parts rest on each other: the markup's icon stands in icons.ts, its tap in definePage and
 * its term in _terms.ts, the script draws the template post, and the style's token comes from
 * tokens.css. Nothing imports _row.ts until a mistake below does.
 */
const sound: Record<string, string> = {
  'app/icons/icons.ts': "{ 'icon-add': 'plus' }",
  'app/css/tokens.css': ':root { --gap: 1rem }',
  'app/core/script/language/_terms.ts': '{ JI_FEN: {} }',
  'app/members/shared/row.ts': '',
  'app/members/_row.ts': '',
  [`${page}.html`]: '<template id="post"><i class="icon-add" tap="open" title="${name}">${lang:JI_FEN}</i></template>',
  [`${page}.css`]: 'i { gap: var(--gap) }',
  [`${page}.ts`]:
    "import { row } from '../../../members/shared/row';\ndefinePage({\n  open() { draw('.list', 'post'); $('b').html(html`<b id=\"${id}\">${name}</b>`); },\n});",
  [`${page}_tkw.ts`]: '',
};

async function found(added: Record<string, string>): Promise<string> {
  const sources: Sources = new Map(Object.entries(sound));
  // Adds to the sound text instead of replacing it, so only the addition can break something. The
  // line break lets it begin a line of its own, which patterns with ^ need.
  for (const [file, text] of Object.entries(added)) sources.set(file, `${sources.get(file) ?? ''}\n${text}`);
  // In a small project the usual words appear only once, so they are repeated here.
  const beside = [[...sound[`${page}.html`].matchAll(/\w+/g), 'action author content kind'].join(' ')];
  // These six need only the sources and give their findings directly. Spelling also takes the
  // repeated words, and services has to be awaited.
  const findings = [addresses, links, menus, names, rooms, unsafe].flatMap((check) => check(sources));
  return [...findings, ...spelling(sources, beside), ...(await services(sources))].map(({ message }) => message).join('\n');
}

const [markup, script, tables] = [`${page}.html`, `${page}.ts`, 'app/home/html/user/menus.ts'];
/**
 * Each entry holds the files to add and a pattern that the joined messages must match; further
 * messages do no harm. For example, list_twk.html has the letters of tkw in another order, so that
 * edition is suggested. The row 'pos' is only the beginning of post and must fail too. A list from
 * the kit that names no row needs the template row, which this page lacks.
 */
const mistakes: [added: Record<string, string>, told: RegExp][] = [
  [{ 'app/learning/html/forum/list.html': '' }, /One would replace the other/],
  [{ [`${page}_twk.html`]: '' }, /Is it "tkw"/],
  [{ [`${page}_abc.ts`]: '' }, /belongs to no page/],
  [{ 'app/forum/html/forum/lsit.css': '' }, /belongs to no page/],
  [{ [script]: "({ content: 'html/forum/lsit' })" }, /opens "html\/forum\/lsit", which is no page/],
  [{ [markup]: '<b tap="opne"></b>' }, /no function "opne"/],
  [{ [markup]: "<b tap='page.open'></b>" }, /no function "page.open"/],
  [{ [script]: "list({ row: 'psot' })" }, /no <template id="psot">/],
  [{ [script]: "list({ row: 'pos' })" }, /no <template id="pos">/],
  [{ [script]: "import { list } from 'kit';\nlist({ service })" }, /no <template id="row">/],
  [{ [markup]: '<template id="post_twk"></template>' }, /"twk" is none of the editions/],
  [{ [script]: 'definePage({\n  raedy() {\n  },\n})' }, /Is it "ready"/],
  [{ [script]: 'changePage({ opne() {} })' }, /nothing holds these names/],
  [{ [`${page}.css`]: 'b { content: var(--icon-plus) }' }, /no "icon-plus"/],
  [{ [markup]: '<b class="icon-plus"></b>' }, /no "icon-plus"/],
  [{ [`${page}.css`]: 'b { color: var(--acent) }' }, /no token "--acent"/],
  [{ [`${page}.css`]: 'b:has(+ i:not(:empty)) { gap: 0 }' }, /:empty inside :has/],
  [{ [markup]: '${lang:JIFEN}' }, /no "JIFEN"/],
  [{ [markup]: '<b>${auhtor}</b>' }, /knows the field "auhtor"/],
  [{ [script]: "text(post, 'AUTHOR', 'auhtor')" }, /knows the field "auhtor"/],
  [{ [script]: "VekApiUI.addEventCallback('onPostSaevd', reload)" }, /knows the event "onPostSaevd"/],
  [{ 'app/learning/_way.ts': "open({ content: 'html/forum/list', titel: '帖子' })" }, /reads the parameter "titel"/],
  [{ 'app/learning/_way.ts': "ask({ url: 'html/forum/list', params: { post_di } })" }, /reads the parameter "post_di"/],
  [{ [script]: 'load(device.page.params.post_di)' }, /the parameter "post_di"/],
  [{ [script]: 'const { author, post_di } = device.page.params;' }, /the parameter "post_di"/],
  [{ [markup]: '<b class="row-mian"></b>' }, /knows the class "row-mian"/],
  [{ [`${page}.css`]: '.row-mian b { gap: 0 }' }, /knows the class "row-mian"/],
  [
    { [script]: "request('MiraBrelService.forum.DeleteForumPostSevice')" },
    /no service "MiraBrelService.forum.DeleteForumPostSevice"/,
  ],
  [{ [script]: "const forum = 'MiraBrelService.fourm';" }, /no service "MiraBrelService.fourm"/],
  [
    { [script]: "const forum = 'MiraBrelService.forum';\nask(`${forum}.DeletePostService`)" },
    /no service "MiraBrelService.forum.DeletePost/,
  ],
  [{ [script]: "request('BAAS', { depot })" }, /unknown key "depot"/],
  [{ [script]: "save({ service: 'MiraBrelService.forum.DeleteForumPostService', params: { postid } })" }, /unknown key "postid"/],
  [{ [script]: "list({ row: 'post', service: 'BAAS', query: ({ page }) => ({ depot_id, page }) })" }, /unknown key "page"/],
  [{ [script]: "record({ record: 'post', service: worded('BAAS', failed), query: { depot } })" }, /unknown key "depot"/],
  [{ [script]: "request('miraBillsCheckoutService.CheckOutDelete', { v1: { bill_id, depot } })" }, /unknown key "v1.depot"/],
  [{ [script]: 'import "../../../members/_row";' }, /a feature imports/],
  [{ [script]: "import '../../../core/ui/rows';" }, /a feature imports/],
  [{ [script]: "import '../../../../backoffice';" }, /by requests only/],
  [{ 'app/kit/row.ts': "import '../members/shared/row';" }, /the kit stands on/],
  [{ 'app/core/runtime/a.ts': "import '../ui/rows';" }, /this floor of core/],
  [
    {
      'app/forum/shared/a.ts': "import '../../members/shared/row';",
      'app/members/shared/row.ts': "import '../../forum/shared/a';",
    },
    /leads back here/,
  ],
  [
    { [tables]: "\n  C1CC0001: ['帖子', glyph('icon-add')]", [tables.replace('menus', 'menus_tkw')]: "\n  C1CC0001: ['金币']" },
    /menus_tkw.ts has/,
  ],
  [
    { [tables]: "\n  C1CC2001: 'C1CC0001'", [tables.replace('menus', 'menus_tkw')]: "\n  C1CC2001: 'C1CC0108'" },
    /menus_tkw.ts has/,
  ],
  [{ [tables]: "look('no-such', 'icon-add')" }, /no picture "no-such"/],
  [{ [script]: '$(`<b>${name}</b>`)' }, /a value would become markup/],
  [{ [script]: "$('<b>' + name)" }, /joined to markup/],
  [{ [script]: 'box.innerHTML = name' }, /turns a text into markup/],
  [{ [script]: 'trustedMarkup(name)' }, /passes a text off/],
  [{ [script]: 'html`<b class=${kind}></b>`' }, /outside quotes/],
  [{ [markup]: '<b class="a" ${more}></b>' }, /outside quotes/],
  [{ [markup]: '<b tap="${action}"></b>' }, /could name the function/],
  [{ [markup]: '<b onclick="open()"></b>' }, /no script stands in markup/],
  [{ [markup]: '<img onError="hide()">' }, /no script stands in markup/],
  [{ [script]: 'html`<img src="${path}" onerror="hide()">`' }, /no script stands in markup/],
  [{ [markup]: "<b class='a' id=${id}></b>" }, /outside quotes/],
  [{ [markup]: '<b onOrderClick="${action}"></b>' }, /could name the function/],
  [{ [script]: "row.attr('tap', text(post, 'action'))" }, /could name the function/],
  [{ [script]: "$(text(post, 'content')).text()" }, /read as markup/],
  [{ [script]: '$(post.content).text()' }, /read as markup/],
  [{ [markup]: '<b style="width: 1px; color: ${name}"></b>' }, /cover the page/],
  [{ [script]: 'html`<b style="color: ${post.name}"></b>`' }, /cover the page/],
  [{ [script]: "createRows($('#post').html().replace('NAME', name), posts)" }, /read as markup/],
  [{ [script]: "box.prop('innerHTML', name)" }, /turns a text into markup/],
  [{ [script]: "$('<b>', { html: name })" }, /turns a text into markup/],
  [{ [script]: "VekApiUI.callFunction(window, '', 'setRightBtnHtml', name)" }, /taken as markup/],
  [{ [markup]: '<a href="${link}"></a>' }, /could bring a script/],
];

/**
 * Each line stands close to a mistake above but must pass. A tap chosen between the written texts
 * 'open' and '' is honest, while one filled from a variable is not; a button made by html passes
 * where the bare name is told.
 */
const honest = [
  'html`<ul>${rows.map((row) => html`\n  <li>${row}</li>\n`)}</ul><b>${sum}</b>`',
  'html`<a href="tel:${mobile}" style="width: ${share}%" tap="${isNew ? \'open\' : \'\'}"></a>`',
  "row.attr('tap', isNew ? 'open' : null); chart.wrapLabels(names); $(`#${id}`); $(event.currentTarget)",
  "VekApiUI.callFunction(window, '', 'setRightBtnHtml', html`<b>${name}</b>`)",
];

test('a sound page passes, and each mistake in it is told', async () => {
  // Comes first, because a finding in the sound project itself would appear beside every mistake
  // and could match its pattern by accident.
  expect(await found({})).toBe('');
  // The soft form goes on after a failure, so one run names every line that fails. These lines
  // meet only the check for unsafe markup.
  for (const line of honest) expect.soft(unsafe(new Map([[script, line]])), line).toEqual([]);
  // The sound project is copied for each entry, so the mistakes don't add up.
  for (const [added, told] of mistakes) expect.soft(await found(added), JSON.stringify(added)).toMatch(told);
});

test('honest code is let alone', async () => {
  // Here icon-box is an id, icon-only a word between tags and icon-big.png a file name, so none is
  // looked up as an icon. The function later is assigned outside definePage, post_top is no
  // edition but the script names it, --icon-size is defined in the same style sheet, and the tap
  // in the shared row is left to the pages that use it.
  const added = {
    [markup]: `<b id="icon-box" tap="pick">an icon-only button</b><i tap="later"></i><img src="icon-big.png">
<template id="post_tkw"></template><template id="post_top"></template>`,
    [script]: `import { list } from 'kit';
definePage({\n  async pick<T>(one: T) {\n  },\n});
page.later = () => list({ row: 'post_top' }); // icon-less
request('BAAS', { depot_id, timeout: 9 }); request(\`MiraBrelService.forum.\${name}Service\`, device.page.params.name);`,
    [`${page}.css`]: 'b { --icon-size: 1rem; width: var(--icon-size) }',
    'app/members/shared/row.ts': 'html`<b tap="leftToThePage"></b>`',
  };
  expect(await found(added)).toBe('');
});

test('types and linter tell a feature its own mistakes, whatever its neighbour has broken', () => {
  // Triples the time limit, because a whole check with its programs runs in here.
  test.slow();
  const folder = mkdtempSync('app/trial/_checked-');
  mkdirSync(`${folder}/own`);
  // With this syntax error the compiler would keep back the type errors of page.ts, so they have
  // to come from the linter.
  writeFileSync(`${folder}/broken.ts`, 'export const = ;');
  writeFileSync(
    `${folder}/own/page.ts`,
    `import { $, VekApi } from 'core';
const result = await VekApi.invoke('a');
if (result.sucess || VekApi.appConfig().channel === 'twk') VekApi.invoke('b');
$('b').html(result.msg);
$('b').append(result.data.name);
$('b').html(() => result.msg);
$('b').append(result.data.names as any[]);
import '../broken';
`,
  );
  try {
    const { status, stderr } = spawnSync(process.execPath, [programOf('tsx'), 'tools/check.ts', `${folder}/own`], {
      encoding: 'utf8',
    });
    // An uncaught error would end the process with 1 as well, so the messages have to be compared
    // too.
    expect(status).toBe(1);
    for (const told of [
      /:3 .*sucess/,
      /:3 .*twk/,
      /:3 .*must be awaited/,
      /:4 .*would become markup/,
      /:5 .*would become markup/,
      /:6 .*would become markup/,
      /:7 .*would become markup/,
    ]) {
      expect.soft(stderr).toMatch(told);
    }
    expect(stderr).not.toContain('broken.ts');
  } finally {
    // Stands in finally because a failed expectation throws, and the folder would stay behind.
    rmSync(folder, { recursive: true });
  }
});
