// Usage: npm run tour [-- app/forum] [--sheet] [options of the test runner, as -g vip/add]
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildApart, dist } from '../build';
import { pathFrom, programOf } from '../files';
import { writeSheets } from './sheets';

const words = process.argv.slice(2).filter((word) => word !== '--sheet');
const firstOption = words.findIndex((word) => word.startsWith('-'));
/**
 * Only words before the first option are paths: `app/forum -g vip/add` gives `app/forum`, and `-g
 * vip/add` stays for the runner.
 */
const paths = (firstOption < 0 ? words : words.slice(0, firstOption)).map((path) => pathFrom('.', path));
const absent = paths.find((path) => !existsSync(path));
if (absent !== undefined) {
  console.error(`There is no "${absent}".\nUsage: npm run tour [-- app/forum] [--sheet] [options of the test runner]`);
  process.exit(1);
}
// `app/forum` becomes `app/forum,backoffice/forum`. The runner inherits this variable, so it must
// be set before the spawn.
if (paths.length) process.env.OWN = paths.flatMap((path) => [path, path.replace(/^app\//, 'backoffice/')]).join(',');

await buildApart({ development: true });
// Without `recursive`, this throws if the folder already exists or `dist` doesn't.
if (process.argv.includes('--sheet')) mkdirSync((process.env.PICTURES = join(dist, 'pictures')));
const runner = [
  programOf('@playwright/test'),
  'test',
  'tools/tour/tour.test.ts',
  '--workers=2',
  '--reporter=dot',
  `--output=${join(dist, 'results')}`,
];
const { status } = spawnSync(process.execPath, [...runner, ...words.slice(paths.length)], { stdio: 'inherit' });
// Sheets are written even after failed tests, so the exit status waits until they are done.
if (process.env.PICTURES) console.log((await writeSheets(process.env.PICTURES)).join('\n'));
// The status is null when a signal ended the runner, which counts as failure.
process.exit(status ?? 1);
