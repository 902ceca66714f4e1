// Finds mistakes without running the app: in the whole project, or only in the folders and files that are named.
import { existsSync, readdirSync } from 'node:fs';
import { askPrograms } from './checks/_programs';
import { type Finding, readSources } from './checks/_sources';
import { isOwn, pathFrom } from './files';

const paths = process.argv.slice(2).map((path) => pathFrom('.', path));
const absent = paths.find((path) => !existsSync(path || '.'));
if (absent) {
  console.error(`There is no "${absent}".`);
  process.exit(1);
}
process.env.OWN = paths.join(',');

/**
 * The programs start before the sources are read, so they run while the checks work; their
 * findings are awaited with the others.
 */
const ofPrograms = askPrograms(paths);
const sources = readSources();
/**
 * Leaves out helpers such as _pages.ts, and checks.test.ts because of its second dot.
 */
const checks = readdirSync('tools/checks').filter((name) => /^[a-z]\w*\.ts$/.test(name));
const findings: Finding[][] = await Promise.all([
  ...checks.map(async (file) => (await import(`./checks/${file}`)).default(sources)),
  ofPrograms,
]);

/**
 * The checks look at all sources, so findings elsewhere are dropped here. One without a file, as
 * when a program fails, stays.
 */
const own = findings.flat().filter(({ file }) => !file || isOwn(file));
for (const { file, line, message } of own) console.error(`${file}${line ? `:${line}` : ''}  ${message}`);
if (own.length) console.error(`${own.length} to mend`);
else console.log('The check finds nothing');
process.exit(own.length ? 1 : 0);
