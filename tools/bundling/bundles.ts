import {
  build,
  type BuildContext,
  type BuildFailure,
  type BuildOptions,
  context,
  type Metafile,
  type OutputFile,
  type Plugin,
} from 'esbuild';
import { readFile } from 'node:fs/promises';
import { isOwn } from '../files';

/** A source file, and the path of its bundle in the built folder, without extension. */
export interface Entry {
  in: string;
  out: string;
}

export interface Bundled {
  files: OutputFile[];
  graph: Metafile;
}

/** Pages reach the shared runtime that their page start has already loaded, and import markup files as its markup. */
export const core: Plugin = {
  name: 'core',
  setup(plugin) {
    plugin.onResolve({ filter: /^core$/ }, () => ({ path: 'core', namespace: 'core' }));
    plugin.onLoad({ filter: /.*/, namespace: 'core' }, () => ({ contents: 'module.exports = core', loader: 'js' }));
    plugin.onLoad({ filter: /\.html$/ }, async ({ path }) => ({
      contents: `import { trustedMarkup } from 'core'; export default trustedMarkup(${JSON.stringify(await readFile(path, 'utf8'))})`,
      loader: 'js',
    }));
  },
};

/** The entries that can be built, and one's own in any case. The bundler doesn't tell which entry led to an error. */
async function withoutBroken(entries: Entry[], options: BuildOptions): Promise<Entry[]> {
  if (entries.every((entry) => isOwn(entry.in))) return entries;
  try {
    await build({ ...options, entryPoints: entries, write: false, logLevel: 'silent' });
    return entries;
  } catch (failure) {
    if (entries.length === 1) {
      const [{ text, location }] = (failure as BuildFailure).errors;
      console.warn(`Passed over ${entries[0].in}: ${location?.file}: ${text}`);
      return [];
    }
    const middle = entries.length >> 1;
    const halves = [entries.slice(0, middle), entries.slice(middle)];
    return (await Promise.all(halves.map((half) => withoutBroken(half, options)))).flat();
  }
}

/** Bundles entries again and again with the same options; what was read before is not read anew. */
export function createBundler(options: BuildOptions) {
  let last: { key: string; context: BuildContext } | undefined;
  const dispose = async () => last?.context.dispose();

  async function bundle(entries: Entry[]): Promise<Bundled> {
    const entryPoints = await withoutBroken(entries, options);
    const key = JSON.stringify(entryPoints);
    if (key !== last?.key) {
      await dispose();
      last = { key, context: await context({ ...options, entryPoints, write: false, metafile: true }) };
    }
    const { outputFiles, metafile } = await last.context.rebuild();
    return { files: outputFiles!, graph: metafile! };
  }

  return { bundle, dispose };
}
