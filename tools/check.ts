// Finds mistakes without running the app: in the whole project, or only in the folders and files that are named.
import { readdirSync } from 'node:fs';
import { relative } from 'node:path';
import { formatting, lint, types } from './checks/_programs';
import { type Finding, readSources } from './checks/_sources';
import { isOwn } from './files';

const paths = process.argv.slice(2).map((path) => relative('.', path));
process.env.OWN = paths.join(',');

const ofPrograms = Promise.all([formatting, types, lint].map((program) => program(paths)));
const sources = readSources();
const findings: Finding[] = [];
for (const file of readdirSync('tools/checks').filter((name) => /^[a-z]\w*\.ts$/.test(name))) {
  findings.push(...(await import(`./checks/${file}`)).default(sources));
}
findings.push(...(await ofPrograms).flat());

const own = findings.filter(({ file }) => !file || isOwn(file));
for (const { file, line, message } of own) console.error(`${file}${line ? `:${line}` : ''}  ${message}`);
console.log(own.length ? `${own.length} to mend` : 'The check finds nothing');
process.exit(own.length ? 1 : 0);
