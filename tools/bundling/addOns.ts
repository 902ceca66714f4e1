// A script and its edition's add-on are two bundles in one page. A module that both import would run twice, and what the
// page sets in it the add-on would not see. So the script lends its instance, and the add-on borrows it.
import { build, type BuildOptions, type Metafile, type Plugin } from 'esbuild';
import { relative, resolve } from 'node:path';
import { editions } from '../files';
import type { Bundled, Entry } from './bundles';

const lent = '(globalThis.lentModules ??= {})';
const quoted = JSON.stringify;

/** Every source that a file imports, however far down, and the file itself. */
function reachedFrom(file: string, graph: Metafile): Set<string> {
  const reached = new Set([file]);
  for (const one of reached) for (const { path } of graph.inputs[one]?.imports ?? []) reached.add(path);
  return reached;
}

/** Each add-on that has modules in common with its script. */
function loansAmong(entries: Entry[], graph: Metafile) {
  const suffix = new RegExp(`_(${Object.keys(editions()).join('|')})$`);
  const byAddress = new Map(entries.map((entry) => [entry.out, entry]));
  const outputs = new Map(Object.values(graph.outputs).map((output) => [output.entryPoint, output]));
  return entries.flatMap((addOn) => {
    const base = byAddress.get(addOn.out.replace(suffix, ''));
    if (!base || base === addOn || !outputs.has(base.in)) return [];
    const reached = reachedFrom(base.in, graph);
    const modules = Object.entries(outputs.get(addOn.in)?.inputs ?? {})
      .filter(([file, { bytesInOutput }]) => bytesInOutput && /^app\/.*\.ts$/.test(file) && reached.has(file))
      .map(([file]) => file);
    return modules.length ? [{ base, addOn, modules }] : [];
  });
}

const lending = (modulesOf: (script: string) => string[]): Plugin => ({
  name: 'lending',
  setup(plugin) {
    plugin.onResolve({ filter: /^lender:/ }, ({ path }) => ({ path: path.slice('lender:'.length), namespace: 'lender' }));
    plugin.onLoad({ filter: /.*/, namespace: 'lender' }, ({ path }) => {
      const loans = modulesOf(path).map(
        (file, at) => `import * as m${at} from ${quoted(`./${file}`)}; ${lent}[${quoted(file)}] = m${at};`,
      );
      return { contents: [`import ${quoted(`./${path}`)};`, ...loans].join('\n'), resolveDir: resolve() };
    });
  },
});

/** An edition's page that another edition opens by its full name comes without the script, and runs its own copy. */
const borrowing = (modules: string[], graph: Metafile): Plugin => ({
  name: 'borrowing',
  setup(plugin) {
    plugin.onResolve({ filter: /^(\.|kit$)/, namespace: 'file' }, ({ path, importer }) => {
      const file = graph.inputs[relative('.', importer)]?.imports.find(({ original }) => original === path)?.path;
      return file && modules.includes(file) ? { path: file, namespace: 'borrowed', sideEffects: false } : undefined;
    });
    plugin.onLoad({ filter: /.*/, namespace: 'borrowed' }, ({ path }) => ({
      contents: `module.exports = ${lent}[${quoted(path)}] ?? require(${quoted(`./${path}`)})`,
      resolveDir: resolve(),
    }));
  },
});

/** The bundles that take the place of those first made of these entries. */
export async function shareWithAddOns(entries: Entry[], graph: Metafile, options: BuildOptions): Promise<Bundled['files']> {
  const loans = loansAmong(entries, graph);
  const modulesOf = (script: string) => [...new Set(loans.flatMap(({ base, modules }) => (base.in === script ? modules : [])))];
  const lenders = [...new Set(loans.map(({ base }) => base))].map((base) => ({ ...base, in: `lender:${base.in}` }));
  const bundle = async (entryPoints: Entry[], plugin: Plugin) =>
    (await build({ ...options, entryPoints, plugins: [plugin, ...(options.plugins ?? [])], write: false })).outputFiles;
  const bundles = await Promise.all([
    bundle(lenders, lending(modulesOf)),
    ...loans.map(({ addOn, modules }) => bundle([addOn], borrowing(modules, graph))),
  ]);
  return bundles.flat();
}
