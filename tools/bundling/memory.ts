// What one run has bundled serves the next ones: from one try to another most of the app stays as it is.
import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { filesBelow } from '../files';
import type { Bundled } from './bundles';

export interface Memory {
  /** What the bundler of this name has made. */
  of(bundler: string): Map<string, Bundled>;
  keep(): void;
}

/** Whoever bundles in another way, or from another folder, remembers nothing. */
function situation(): string {
  const makers = filesBelow('tools/bundling').map((file) => `tools/bundling/${file}`);
  const decisive = [...makers, 'tools/build.ts', 'tools/files.ts', 'package-lock.json', 'app/res/editions.json'];
  return [resolve(), ...decisive.map((file) => statSync(file).ctimeMs)].join();
}

export function openMemory(name: string): Memory {
  const folder = 'node_modules/.cache/bundles';
  const file = join(folder, name);
  const now = situation();
  let bundlers = new Map<string, Map<string, Bundled>>();
  try {
    const kept = deserialize(readFileSync(file));
    if (kept.situation === now) ({ bundlers } = kept);
  } catch {
    // Nobody has built here yet, or another version of Node has.
  }
  return {
    of: (bundler) => bundlers.get(bundler) ?? bundlers.set(bundler, new Map()).get(bundler)!,
    keep() {
      mkdirSync(folder, { recursive: true });
      // Others may be reading it.
      const draft = `${file}-${process.pid}`;
      writeFileSync(draft, serialize({ situation: now, bundlers }));
      renameSync(draft, file);
    },
  };
}
