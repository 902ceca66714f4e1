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

const lending = (modules: string[]): Plugin => ({
  name: 'lending',
  setup(plugin) {
    plugin.onResolve({ filter: /^lender:/ }, ({ path }) => ({ path: path.slice('lender:'.length), namespace: 'lender' }));
    plugin.onLoad({ filter: /.*/, namespace: 'lender' }, ({ path }) => {
      const loans = modules.map(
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

/** Answers the bundles that take the place of those first made. A script and its add-ons that haven't changed keep theirs. */
export function createSharing(options: BuildOptions) {
  const made = new Map<Entry['in'], { from: string; files: Bundled['files'] }>();
  const bundle = async (entry: Entry, plugin: Plugin) =>
    (await build({ ...options, entryPoints: [entry], plugins: [plugin, ...(options.plugins ?? [])], write: false })).outputFiles;

  return async (entries: Entry[], { files, graph }: Bundled): Promise<Bundled['files']> => {
    const all = loansAmong(entries, graph);
    const hashes = new Map(files.map(({ path, hash }) => [path, hash]));
    const hashOf = ({ out }: Entry) => ['.js', '.js.map'].map((ending) => hashes.get(resolve(options.outdir!, out + ending)));

    async function share(base: Entry): Promise<Bundled['files']> {
      const loans = all.filter((loan) => loan.base === base);
      const from = [base, ...loans.map(({ addOn }) => addOn)].flatMap(hashOf).join();
      if (made.get(base.in)?.from !== from) {
        const bundles = await Promise.all([
          bundle({ ...base, in: `lender:${base.in}` }, lending([...new Set(loans.flatMap(({ modules }) => modules))])),
          ...loans.map(({ addOn, modules }) => bundle(addOn, borrowing(modules, graph))),
        ]);
        made.set(base.in, { from, files: bundles.flat() });
      }
      return made.get(base.in)!.files;
    }

    return (await Promise.all([...new Set(all.map(({ base }) => base))].map(share))).flat();
  };
}
