import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { filesBelow, isForDevelopers } from '../files';

/** The app's scripts, markup and style sheets, by their paths from the project's root. */
export type Sources = Map<string, string>;

export interface Finding {
  file: string;
  line?: number;
  /** What is wrong, and how to correct it. */
  message: string;
}

/** Replaces comments by blanks, so that examples in them aren't checked and the lines keep their numbers. */
const withoutComments = (text: string): string =>
  text.replace(/^\s*\/\*[^]*?\*\/|^\s*\/\/(?! trusted:).*|<!--[^]*?-->/gm, (comment) => comment.replace(/[^\n]/g, ' '));

export function readSources(): Sources {
  const files = filesBelow('app').filter((file) => /\.(ts|html|css)$/.test(file) && !isForDevelopers(file));
  return new Map(files.map((file) => [`app/${file}`, withoutComments(readFileSync(`app/${file}`, 'utf8'))]));
}

/** Calls `judge` for each match, and makes a finding of each message that it returns. */
export function search(
  sources: Sources,
  files: RegExp,
  pattern: RegExp,
  judge: (match: RegExpExecArray, file: string) => string | false | undefined,
): Finding[] {
  return [...sources].flatMap(([file, text]) =>
    [...(files.test(file) ? text.matchAll(pattern) : [])].flatMap((match) => {
      const message = judge(match, file);
      return message ? [{ file, line: text.slice(0, match.index).split('\n').length, message }] : [];
    }),
  );
}

export const importPattern = /(?:\bfrom|\bimport)\s*\(?\s*['"](core|kit|\.[^'"]*)['"]/g;

/** The path of an import from the project's root; "core" and "kit" are returned unchanged. */
export const targetOf = (file: string, name: string): string =>
  name.startsWith('.') ? posix.join(posix.dirname(file), name) : name;

/** The sources that a file imports by a relative path. */
export const importsOf = (sources: Sources, file: string): string[] =>
  [...(sources.get(file) ?? '').matchAll(importPattern)].flatMap(([, name]) =>
    ['', '.ts', '/index.ts'].map((ending) => targetOf(file, name) + ending).filter((path) => sources.has(path)),
  );

/** These files and all that they import, directly or through others. */
export function reachedFrom(sources: Sources, files: string[]): Set<string> {
  const reached = new Set(files);
  for (const file of reached) for (const imported of importsOf(sources, file)) reached.add(imported);
  return reached;
}
