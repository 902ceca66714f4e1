// The formatter, the compiler and the linter. Each checks the given paths, or everything if there are none.
import { execFile } from 'node:child_process';
import { programOf } from '../files';
import type { Finding } from './_sources';

/**
 * Runs a program and reads its findings. If the program fails with a message that `read` doesn't understand, that
 * message becomes a finding.
 */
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

/** An error of the whole program, as two files whose names differ only by capitals, is always reported. */
const unread = { file: '', message: 'No types were checked: `npx tsc` tells why.' };

const lint = (words: string[]) =>
  run('oxlint', ['--type-aware', '--deny-warnings', '--no-error-on-unmatched-pattern', '--format=unix', ...words], (output) =>
    findings(/^(\S+):(\d+):\d+: (.*)$/gm)(output).map((one) => (one.file === 'tsconfig.json' ? unread : one)),
  );

const compile = () =>
  run('typescript', ['--noEmit', '--pretty', 'false'], findings(/^(\S+)\((\d+),\d+\): error TS\d+: (.*(?:\n .*)*)/gm));

/**
 * If there is a syntax error in any file, the compiler doesn't report type errors. So for single paths the linter
 * checks the types.
 */
export const askPrograms = async (paths: string[]): Promise<Finding[]> =>
  (await Promise.all([formatting(paths), ...(paths.length ? [lint(['--type-check', ...paths])] : [lint([]), compile()])])).flat();
