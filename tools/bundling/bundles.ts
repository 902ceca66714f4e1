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

/** A source file, and the path of its bundle in the built folder, without extension. */
export interface Entry {
  in: string;
  out: string;
}

export type Make = (entries: Entry[], options: BuildOptions) => Promise<{ outputFiles: OutputFile[]; metafile: Metafile }>;

/** Pages reach the shared runtime that their page start has already loaded, and import markup files as its markup. */
export const core: Plugin = {
  name: 'core',
  setup(plugin) {
    plugin.onResolve({ filter: /^core$/ }, () => ({ path: 'core', namespace: 'core' }));
    // The bundler copies a module's own members into every script. Inherited ones cost nothing, and there are many pages.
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

/** The bundler tells a mistake in a shared module for each of the pages that reach it. */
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

/** These files and every source that they import, however far down. */
export function reachedFrom(files: string[], graph: Metafile): Set<string> {
  const reached = new Set(files);
  for (const one of reached) for (const { path } of graph.inputs[one]?.imports ?? []) reached.add(path);
  return reached;
}

/** An entry with those of its editions. They are bundled together, or not at all. */
type Family = Entry[];
const keyOf = (family: Family) => family.map((entry) => entry.in).join();

/** Without these no page runs, so nobody gains by passing them over. */
const isGround = /^(device\/|app\/core\/index\.ts|app\/css\/main\.css)/;

/** A file's clock may lag behind ours by a tick. */
const lag = 20;

/** A family's bundles, each with its path in the built folder, and what they were made of. */
export interface Bundled {
  at: number;
  sources: string[];
  files: { path: string; contents: Uint8Array }[];
}

/** Bundles entries again and again with the same options, but only those of which a source has changed. */
export function createBundler(options: BuildOptions, make: Make = plainly, made = new Map<string, Bundled>()) {
  async function bundle(families: Family[], more?: BuildOptions): Promise<void> {
    if (!families.length) return;
    const at = Date.now() - lag;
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

  /** By halves, for the bundler doesn't tell which entry led to an error. */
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
