// Serves the phone and the back office. `start.ts` restarts this server after a service was saved, and tells it of each
// build.
import type { ServerResponse } from 'node:http';
import { createBackoffice, demoLogins } from '../backoffice';
import { buildInto } from './build';
import { editions } from './files';
import { serve } from './serve';
import { answerPages } from './tour/catalogue';

const [edition, port, host] = process.argv.slice(2);
buildInto('.phone');

// When the process that started this server ends for any reason, the server must end too. Otherwise it would keep the port.
process.on('disconnect', () => process.exit());

// The waiting answers to the phone's page, which reloads after a build.
const listeners = new Set<ServerResponse>();
function onWaiting(response: ServerResponse): void {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' }).write(':\n\n');
  listeners.add(response);
  response.on('close', () => listeners.delete(response));
}

const built = new Promise<void>((resolve) => {
  process.on('message', () => {
    resolve();
    for (const listener of listeners) listener.write('data: built\n\n');
  });
});

const backoffice = createBackoffice({ editions: Object.keys(editions()).map((code) => ({ code, name: code })) });
const onPages = (address: URL) => answerPages(address, backoffice.db);
const site = await serve(backoffice, { port: Number(port), host, built, onWaiting, onPages });

await built;
const origins = host ? [site.origin, site.origin.replace('localhost', host)] : [site.origin];
console.log(`
  The phone:   ${origins.map((origin) => `${origin}/${edition === 'base' ? '' : `?edition=${edition}`}`).join('  or  ')}
  The gallery: ${site.origin}/gallery/
  Sign in as:  ${demoLogins.map((login) => `${login.code} / ${login.password}  (${login.role})`).join('\n               ')}
`);
