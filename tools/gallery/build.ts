// Builds the gallery, which shows all shared parts in all their states, with their markup.
import { build } from 'esbuild';
import { cpSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { icons } from '../../app/icons/icons';
import { join } from 'node:path';
import { dist } from '../build';
import { buildIcons } from '../icons';

const here = 'tools/gallery';
const out = join(dist, 'gallery');
/**
 * The ampersand goes first, because the other two replacements bring in ampersands of their own,
 * which would otherwise be escaped again.
 */
const escape = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/"/g, '&quot;');

/** Removes the indentation that all lines have in common. */
function dedent(text: string): string {
  // Only line breaks are cut at the start, so the first line keeps its indentation and counts in
  // the measuring below.
  const lines = text.replace(/^\n+|\s+$/g, '').split('\n');
  // Blank lines are left out: `search` gives -1 for them, and `slice(-1)` would then cut every
  // line down to its last character. Lines indented by 4, 6 and 4 spaces give a depth of 4.
  const depth = Math.min(...lines.filter((line) => line.trim()).map((line) => line.search(/\S/)));
  return lines.map((line) => line.slice(depth)).join('\n');
}

/**
 * The style sheet with the id "edition" has no address until `show` in gallery.ts sets one. It
 * comes after main.css, so at equal weight its rules win.
 */
const pageOf = (title: string, body: string, head = '') => `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<title>${title}</title>
<link rel="icon" href="data:,">
<link rel="stylesheet" href="main.css">
<link rel="stylesheet" id="edition">
${head}<script src="gallery.js" defer></script>
</head>
${body}
</html>
`;

/** Makes the examples. In the source file each `<article title="…">` is one; everything between them is text. */
function pieces(): string {
  // The title must be the first attribute, or the example stays as it is. The other attributes
  // move to the new article. The markup goes in twice, once live and once escaped.
  return readFileSync(`${here}/pieces.html`, 'utf8').replace(
    /<article title="([^"]+)"([^>]*)>([\s\S]*?)<\/article>/g,
    (_, title: string, attributes: string, markup: string) => `<article${attributes}>
<h3>${title}</h3>
<div class="stage">${markup}</div>
<details><summary>标记</summary><pre>${escape(dedent(markup))}</pre></details>
</article>`,
  );
}

const iconList = () =>
  Object.entries(icons)
    .map(([name, drawing]) => `<li title="${drawing}"><i class="${name}"></i>${name.slice(5)}</li>`)
    .join('');

// This must come before all other steps, as they write into the same folder.
rmSync(out, { recursive: true, force: true });
mkdirSync(out, { recursive: true });
await buildIcons(out);
/**
 * An edition appears here only if it has a style sheet of its own.
 */
const editions = readdirSync('app/css').flatMap((name) => /^common_custom_(\w+)\.css$/.exec(name)?.[1] ?? []);
// All results land directly in `out`, where the pages look for them. Fonts and pictures keep the
// addresses written in the style sheets, hence the copy of the images below.
await build({
  entryPoints: [
    'app/css/main.css',
    `${here}/gallery.css`,
    `${here}/gallery.ts`,
    ...editions.map((one) => `app/css/common_custom_${one}.css`),
  ],
  entryNames: '[name]',
  outdir: out,
  bundle: true,
  external: ['*.woff2', '*.png', '*.gif'],
  logLevel: 'warning',
});
cpSync('app/css/images', `${out}/images`, { recursive: true });

const screens = readdirSync(`${here}/screens`).map((file) => {
  const markup = readFileSync(`${here}/screens/${file}`, 'utf8');
  writeFileSync(`${out}/${file}`, pageOf(file, markup));
  return `<iframe src="${file}" title="${file}"></iframe>`;
});
/**
 * The base edition has an empty value, at which `show` removes the extra style sheet.
 */
const options = ['', ...editions].map((one) => `<option value="${one}">${one || 'base'}</option>`).join('');
writeFileSync(
  `${out}/index.html`,
  pageOf(
    '界面样式',
    `<body class="gallery">
<header class="gallery-head">
<b>界面样式</b>
<label>版本 <select id="editions">${options}</select></label>
<label>宽度 <select id="widths"><option>375</option><option>430</option></select></label>
</header>
<section><h2>整页</h2><div class="gallery-screens">${screens.join('\n')}</div></section>
${pieces()}
<section><h2>图标</h2><ul class="gallery-icons">${iconList()}</ul></section>
</body>`,
    '<link rel="stylesheet" href="gallery.css">\n',
  ),
);
