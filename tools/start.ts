import { rmSync, watch } from 'node:fs';
import { parseArgs } from 'node:util';
import { createBackoffice, demoLogins } from '../backoffice';
import { createBuilder, dist } from './build';
import { editions, serve } from './serve';

const { values } = parseArgs({
  options: { edition: { type: 'string', default: 'base' }, port: { type: 'string', default: '8080' } },
});
const edition = values.edition;
if (!(edition in editions())) {
  console.error(`There is no edition "${edition}". Choose one of: ${Object.keys(editions()).join(', ')}`);
  process.exit(1);
}

rmSync(dist, { recursive: true, force: true });
const builder = await createBuilder({ development: true });
await builder.rebuild();

const backoffice = createBackoffice({ editions: Object.keys(editions()).map((code) => ({ code, name: code })) });
const site = await serve(backoffice, { port: Number(values.port) }).catch((error: NodeJS.ErrnoException) => {
  const busy = error.code === 'EADDRINUSE';
  console.error(busy ? `Port ${values.port} is in use. Choose another with --port.` : error.message);
  process.exit(1);
});

// The phone's page listens here and loads anew after a build.
const listeners = new Set<import('node:http').ServerResponse>();
site.server.prependListener('request', (request, response) => {
  if (request.url !== '/reload') return;
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' }).write(':\n\n');
  listeners.add(response);
  response.on('close', () => listeners.delete(response));
});

let timer: NodeJS.Timeout | undefined;
let building = false;
async function rebuild(): Promise<void> {
  if (building) {
    timer = setTimeout(rebuild, 50);
    return;
  }
  building = true;
  const start = performance.now();
  try {
    await builder.rebuild();
    console.log(`Built in ${Math.round(performance.now() - start)} ms`);
    for (const listener of listeners) listener.write('data: built\n\n');
  } catch {
    // The builder has said what is wrong; the last good build stays.
  }
  building = false;
}
for (const folder of ['app', 'device']) {
  watch(folder, { recursive: true }, () => {
    clearTimeout(timer);
    timer = setTimeout(rebuild, 50);
  });
}

console.log(`
  The phone:   ${site.origin}/${edition === 'base' ? '' : `?edition=${edition}`}
  Sign in as:  ${demoLogins.map((login) => `${login.code} / ${login.password}  (${login.role})`).join('\n               ')}
`);
