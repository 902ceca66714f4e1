// Checks, builds and tests one feature while others work in the same tree. It has its own folder for the built files,
// and ignores broken files of other features.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, rmSync, statSync } from 'node:fs';
import { buildApart } from './build';
import { folderApart, pathFrom, programOf } from './files';

const words = process.argv.slice(2);
const firstOption = words.findIndex((word) => word.startsWith('-'));
const paths = (firstOption < 0 ? words : words.slice(0, firstOption)).map((path) => pathFrom('.', path));
const forRunner = words.slice(paths.length);
const absent = paths.find((path) => !existsSync(path));
if (!paths.length || absent !== undefined) {
  if (absent !== undefined) console.error(`There is no "${absent}".`);
  console.error('Usage: npm run try -- app/forum [more folders or files] [options of the test runner, as -g "a test\'s name"]');
  process.exit(1);
}

/** For a feature's folder in the app, its folder in the back office is included. */
const own = paths.flatMap((path) => [path, path.replace(/^app\//, 'backoffice/')]).filter((path) => existsSync(path));
process.env.OWN = [...new Set(own)].join(',');

/** Runs a program, and returns whether it passed and the errors that it wrote. */
async function run(program: Parameters<typeof programOf>[0], ...words: string[]) {
  const running = spawn(process.execPath, [programOf(program), ...words], { stdio: ['inherit', 'inherit', 'pipe'] });
  let errors = '';
  running.stderr.setEncoding('utf8').on('data', (part: string) => {
    process.stderr.write(part);
    errors += part;
  });
  const [code] = await once(running, 'close');
  return { passes: code === 0, errors };
}

// The bundler has already reported its own errors.
const building = buildApart({ development: true }).then(
  () => true,
  (error: Error) => ('errors' in error ? false : Promise.reject(error)),
);
const [check, isBuilt] = await Promise.all([run('tsx', 'tools/check.ts', ...new Set(own)), building]);

const tests = own.map((path) => `${process.cwd()}/${path}${statSync(path).isDirectory() ? '/' : ''}`);
const results = folderApart('test-results', paths[0].replaceAll('/', '-'));
// With two workers others can try their features at the same time. A `--workers` among the given options takes precedence.
const runner = ['test', ...tests, 'tools/tour/tour.test.ts', '--workers=2', '--reporter=dot', '--pass-with-no-tests'];
const isTested = isBuilt && (await run('@playwright/test', ...runner, `--output=${results}`, ...forRunner)).passes;
// The results of failed tests are kept for the developer.
if (isTested || !isBuilt) rmSync(results, { recursive: true, force: true });

const failed = [!check.passes && 'the check', !isBuilt && 'the build', isBuilt && !isTested && 'the tests'].filter(Boolean);
// The tests have written much since the check, so its errors are repeated where the developer looks.
if (isBuilt && !check.passes) process.stderr.write(`\n${check.errors}`);
console.log(failed.length ? `Failed: ${failed.join(' and ')}` : `All is well with ${paths.join(', ')}`);
process.exit(failed.length ? 1 : 0);
