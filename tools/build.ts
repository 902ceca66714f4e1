import { build as bundle, context, type BuildContext, type BuildOptions, type Plugin } from 'esbuild';
import { copyFileSync, cpSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { addressOf, beside, filesBelow } from './files';
import { buildIcons } from './icons';

/** Where the built files go. What runs at the same time as another build needs a folder of its own. */
export let dist = process.env.DIST || 'dist';
export const buildInto = (folder: string): void => void (dist = process.env.DIST || folder);
const inWidget = (path: string) => join(dist, 'widget', path);

/** Scripts that hold a whole library. They change seldom and take longest, so they are built once. */
const libraries = ['echarts', 'provinces', 'site_data_address'].map((name) => `app/core/script/${name}.ts`);

/** Pages reach the shared runtime that their page start has already loaded. */
const core: Plugin = {
  name: 'core',
  setup(build) {
    build.onResolve({ filter: /^core$/ }, () => ({ path: 'core', namespace: 'core' }));
    build.onLoad({ filter: /.*/, namespace: 'core' }, () => ({ contents: 'module.exports = core', loader: 'js' }));
  },
};

function write(path: string, content: string): void {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, content);
}

/** Puts the common head around a page's own markup. */
function page(markup: string, address: string): string {
  const root = '../'.repeat(address.split('/').length - 1);
  const body = markup.trimStart().startsWith('<body') ? markup.trim() : `<body>\n${markup.trim()}\n</body>`;
  return `<!doctype html>
<html lang="zh-CN" class="dn">
<head>
<meta charset="utf-8">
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

function sources() {
  const scripts: Record<string, string> = {};
  const styles: Record<string, string> = {};
  const pages: [source: string, address: string][] = [];
  const copies: [source: string, target: string][] = [];
  for (const source of filesBelow('app')) {
    const name = source.split('/').pop()!;
    const address = addressOf(source);
    if (!address || name.startsWith('_') || /\.test\.ts$|\.d\.ts$/.test(name)) continue;
    const from = join('app', source);
    if (name.endsWith('.ts')) scripts[beside(address, 'script')] = from;
    else if (name.endsWith('.css')) styles[beside(address, 'css')] = from;
    else if (name.endsWith('.html')) pages.push([from, address]);
    else copies.push([from, address]);
  }
  for (const name of existsSync('app/css') ? filesBelow('app/css') : []) {
    if (/^(main|common_custom|header)(_\w+)?\.css$/.test(name)) styles[`css/${name.slice(0, -4)}`] = `app/css/${name}`;
  }
  return { scripts, styles, pages, copies };
}

export interface Builder {
  /** Builds what changed; files that came or went are noticed too. */
  rebuild(): Promise<void>;
  dispose(): Promise<void>;
}

export async function createBuilder(options: { development?: boolean } = {}): Promise<Builder> {
  const common: BuildOptions = {
    bundle: true,
    outdir: dist,
    target: ['chrome120', 'safari16'],
    charset: 'utf8',
    legalComments: 'none',
    minify: !options.development,
    sourcemap: options.development ? 'linked' : false,
    logLevel: 'warning',
    external: ['*.png', '*.gif', '*.svg', '*.woff2', '*.woff'],
  };
  let contexts: BuildContext[] = [];
  let entries = '';

  async function contextsFor(scripts: Record<string, string>, styles: Record<string, string>) {
    const now = JSON.stringify([scripts, styles]);
    if (now === entries) return contexts;
    await Promise.all(contexts.map((one) => one.dispose()));
    entries = now;
    const pairs = (map: Record<string, string>, isLibrary = false) =>
      Object.entries(map)
        .filter(([, source]) => libraries.includes(source) === isLibrary)
        .map(([out, source]) => ({ in: source, out: `widget/${out}` }));
    contexts = await Promise.all([
      context({
        ...common,
        entryPoints: [{ in: 'app/core/index.ts', out: 'widget/script/entrance' }],
        format: 'iife',
        globalName: 'core',
      }),
      context({ ...common, entryPoints: pairs(scripts), format: 'iife', plugins: [core] }),
      context({ ...common, entryPoints: pairs(styles) }),
      context({
        ...common,
        entryPoints: ['device/main.ts', 'device/bridge.ts', 'device/worker.ts'].map((file) => ({
          in: file,
          out: file.slice(0, -3),
        })),
        format: 'iife',
      }),
    ]);
    await bundle({
      ...common,
      entryPoints: pairs(scripts, true),
      format: 'iife',
      plugins: [core],
      minify: true,
      sourcemap: false,
    });
    return contexts;
  }

  return {
    async rebuild() {
      const { scripts, styles, pages, copies } = sources();
      await buildIcons(inWidget('css'));
      await Promise.all((await contextsFor(scripts, styles)).map((one) => one.rebuild()));
      for (const [source, address] of pages) {
        const markup = readFileSync(source, 'utf8');
        write(inWidget(address), isTemplate(address) ? markup : page(markup, address));
      }
      for (const [source, target] of copies) {
        mkdirSync(dirname(inWidget(target)), { recursive: true });
        copyFileSync(source, inWidget(target));
      }
      for (const folder of ['css/images', 'css/home', 'image']) {
        if (existsSync(`app/${folder}`)) cpSync(`app/${folder}`, inWidget(folder), { recursive: true });
      }
      write(inWidget('res/config.json'), readFileSync('app/res/config.json', 'utf8'));
      cpSync('device/index.html', join(dist, 'device/index.html'));
      write(inWidget('files.json'), JSON.stringify(filesBelow(inWidget('')).filter((name) => name !== 'files.json')));
    },
    dispose: async () => void (await Promise.all(contexts.map((one) => one.dispose()))),
  };
}

export async function build(options?: { development?: boolean }): Promise<void> {
  rmSync(dist, { recursive: true, force: true });
  const builder = await createBuilder(options);
  await builder.rebuild();
  await builder.dispose();
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  const start = performance.now();
  await build();
  console.log(`Built in ${Math.round(performance.now() - start)} ms`);
}
