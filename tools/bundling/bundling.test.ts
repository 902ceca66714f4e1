/*
 * Runs the bundling tools on small made-up sources and checks what the resulting scripts do,
 * mostly by executing them in a fresh VM context and collecting what they pass to `tell`. The
 * `workshop` fixture keeps one bundler for a whole test, so its later runs depend on what earlier
 * ones stored. Staleness is judged by comparing file times with the clock, so the order of writes,
 * waits and runs matters.
 */
import { expect, test as base } from '@playwright/test';
import { build, type Plugin } from 'esbuild';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { runInNewContext } from 'node:vm';
import { sharingWithAddOns } from './addOns';
import { createBundler, type Make, plainly } from './bundles';
import { withQuickExports } from './exports';
import { joinScripts } from './joining';
import { openCache } from './cache';
import { ahead, moveClock } from '../testing/browser';

interface Workshop {
  /**
   * Files that aren't named keep their content, so a test can change one module alone.
   */
  write(files: Record<string, string>): void;
  /** Bundles a page and its add-on, runs the named ones, and returns the values that they passed to `tell`. */
  run(...names: string[]): Promise<unknown[]>;
}

const test = base.extend<{ workshop: Workshop }>({
  // oxlint-disable-next-line no-empty-pattern
  workshop: async ({}, use) => {
    const folder = mkdtempSync('app/trial/_bundled-');
    const { OWN = '' } = process.env;
    // The bundler rejects on an error only for families that `isOwn` accepts or that every page
    // needs. Others are passed over with a warning, and the test with a broken module would see no
    // rejection.
    process.env.OWN = folder;
    const bundle = createBundler({ bundle: true, outdir: 'dist', format: 'iife', logLevel: 'silent' }, sharingWithAddOns);
    await use({
      write: (files) => Object.entries(files).forEach(([name, text]) => writeFileSync(`${folder}/${name}.ts`, text)),
      async run(...names) {
        // Both entries are bundled even when no names are given, so `run()` can be used just to
        // provoke an error.
        const files = await bundle(['page', 'page_tkw'].map((name) => ({ in: `${folder}/${name}.ts`, out: name })));
        const told: unknown[] = [];
        const scripts = names.map((name) => Buffer.from(files.find(({ path }) => path === `${name}.js`)!.contents).toString());
        // The scripts share one global object, through which the page lends its modules to the
        // add-on. The next run gets a new one, so no state is carried over.
        runInNewContext(scripts.join('\n'), { tell: (value: unknown) => told.push(value) });
        return told;
      },
    });
    // An unset variable is restored as an empty string, because assigning undefined would store
    // the text "undefined".
    process.env.OWN = OWN;
    rmSync(folder, { recursive: true });
  },
});

// The times of files follow the real clock.
test.beforeAll(() => moveClock(0));
test.afterAll(() => moveClock(ahead));

test('a page and its add-on share a module, through an index and in a circle too', async ({ workshop }) => {
  workshop.write({
    _count: "import { step } from './_step'; export let count = 0; export const add = () => (count += step());",
    _step: "import { count } from './_count'; export const step = () => (count ? 1 : 7);",
    _index: "export * as counter from './_count';",
    _effect: "tell('once');",
    page: "import './_effect'; import { add } from './_count'; add();",
    page_tkw: "import './_effect'; import { counter } from './_index'; tell(counter.count); counter.add(); tell(counter.count);",
  });
  // The page's `add` finds count 0, so `step` gives 7. The add-on reads that 7 and adds 1. Its own
  // copy of the module would have told 0 and then 7, as it does below without the page.
  expect(await workshop.run('page', 'page_tkw')).toEqual(['once', 7, 8]);
  expect(await workshop.run('page_tkw'), 'opened without its page').toEqual(['once', 0, 7]);
});

test('a changed module is bundled anew, also after an error and for the add-on alone', async ({ workshop }) => {
  workshop.write({ _a: 'export const a = [1];', page: "import { a } from './_a'; a.push(2);", page_tkw: '' });
  // Files that were written a moment ago are always bundled again.
  await wait(100);
  expect(await workshop.run('page', 'page_tkw')).toEqual([]);
  // Only the add-on changes, but the page's bundle must change too, since it now has to lend `_a`.
  // This works because both are stored as one family.
  workshop.write({ page_tkw: "import { a } from './_a'; tell(a.join());" });
  await wait(100);
  expect(await workshop.run('page', 'page_tkw')).toEqual(['1,2']);
  workshop.write({ _a: 'export const = ;' });
  // The failed run leaves the stored bundles and their time untouched, so the repaired module
  // still counts as changed in the next run.
  await expect(workshop.run()).rejects.toThrow('_a.ts');
  workshop.write({ _a: 'export const a = [5];' });
  expect(await workshop.run('page', 'page_tkw')).toEqual(['5,2']);
});

test('the next run bundles only what has changed meanwhile', async () => {
  const folder = mkdtempSync('app/trial/_bundled-');
  const cache = `test-${process.pid}`;
  const entries = ['one', 'other'].map((name) => ({ in: `${folder}/${name}.ts`, out: name }));
  const isNew: string[] = [];
  // Each call reads the cache from disk and creates a new bundler, as a separate process would.
  const run = async () => {
    const { of, keep } = openCache(cache);
    const make: Make = (some, options) => {
      isNew.push(...some.map(({ out }) => out));
      return plainly(some, options);
    };
    const files = await createBundler({ bundle: true, outdir: mkdtempSync(`${folder}/dist-`) }, make, of('pages'))(entries);
    keep();
    return files.map(({ path, contents }) => [path, Buffer.from(contents).toString().includes('tell')]);
  };
  try {
    for (const page of entries) writeFileSync(page.in, 'void 0;');
    // A bundle's recorded time lies 20 ms before its start. Without the pause, `one` could count
    // as changed in the second run and be listed again.
    await wait(100);
    await run();
    writeFileSync(entries[1]!.in, 'tell(1);');
    expect(await run()).toEqual([
      ['one.js', false],
      ['other.js', true],
    ]);
    expect(isNew).toEqual(['one', 'other', 'other']);
  } finally {
    rmSync(folder, { recursive: true });
    rmSync(`node_modules/.cache/bundles/${cache}`, { force: true });
  }
});

test('quicker exports stay as live as the bundler’s own', async () => {
  const contents =
    "import * as all from './app/trial/_none'; export const names = { ...all }; export let count = 0; export const add = () => ++count;";
  const plugins: Plugin[] = [
    {
      name: 'module',
      setup(plugin) {
        plugin.onResolve({ filter: /_none$/ }, ({ path }) => ({ path, namespace: 'none' }));
        plugin.onLoad({ filter: /.*/, namespace: 'none' }, () => ({ contents: 'export const one = 1; export default 2' }));
      },
    },
  ];
  const options = { bundle: true, write: false, minify: true, format: 'iife', globalName: 'core', plugins } as const;
  const { outputFiles } = await build({ ...options, stdin: { contents, resolveDir: '.' } });
  const quick = withQuickExports(outputFiles[0].text);
  expect(quick).toContain('get count(){');
  // `count` must be read through a getter: a value copied at load time would still be 0 after
  // `add`.
  expect(runInNewContext(`${quick}; core.add(); [core.count, core.names.one, core.names.default]`)).toEqual([1, 1, 2]);
});

test('a joined script that fails leaves the others as they are', () => {
  const told: unknown[] = [];
  // The first script would spoil the others if simply appended: its comment could swallow what
  // follows, and its strict mode would make the undeclared assignment throw. The empty one stands
  // for an absent add-on.
  const scripts = ['"use strict"; tell(1) // first', 'throw "broken"', '', 'undeclared = 3; tell(undeclared)'];
  const context = { tell: (value: unknown) => told.push(value), reportError: (error: unknown) => told.push(error) };
  runInNewContext(joinScripts(scripts), context);
  expect(told).toEqual([1, 'broken', 3]);
});

test('a mistake in a module that several pages share is told once', async () => {
  const folder = mkdtempSync('app/trial/_bundled-');
  writeFileSync(`${folder}/_shared.ts`, "import { gone } from './_empty'; tell(gone);");
  writeFileSync(`${folder}/_empty.ts`, 'export {};');
  const pages = ['one', 'other'].map((name) => ({ in: `${folder}/${name}.ts`, out: name }));
  for (const page of pages) writeFileSync(page.in, "import './_shared';");
  const told: string[] = [];
  const { error } = console;
  console.error = (text: string) => void told.push(text);
  try {
    // The failure still counts the mistake once for each page. Only the printed texts are reduced
    // to one.
    await expect(plainly(pages, { bundle: true, outdir: 'dist' })).rejects.toThrow('2 errors');
  } finally {
    console.error = error;
    rmSync(folder, { recursive: true });
  }
  expect(told).toEqual([expect.stringContaining('No matching export')]);
});
