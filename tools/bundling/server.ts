// Node needs seconds to load the hundreds of files of the back office, so the developer's server is bundled into one file.
import { build, type Plugin } from 'esbuild';
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { featureFiles } from '../../backoffice/server/features';

const inOneFile: Plugin = {
  name: 'in one file',
  setup(plugin) {
    plugin.onLoad({ filter: /[\\/]backoffice[\\/]server[\\/]features\.ts$/ }, () => ({
      contents: `export async function loadFeatures() {
        ${featureFiles()
          .map((file) => `await import(${JSON.stringify(`./${file}`)});`)
          .join('\n')}
      }`,
      resolveDir: resolve(),
    }));
    // A source must still find the files beside it, so it keeps its original address.
    plugin.onLoad({ filter: /\.ts$/ }, ({ path }) => ({
      contents: readFileSync(path, 'utf8').replaceAll('import.meta.url', JSON.stringify(pathToFileURL(path).href)),
      loader: 'ts',
    }));
  },
};

export const bundleServer = (source: string, outfile: string) =>
  build({
    entryPoints: [source],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    packages: 'external',
    sourcemap: 'inline',
    sourcesContent: false,
    charset: 'utf8',
    logLevel: 'warning',
    plugins: [inOneFile],
  });
