// A script and its edition's add-on are two bundles in one page. A module that both import would run twice, and the
// add-on would not see the data that the page keeps in it. So the script shares its instance of the module, and the
// add-on uses that.
import type { Metafile, Plugin } from 'esbuild';
import { resolve } from 'node:path';
import { editionSuffix, pathFrom } from '../files';
import { type Entry, type Make, plainly, reachedFrom } from './bundles';

const lent = '(globalThis.lentModules ??= {})';
const quoted = JSON.stringify;

/** Finds the add-ons that have modules in common with their script. */
function loansAmong(entries: Entry[], graph: Metafile) {
  const byAddress = new Map(entries.map((entry) => [entry.out, entry]));
  const outputs = new Map(Object.values(graph.outputs).map((output) => [output.entryPoint, output]));
  return entries.flatMap((addOn) => {
    const base = byAddress.get(addOn.out.replace(editionSuffix, ''));
    if (!base || base === addOn || !outputs.has(base.in)) return [];
    const reached = reachedFrom([base.in], graph);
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

/**
 * Makes the add-on use the shared modules. If a module isn't shared, the add-on runs its own copy, as when another
 * edition opens the add-on by its full name, without the script.
 */
const borrowing = (modules: Set<string>, graph: Metafile): Plugin => ({
  name: 'borrowing',
  setup(plugin) {
    plugin.onResolve({ filter: /^(\.|kit$)/, namespace: 'file' }, ({ path, importer }) => {
      const file = graph.inputs[pathFrom('.', importer)]?.imports.find(({ original }) => original === path)?.path;
      if (!file || !modules.has(file)) return undefined;
      // The kit's index names all parts of the kit. Those that the add-on doesn't use must be left out.
      return { path: file, namespace: 'borrowed', sideEffects: !file.startsWith('app/kit/') };
    });
    plugin.onLoad({ filter: /.*/, namespace: 'borrowed' }, ({ path }) => ({
      contents: `module.exports = ${lent}[${quoted(path)}] ?? require(${quoted(`./${path}`)})`,
      resolveDir: resolve(),
    }));
  },
});

/** Bundles pages. Scripts and add-ons with common modules are bundled a second time, and the result replaces the first one. */
export const sharingWithAddOns: Make = async (entries, options) => {
  const { outputFiles, metafile } = await plainly(entries, options);
  const loans = loansAmong(entries, metafile);
  const modulesOf = (script: string) => [...new Set(loans.flatMap(({ base, modules }) => (base.in === script ? modules : [])))];
  const lenders = [...new Set(loans.map(({ base }) => base))].map((base) => ({ ...base, in: `lender:${base.in}` }));
  const borrowers = loans.map(({ addOn }) => addOn);
  const again = async (some: Entry[], plugin: Plugin) =>
    (await plainly(some, { ...options, plugins: [plugin, ...(options.plugins ?? [])] })).outputFiles;
  const shared = await Promise.all([
    again(lenders, lending(modulesOf)),
    again(borrowers, borrowing(new Set(loans.flatMap(({ modules }) => modules)), metafile)),
  ]);
  const byPath = new Map([...outputFiles, ...shared.flat()].map((file) => [file.path, file]));
  return { outputFiles: [...byPath.values()], metafile };
};
