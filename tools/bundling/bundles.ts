import {
  build,
  type BuildFailure,
  type BuildOptions,
  formatMessages,
  type Message,
  type Metafile,
  type OutputFile,
  type Plugin,
} from 'esbuild';
import { statSync } from 'node:fs';
import { editionSuffix, grouped, isOwn, pathFrom } from '../files';
import { readMarkup } from './markup';

/** A source file, and the path of its bundle in the built folder, without the extension. */
export interface Entry {
  in: string;
  out: string;
}

export type Make = (entries: Entry[], options: BuildOptions) => Promise<{ outputFiles: OutputFile[]; metafile: Metafile }>;

/** Lets pages use the common runtime, which has already been loaded, and import markup files as `Markup`. */
export const core: Plugin = {
  name: 'core',
  setup(plugin) {
    plugin.onResolve({ filter: /^core$/ }, () => ({ path: 'core', namespace: 'core' }));
    // The bundler would copy a module's own members into every script. Inherited members aren't copied, which keeps the
    // many scripts small.
    plugin.onLoad({ filter: /.*/, namespace: 'core' }, () => ({
      contents: 'module.exports = Object.create(core)',
      loader: 'js',
    }));
    plugin.onLoad({ filter: /\.html$/ }, ({ path }) => ({
      contents: `import { trustedMarkup } from 'core'; export default trustedMarkup(${JSON.stringify(readMarkup(path))})`,
      loader: 'js',
    }));
  },
};

/** Reports each mistake once. The bundler repeats a mistake in a shared module for every page that uses it. */
async function tellOnce(kind: 'error' | 'warning', messages: Message[]): Promise<void> {
  const texts = await formatMessages(messages, { kind, color: process.stderr.isTTY });
  for (const text of new Set(texts)) console.error(text.trimEnd());
}

export async function plainly(entryPoints: Entry[], options: BuildOptions) {
  const isTold = options.logLevel !== 'silent';
  try {
    const made = await build({ ...options, entryPoints, write: false, metafile: true, logLevel: 'silent' });
    if (isTold) await tellOnce('warning', made.warnings);
    return made;
  } catch (failure) {
    if (isTold) await tellOnce('error', (failure as BuildFailure).errors);
    throw failure;
  }
}

/** These files and all sources that they import, directly or through others. */
export function reachedFrom(files: string[], graph: Metafile): Set<string> {
  const reached = new Set(files);
  for (const one of reached) for (const { path } of graph.inputs[one]?.imports ?? []) reached.add(path);
  return reached;
}

/** An entry and its variants for editions. They are always bundled together. */
type Family = Entry[];
const keyOf = (family: Family) => family.map((entry) => entry.in).join();

/** Files that every page needs. If one of them is broken, nothing can run, so it is never left out. */
const isGround = /^(device\/|app\/core\/index\.ts|app\/css\/main\.css)/;

/** The time of a file may be behind the clock by this much. */
const lagMilliseconds = 20;

/** The bundles of a family, with their paths in the built folder and their sources. */
export interface Bundled {
  at: number;
  sources: string[];
  files: { path: string; contents: Uint8Array }[];
}

/** Returns a function that bundles entries, each time only those with a changed source. */
export function createBundler(options: BuildOptions, make: Make = plainly, made = new Map<string, Bundled>()) {
  async function bundle(families: Family[], more?: BuildOptions): Promise<void> {
    if (!families.length) return;
    const at = Date.now() - lagMilliseconds;
    const { outputFiles, metafile } = await make(families.flat(), { ...options, ...more });
    const files = outputFiles.map(({ path, contents }) => ({ path: pathFrom(options.outdir!, path), contents }));
    const byEntry = grouped(files, ({ path }) => path.replace(/\.(js|css)(\.map)?$/, ''));
    for (const family of families) {
      const reached = reachedFrom(
        family.map((entry) => entry.in),
        metafile,
      );
      const sources = [...reached].filter((file) => file in metafile.inputs && !file.includes(':'));
      made.set(keyOf(family), { at, sources, files: family.flatMap(({ out }) => byEntry.get(out) ?? []) });
    }
  }

  /**
   * Divides the entries into halves until the broken ones are found, as the bundler doesn't tell which entry has caused
   * an error.
   */
  async function bundleWhatIsSound(families: Family[]): Promise<void> {
    try {
      await bundle(families, { logLevel: 'silent' });
    } catch (failure) {
      const [{ text, location }] = (failure as BuildFailure).errors;
      if (families.length === 1) return console.warn(`Passed over ${families[0][0].in}: ${location?.file ?? ''} ${text}`);
      const middle = families.length >> 1;
      await Promise.all([families.slice(0, middle), families.slice(middle)].map(bundleWhatIsSound));
    }
  }

  return async (entries: Entry[]): Promise<Bundled['files']> => {
    const families = [...grouped(entries, ({ out }) => out.replace(editionSuffix, '')).values()];
    const times = new Map<string, number>();
    const changedAt = (file: string) =>
      times.get(file) ?? times.set(file, statSync(file, { throwIfNoEntry: false })?.ctimeMs ?? Infinity).get(file)!;
    const stale = families.filter((family) => {
      const last = made.get(keyOf(family));
      return !last || last.sources.some((file) => changedAt(file) > last.at);
    });
    const present = new Set(families.map(keyOf));
    for (const key of made.keys()) if (!present.has(key)) made.delete(key);
    const counts = (family: Family) => family.some((entry) => isOwn(entry.in) || isGround.test(entry.in));
    await Promise.all([bundle(stale.filter(counts)), bundleWhatIsSound(stale.filter((family) => !counts(family)))]);
    return families.flatMap((family) => made.get(keyOf(family))?.files ?? []);
  };
}
