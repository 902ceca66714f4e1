// Writes the archive that a native app installs: the app's files with the configuration of one edition.
import { zipSync } from 'fflate';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { parseArgs } from 'node:util';
import { buildApart, dist } from './build';
import { editions, filesBelow } from './files';

/**
 * The return type `never` tells the compiler that nothing runs after a call, so the checks below
 * need no `else` or `return`.
 */
function fail(reason: string): never {
  console.error(`${reason}\nUsage: npm run package -- --edition CODE --server ADDRESS [--out FILE]`);
  process.exit(1);
}

/**
 * `parseArgs` throws on an unknown option or a missing value. Its message is then shown with the
 * usage in place of a stack trace.
 */
function options() {
  try {
    return parseArgs({ options: { edition: { type: 'string' }, server: { type: 'string' }, out: { type: 'string' } } }).values;
  } catch (error) {
    return fail((error as Error).message);
  }
}

/** What the libraries in the app ask to be passed on with them: their licences and notices. */
function licences(): string {
  const about = (folder: string) => JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const names = new Set(Object.keys(about('.').dependencies));
  const texts: string[] = [];
  // A Set also visits what is added to it during the loop. Dependencies of dependencies are thus
  // reached, while a name that is already in the set isn't visited twice, so circular dependencies
  // end too.
  for (const name of names) {
    const folder = join('node_modules', name);
    const { version, license, dependencies = {} } = about(folder);
    for (const needed of Object.keys(dependencies)) names.add(needed);
    // Takes files from the package's root or its `licenses` folder, in any case and with any
    // ending: `LICENSE`, `licence.md` and `licenses/NOTICE.txt` all match.
    const files = filesBelow(folder).filter((file) => /^(licenses\/)?(licen[cs]e|notice|copyright)[^/]*$/i.test(file));
    texts.push(
      [`${name} ${version}, ${license}`, ...files.map((file) => readFileSync(join(folder, file), 'utf8').trim())].join('\n\n'),
    );
  }
  return texts.join(`\n\n${'-'.repeat(80)}\n\n`);
}

const { edition = '', server = '', out } = options();
const known = editions();
// A missing option arrives as an empty string and is refused here as well. `hasOwn` keeps
// inherited names such as `toString` from passing as editions.
if (!Object.hasOwn(known, edition)) fail(`Name one of these editions: ${Object.keys(known).join(', ')}.`);
if (!/^https?:\/\/[^\s/]/.test(server)) fail('Name the address of the brand\'s server, such as "https://api.example.com".');
if (server.startsWith('http:'))
  console.warn('Warning: over "http:" the app sends passwords unencrypted. Use "https:" outside of tests.');

/**
 * Later entries win: the edition overrides the common configuration, and the given server
 * overrides both.
 */
const settings = { ...JSON.parse(readFileSync('app/res/config.json', 'utf8')), ...known[edition], api_url: server };
const file = out ?? `packages/${edition}-${settings.version}.zip`;

// Comes after the checks, so that a wrong option fails before the long build, and before the
// reading of `dist`, which the build fills.
await buildApart({ shipping: true });
const folder = join(dist, 'widget');
const files = Object.fromEntries(filesBelow(folder).map((name) => [name, new Uint8Array(readFileSync(join(folder, name)))]));
// Replaces the configuration only in the archive. The built folder keeps its own copy.
files['res/config.json'] = new TextEncoder().encode(JSON.stringify(settings, null, 2));
files['licences.txt'] = new TextEncoder().encode(licences());

const archive = zipSync(files);
mkdirSync(dirname(file), { recursive: true });
writeFileSync(file, archive);
// Megabytes are counted in millions of bytes: 12,340,000 bytes are printed as 12.3 MB.
console.log(`${file}: ${Object.keys(files).length} files, ${(archive.length / 1e6).toFixed(1)} MB`);
