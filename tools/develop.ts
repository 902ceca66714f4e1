// Serves the phone and the back office, and builds the app anew when a file is saved. `start.ts` runs it.
import { type FSWatcher, readdirSync, rmSync, watch } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import { createBackoffice, demoLogins } from '../backoffice';
import { buildInto, createBuilder, dist } from './build';
import { editions, serve } from './serve';
import { answerPages } from './tour/catalogue';

const [edition, port, host] = process.argv.slice(2);

// The phone's page listens here and loads anew after a build.
const listeners = new Set<ServerResponse>();
function onWaiting(response: ServerResponse): void {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' }).write(':\n\n');
  listeners.add(response);
  response.on('close', () => listeners.delete(response));
}

// The phone that runs keeps its files while tests and pictures build theirs.
buildInto('.phone');
const backoffice = createBackoffice({ editions: Object.keys(editions()).map((code) => ({ code, name: code })) });
const onPages = (address: URL) => answerPages(address, backoffice.db);
const site = await serve(backoffice, { port: Number(port), host, onWaiting, onPages });
rmSync(dist, { recursive: true, force: true });
const buildChanges = createBuilder({ development: true, sourceMaps: true });

let timer: NodeJS.Timeout | undefined;
function rebuildSoon(): void {
  clearTimeout(timer);
  timer = setTimeout(rebuild, 50);
}

/** Folder by folder: on Linux a recursive watcher loses sight of a file once an editor has saved it by renaming. */
const watchAll = (folder: string): FSWatcher[] => [
  watch(folder, rebuildSoon),
  ...readdirSync(folder, { withFileTypes: true }).flatMap((one) => (one.isDirectory() ? watchAll(join(folder, one.name)) : [])),
];

let watchers: FSWatcher[] = [];
let building = false;
async function rebuild(): Promise<void> {
  if (building) return rebuildSoon();
  building = true;
  const start = performance.now();
  try {
    const former = watchers;
    watchers = ['app', 'device'].flatMap(watchAll);
    for (const watcher of former) watcher.close();
    await buildChanges();
    console.log(`Built in ${Math.round(performance.now() - start)} ms`);
    for (const listener of listeners) listener.write('data: built\n\n');
  } catch (error) {
    // The last good build stays. What the bundler finds it has said itself.
    if (!('errors' in (error as object))) console.error((error as Error).message);
  }
  building = false;
}
await rebuild();
await import('./gallery/build');

const origins = host ? [site.origin, site.origin.replace('localhost', host)] : [site.origin];
console.log(`
  The phone:   ${origins.map((origin) => `${origin}/${edition === 'base' ? '' : `?edition=${edition}`}`).join('  or  ')}
  The gallery: ${site.origin}/gallery/
  Sign in as:  ${demoLogins.map((login) => `${login.code} / ${login.password}  (${login.role})`).join('\n               ')}
`);
