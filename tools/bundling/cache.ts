// Bundles that one run has made, for use in the next ones: most of the app doesn't change between two runs.
import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { filesBelow } from '../files';
import type { Bundled } from './bundles';

export interface BundleCache {
  /** The results of the bundler with this name. */
  of(bundler: string): Map<string, Bundled>;
  keep(): void;
}

/** Describes how and where the bundles are made. If anything of this has changed, the kept bundles can't be used. */
function situation(): string {
  const makers = filesBelow('tools/bundling').map((file) => `tools/bundling/${file}`);
  const decisive = [...makers, 'tools/build.ts', 'tools/files.ts', 'package-lock.json', 'app/res/editions.json'];
  return [resolve(), ...decisive.map((file) => statSync(file).ctimeMs)].join();
}

export function openCache(name: string): BundleCache {
  const folder = 'node_modules/.cache/bundles';
  const file = join(folder, name);
  const now = situation();
  let bundlers = new Map<string, Map<string, Bundled>>();
  try {
    const kept = deserialize(readFileSync(file));
    if (kept.situation === now) ({ bundlers } = kept);
  } catch {
    // There has been no build here yet, or only one by another version of Node.
  }
  return {
    of: (bundler) => bundlers.get(bundler) ?? bundlers.set(bundler, new Map()).get(bundler)!,
    keep() {
      mkdirSync(folder, { recursive: true });
      // The file is written under another name first, because other runs may be reading it.
      const draft = `${file}-${process.pid}`;
      writeFileSync(draft, serialize({ situation: now, bundlers }));
      renameSync(draft, file);
    },
  };
}
