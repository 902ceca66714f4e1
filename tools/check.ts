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

const ofPrograms = askPrograms(paths);
const sources = readSources();
const findings: Finding[] = [];
for (const file of readdirSync('tools/checks').filter((name) => /^[a-z]\w*\.ts$/.test(name))) {
  findings.push(...(await (await import(`./checks/${file}`)).default(sources)));
}
findings.push(...(await ofPrograms));

const own = findings.filter(({ file }) => !file || isOwn(file));
for (const { file, line, message } of own) console.error(`${file}${line ? `:${line}` : ''}  ${message}`);
console.log(own.length ? `${own.length} to mend` : 'The check finds nothing');
process.exit(own.length ? 1 : 0);
