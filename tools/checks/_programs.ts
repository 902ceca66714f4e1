// The formatter, the compiler and the linter, each asked about some paths or, without any, about everything.
import { execFile } from 'node:child_process';
import { programOf } from '../files';
import type { Finding } from './_sources';

/** A program that fails and says nothing that `read` understands must not pass for content. */
const run = (program: Parameters<typeof programOf>[0], words: string[], read: (output: string) => Finding[]) =>
  new Promise<Finding[]>((done) => {
    execFile(process.execPath, [programOf(program), ...words], { maxBuffer: 1 << 26 }, (error, output, complaints) => {
      const found = read(output);
      done(
        error && !found.length ? [{ file: '', message: `${program}: ${output}${complaints}`.trim() || error.message }] : found,
      );
    });
  });

const findings = (pattern: RegExp) => (output: string) =>
  [...output.matchAll(pattern)].map(([, file, line, message]) => ({ file, line: Number(line), message }));

const formatting = (paths: string[]) =>
  run('oxfmt', ['--list-different', '--no-error-on-unmatched-pattern', ...paths], (output) =>
    output.split('\n').flatMap((file) => (file ? [{ file, message: `is not formatted: npx oxfmt ${file}` }] : [])),
  );

/** A fault of the whole program, as two files whose names differ only by capitals, is everybody's business. */
const unread = { file: '', message: 'No types were checked: `npx tsc` tells why.' };

const lint = (words: string[]) =>
  run('oxlint', ['--type-aware', '--deny-warnings', '--no-error-on-unmatched-pattern', '--format=unix', ...words], (output) =>
    findings(/^(\S+):(\d+):\d+: (.*)$/gm)(output).map((one) => (one.file === 'tsconfig.json' ? unread : one)),
  );

const compile = () =>
  run('typescript', ['--noEmit', '--pretty', 'false'], findings(/^(\S+)\((\d+),\d+\): error TS\d+: (.*(?:\n .*)*)/gm));

/** Anybody's syntax error makes the compiler keep all type errors to itself. The linter tells them file by file. */
export const askPrograms = async (paths: string[]): Promise<Finding[]> =>
  (await Promise.all([formatting(paths), ...(paths.length ? [lint(['--type-check', ...paths])] : [lint([]), compile()])])).flat();
