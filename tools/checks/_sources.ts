import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { filesBelow, isForDevelopers } from '../files';

/** The app's scripts, markup and style sheets, by their paths from the project's root. */
export type Sources = Map<string, string>;

export interface Finding {
  file: string;
  line?: number;
  /** What is wrong, and what to do. */
  message: string;
}

/** Comments give way to blanks, so that an example in one is no finding and the lines keep their numbers. */
const withoutComments = (text: string): string =>
  text.replace(/^\s*\/\*[^]*?\*\/|^\s*\/\/(?! trusted:).*|<!--[^]*?-->/gm, (comment) => comment.replace(/[^\n]/g, ' '));

export function readSources(): Sources {
  const files = filesBelow('app').filter((file) => /\.(ts|html|css)$/.test(file) && !isForDevelopers(file));
  return new Map(files.map((file) => [`app/${file}`, withoutComments(readFileSync(`app/${file}`, 'utf8'))]));
}

/** A finding for each match of which `judge` has something to say. */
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

/** What an import names, from the project's root; "core" and "kit" stay as they are. */
export const targetOf = (file: string, name: string): string =>
  name.startsWith('.') ? posix.join(posix.dirname(file), name) : name;

/** The sources that a file imports by their paths. */
export const importsOf = (sources: Sources, file: string): string[] =>
  [...(sources.get(file) ?? '').matchAll(importPattern)].flatMap(([, name]) =>
    ['', '.ts', '/index.ts'].map((ending) => targetOf(file, name) + ending).filter((path) => sources.has(path)),
  );

/** These files and all that they import, however far down. */
export function reachedFrom(sources: Sources, files: string[]): Set<string> {
  const reached = new Set(files);
  for (const file of reached) for (const imported of importsOf(sources, file)) reached.add(imported);
  return reached;
}
