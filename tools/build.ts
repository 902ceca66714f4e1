import type { BuildOptions } from 'esbuild';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir, userInfo } from 'node:os';
import { basename, dirname, join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { joinedScripts, sharedScripts } from '../app/core/runtime/shared';
import { policy } from '../device/page';
import { sharingWithAddOns } from './bundling/addOns';
import { core, createBundler, type Entry, plainly } from './bundling/bundles';
import { withQuickExports } from './bundling/exports';
import { joinScripts } from './bundling/joining';
import { readMarkup } from './bundling/markup';
import { type BundleCache, openCache } from './bundling/cache';
import { addressOf, beside, editionCodes, filesBelow, folderApart, isForDevelopers } from './files';
import { buildIcons } from './icons';

/** The folder of the built files. Two builds that run at the same time need different folders. */
export let dist = process.env.DIST || 'dist';
export const buildInto = (folder: string): void => void (dist = process.env.DIST || folder);
const inWidget = (path: string) => join(dist, 'widget', path);

/** Scripts that contain a whole library. Nobody debugs them, so they are always minified. */
const libraries = ['echarts', 'provinces', 'site_data_address'].map((name) => `app/core/script/${name}.ts`);
const phone = ['main', 'bridge', 'worker', 'decoder'].map((name) => ({ in: `device/${name}.ts`, out: `device/${name}` }));
const decoderCore = createRequire(import.meta.resolve('barcode-detector')).resolve('zxing-wasm/reader/zxing_reader.wasm');

/** Adds the common head to a page's own markup. */
function page(markup: string, address: string): string {
  const root = '../'.repeat(address.split('/').length - 1);
  const body = markup.trimStart().startsWith('<body') ? markup.trim() : `<body>\n${markup.trim()}\n</body>`;
  return `<!doctype html>
<html lang="zh-CN" class="dn">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<link rel="preload" href="${root}css/icons.woff2" as="font" type="font/woff2" crossorigin>
<link rel="stylesheet" href="${root}css/main.css">
<script src="${root}script/entrance.js"></script>
</head>
${body}
</html>
`;
}

const isTemplate = (address: string) => /(^|\/)(templates?|tmpl)\//.test(address);

function sources({ shipping }: Options) {
  const scripts: Entry[] = [];
  const styles: Entry[] = [];
  const pages: Entry[] = [];
  const copies: Entry[] = [{ in: 'app/res/config.json', out: 'res/config.json' }];
  for (const source of filesBelow('app')) {
    if (shipping && source.startsWith('trial/')) continue;
    const from = `app/${source}`;
    const address = addressOf(source);
    if (/^css\/(main|common_custom|header)(_\w+)?\.css$/.test(source))
      styles.push({ in: from, out: `widget/${source.slice(0, -4)}` });
    else if (/^(css\/images|css\/home|image)\//.test(source)) copies.push({ in: from, out: source });
    else if (!address || basename(source).startsWith('_') || isForDevelopers(source)) continue;
    else if (source.endsWith('.ts')) scripts.push({ in: from, out: `widget/${beside(address, 'script')}` });
    else if (source.endsWith('.css')) styles.push({ in: from, out: `widget/${beside(address, 'css')}` });
    else (source.endsWith('.html') ? pages : copies).push({ in: from, out: address });
  }
  return { scripts, styles, pages, copies };
}

/** Joins the scripts that every page loads into one file. An edition with add-ons for them gets a file of its own. */
function joined(files: Map<string, Uint8Array>): [string, string][] {
  const read = (name: string) => Buffer.from(files.get(resolve(inWidget(`${name}.js`))) ?? '').toString();
  const suffixes = editionCodes.map((code) => `_${code}`);
  return ['', ...suffixes].flatMap((suffix): [string, string][] => {
    const addOns = suffix ? sharedScripts.map((name) => read(name + suffix)) : [];
    if (suffix && !addOns.some(Boolean)) return [];
    const parts = sharedScripts.flatMap((name, at) => [read(name), addOns[at] ?? '']);
    return [[`${joinedScripts}${suffix}.js`, joinScripts(parts)]];
  });
}

interface Options {
  /** Keeps the scripts readable. */
  development?: boolean;
  /** Adds source maps for the browser's debugger. */
  sourceMaps?: boolean;
  /** Leaves out the pages that only developers open. */
  shipping?: boolean;
}

/**
 * Returns a function that builds everything that has changed since its last call. If a build fails, the files of the
 * last one stay.
 */
export function createBuilder(options: Options = {}, cache?: BundleCache): () => Promise<void> {
  const general: BuildOptions = {
    bundle: true,
    outdir: dist,
    format: 'iife',
    target: ['chrome105', 'safari16'],
    charset: 'utf8',
    legalComments: 'none',
    minify: !options.development,
    sourcemap: options.sourceMaps ? 'linked' : false,
    logLevel: 'warning',
    external: ['*.png', '*.gif', '*.svg', '*.woff2', '*.woff'],
  };
  const forPages = { ...general, plugins: [core] };
  const bundlers = {
    entrance: createBundler({ ...general, globalName: 'core' }, plainly, cache?.of('entrance')),
    scripts: createBundler(forPages, sharingWithAddOns, cache?.of('scripts')),
    libraries: createBundler({ ...forPages, minify: true, sourcemap: false }, plainly, cache?.of('libraries')),
    others: createBundler(general, plainly, cache?.of('others')),
  };
  let written = new Map<string, Uint8Array>();

  async function bundles(scripts: Entry[], styles: Entry[]) {
    const all = await Promise.all([
      bundlers.entrance([{ in: 'app/core/index.ts', out: 'widget/script/entrance' }]),
      bundlers.scripts(scripts.filter((entry) => !libraries.includes(entry.in))),
      bundlers.libraries(scripts.filter((entry) => libraries.includes(entry.in))),
      bundlers.others([...styles, ...phone]),
    ]);
    return all.flat();
  }

  /** Writes and removes only the files that differ from the last build. */
  function write(files: Map<string, Uint8Array>): void {
    for (const path of written.keys()) if (!files.has(path)) rmSync(path, { force: true });
    for (const [path, content] of files) {
      const last = written.get(path);
      if (last && !Buffer.compare(last, content)) continue;
      mkdirSync(dirname(path), { recursive: true });
      writeFileSync(path, content);
    }
    written = files;
  }

  return async () => {
    const { scripts, styles, pages, copies } = sources(options);
    await buildIcons(inWidget('css'));
    const files = new Map<string, Uint8Array>();
    const add = (path: string, content: string | Buffer) => files.set(resolve(path), Buffer.from(content));
    for (const { path, contents } of await bundles(scripts, styles)) files.set(resolve(dist, path), contents);
    const entrance = resolve(inWidget('script/entrance.js'));
    add(entrance, withQuickExports(Buffer.from(files.get(entrance)!).toString()));
    // A debugger could not show the sources of joined scripts.
    if (!options.sourceMaps) for (const [address, content] of joined(files)) add(inWidget(address), content);
    // A file may have been moved while the scripts were being bundled.
    const present = (entries: Entry[]) => entries.filter((entry) => existsSync(entry.in));
    for (const { in: source, out: address } of present(pages)) {
      const markup = readMarkup(source);
      add(inWidget(address), isTemplate(address) ? markup : page(markup, address));
    }
    for (const { in: source, out: address } of present(copies)) add(inWidget(address), readFileSync(source));
    add(join(dist, 'device/index.html'), readFileSync('device/index.html'));
    add(join(dist, 'device/decoder.wasm'), readFileSync(decoderCore));
    write(files);
    writeFileSync(inWidget('files.json'), JSON.stringify(filesBelow(inWidget('')).filter((name) => name !== 'files.json')));
  };
}

export async function build(options?: Options, cache?: BundleCache): Promise<void> {
  rmSync(dist, { recursive: true, force: true });
  await createBuilder(options, cache)();
}

/** Builds into a new folder for this process and its children, which is removed when the process ends. */
export async function buildApart(options?: Options): Promise<void> {
  const folder = folderApart(join(tmpdir(), `staff-app-${userInfo().username}`), 'build');
  dist = process.env.DIST = folder;
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }));
  // Without a listener a signal would end the process without its "exit" event.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(1));
  // Packages for others are always built from the beginning, without stored results.
  const cache = options?.development ? openCache('development') : undefined;
  await build(options, cache);
  cache?.keep();
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  const start = performance.now();
  await build();
  console.log(`Built in ${Math.round(performance.now() - start)} ms`);
}
