import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

export { isOwn } from '../backoffice/server/own';

/** The editions for which a package can be made, with their changes to the configuration. */
export const editions = (): Record<string, object> => ({
  base: {},
  ...JSON.parse(readFileSync('app/res/editions.json', 'utf8')),
});

export const editionCodes = Object.keys(editions()).filter((code) => code !== 'base');
export const editionSuffix = new RegExp(`_(${editionCodes.join('|')})$`);

export function grouped<T>(items: T[], keyOf: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) groups.set(keyOf(item), [...(groups.get(keyOf(item)) ?? []), item]);
  return groups;
}

/**
 * Whether a file is only for developers. Tests, their fixtures and the tour's openings are in the folders of the pages,
 * but not part of the app.
 */
export const isForDevelopers = (file: string): boolean => /(^|[/.])(test|fixture|tour|d)\.ts$/.test(file);

/** The file of the only program in a package, which Node can run on every system. */
export function programOf(name: 'tsx' | '@playwright/test' | 'oxfmt' | 'oxlint' | 'typescript'): string {
  const about = fileURLToPath(import.meta.resolve(`${name}/package.json`));
  const { bin } = JSON.parse(readFileSync(about, 'utf8'));
  return join(dirname(about), typeof bin === 'string' ? bin : (Object.values(bin)[0] as string));
}

/** A relative path with slashes, as the project writes it on every system. */
export const pathFrom = (folder: string, path: string): string => relative(folder, path).replaceAll('\\', '/');

/** The paths of all files in a folder and its subfolders, relative to the folder. */
export function filesBelow(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => pathFrom(folder, join(entry.parentPath, entry.name)));
}

/** Makes a new folder for this run. Folders that failed runs have left there are removed after two hours. */
export function folderApart(parent: string, name: string): string {
  mkdirSync(parent, { recursive: true });
  for (const old of readdirSync(parent).map((one) => join(parent, one))) {
    const age = Date.now() - (statSync(old, { throwIfNoEntry: false })?.mtimeMs ?? Infinity);
    if (age > 2 * 3600_000) rmSync(old, { recursive: true, force: true });
  }
  return mkdtempSync(join(parent, `${name}-`));
}

/**
 * The address of a source file in the package: its path from the first folder with which addresses can begin. Null for
 * a file without an address.
 */
export function addressOf(source: string): string | null {
  const parts = source.split('/');
  const start = parts.findIndex((part) => part === 'html' || part === 'error' || part === 'script');
  if (start > 0) return parts.slice(start).join('/');
  return parts[0] === 'shell' && parts.length === 2 ? parts[1] : null;
}

/** The address of a page's script or style sheet: "html/clerk/list.ts" with "script" gives "html/clerk/script/list". */
export function beside(address: string, folder: 'script' | 'css'): string {
  const cut = address.lastIndexOf('/') + 1;
  const name = address.slice(cut).replace(/\.\w+$/, '');
  return address.startsWith('script/') ? address.replace(/\.\w+$/, '') : `${address.slice(0, cut)}${folder}/${name}`;
}
