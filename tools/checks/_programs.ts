// The formatter, the compiler and the linter, each asked about some paths or, without any, about everything.
import { transformSync } from 'esbuild';
import { execFile } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { filesBelow } from '../files';
import type { Finding } from './_sources';

/** A program that fails and says nothing that `read` understands must not pass for content. */
const run = (program: string, words: string[], read: (output: string) => Finding[]) =>
  new Promise<Finding[]>((done) => {
    execFile(`node_modules/.bin/${program}`, words, { maxBuffer: 1 << 26 }, (error, output, complaints) => {
      const found = read(output);
      done(
        error && !found.length ? [{ file: '', message: `${program}: ${output}${complaints}`.trim() || error.message }] : found,
      );
    });
  });

const findings = (pattern: RegExp) => (output: string) =>
  [...output.matchAll(pattern)].map(([, file, line, message]) => ({ file, line: Number(line), message }));

export const formatting = (paths: string[]) =>
  run('oxfmt', ['--list-different', '--no-error-on-unmatched-pattern', ...paths], (output) =>
    output.split('\n').flatMap((file) => (file ? [{ file, message: `is not formatted: npx oxfmt ${file}` }] : [])),
  );

export const lint = (paths: string[]) =>
  run(
    'oxlint',
    ['--type-aware', '--deny-warnings', '--no-error-on-unmatched-pattern', '--format=unix', ...paths],
    findings(/^(\S+):(\d+):\d+: (.*)$/gm),
  );

function canBeRead(file: string): boolean {
  try {
    transformSync(readFileSync(file, 'utf8'), { loader: 'ts' });
    return true;
  } catch {
    return false;
  }
}

const compile = (project: string) =>
  run('tsc', ['--noEmit', '--pretty', 'false', '-p', project], findings(/^(\S+)\((\d+),\d+\): error TS\d+: (.*(?:\n .*)*)/gm));

/** One syntax error silences all type errors. So a narrowed program holds nothing of others but what declares types for all. */
export async function types(paths: string[]): Promise<Finding[]> {
  if (!paths.length) return compile('.');
  const below = (path: string) => (statSync(path).isDirectory() ? filesBelow(path).map((file) => `${path}/${file}`) : [path]);
  const declares = (file: string) => /^declare (global|module)/m.test(readFileSync(file, 'utf8'));
  const scripts = (folders: string[]) => folders.flatMap(below).filter((file) => file.endsWith('.ts'));
  const forAll = scripts(['app', 'device', 'backoffice']).filter(declares).filter(canBeRead);
  const project = `.work/tsconfig-${process.pid}.json`;
  const files = [...new Set([...scripts(paths), ...forAll])].map((file) => `../${file}`);
  mkdirSync('.work', { recursive: true });
  writeFileSync(project, JSON.stringify({ extends: '../tsconfig.json', include: [], files }));
  return compile(project).finally(() => rmSync(project));
}
