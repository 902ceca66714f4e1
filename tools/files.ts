import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

export { isOwn } from '../backoffice/server/own';

/** The codes that a package can be made for, with what each changes in the configuration. */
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

/** Tests, their fixtures and the openings of the tour stand beside the pages and are no part of the app. */
export const isForDevelopers = (file: string): boolean => /(^|[/.])(test|fixture|tour|d)\.ts$/.test(file);

/** What Node runs as this package's only program. Systems differ in how they would find it by its name. */
export function programOf(name: 'tsx' | '@playwright/test' | 'oxfmt' | 'oxlint' | 'typescript'): string {
  const about = fileURLToPath(import.meta.resolve(`${name}/package.json`));
  const { bin } = JSON.parse(readFileSync(about, 'utf8'));
  return join(dirname(about), typeof bin === 'string' ? bin : (Object.values(bin)[0] as string));
}

/** A path as the project writes it, whatever the system's own way is. */
export const pathFrom = (folder: string, path: string): string => relative(folder, path).replaceAll('\\', '/');

/** Every file below a folder, as paths relative to it. */
export function filesBelow(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => pathFrom(folder, join(entry.parentPath, entry.name)));
}

/** A new folder for this run alone. What failed or killed runs left there more than two hours ago is swept away. */
export function folderApart(parent: string, name: string): string {
  mkdirSync(parent, { recursive: true });
  for (const old of readdirSync(parent).map((one) => join(parent, one))) {
    const age = Date.now() - (statSync(old, { throwIfNoEntry: false })?.mtimeMs ?? Infinity);
    if (age > 2 * 3600_000) rmSync(old, { recursive: true, force: true });
  }
  return mkdtempSync(join(parent, `${name}-`));
}

/**
 * Where the package has a source file of the app: what follows the feature's folder, beginning at the first folder that
 * the app's addresses begin with. Null for what is not part of an address.
 */
export function addressOf(source: string): string | null {
  const parts = source.split('/');
  const start = parts.findIndex((part) => part === 'html' || part === 'error' || part === 'script');
  if (start > 0) return parts.slice(start).join('/');
  return parts[0] === 'shell' && parts.length === 2 ? parts[1] : null;
}

/** "html/clerk/list.ts" with "script" gives "html/clerk/script/list". */
export function beside(address: string, folder: 'script' | 'css'): string {
  const cut = address.lastIndexOf('/') + 1;
  const name = address.slice(cut).replace(/\.\w+$/, '');
  return address.startsWith('script/') ? address.replace(/\.\w+$/, '') : `${address.slice(0, cut)}${folder}/${name}`;
}
