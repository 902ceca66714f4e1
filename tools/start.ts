// Checks what was asked for, then hands over to a watcher that starts the servers anew when their code changes.
// The checks come first because a watcher never ends: it would sit on after a mistake, waiting for a change.
import { spawnSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { editions } from './serve';

function fail(reason: string): never {
  console.error(reason);
  process.exit(1);
}

function options() {
  try {
    return parseArgs({
      options: {
        edition: { type: 'string', default: 'base' },
        port: { type: 'string', default: '8080' },
        host: { type: 'string', default: '' },
      },
    }).values;
  } catch (error) {
    return fail(`${(error as Error).message}\nUsage: npm start -- [--edition CODE] [--port NUMBER] [--host NAME]`);
  }
}

const { edition, port, host } = options();
const codes = Object.keys(editions());
if (!codes.includes(edition)) fail(`There is no edition "${edition}". Choose one of: ${codes.join(', ')}`);
if (!/^\d+$/.test(port) || Number(port) > 65535) fail(`"${port}" is no port.`);
if (!/^[\w.-]*$/.test(host)) fail(`"${host}" is neither a name nor an address of this machine.`);

const probe = createServer().listen(Number(port), host ? undefined : '127.0.0.1');
await once(probe, 'listening').catch((error: NodeJS.ErrnoException) =>
  fail(error.code === 'EADDRINUSE' ? `Port ${port} is in use. Choose another with --port.` : error.message),
);
await once(probe.close(), 'close');

const tsx = fileURLToPath(import.meta.resolve('tsx/cli'));
// The back office finds its files by their folders, so a new one counts before anything has imported it.
const watch = ['watch', '--clear-screen=false', '--include', 'backoffice'];
// One secret for all of the watcher's servers: saving a file logs nobody out.
const env = { ...process.env, SESSION_SECRET: randomUUID() };
const { status } = spawnSync(process.execPath, [tsx, ...watch, 'tools/develop.ts', edition, port, host], {
  stdio: 'inherit',
  env,
});
process.exit(status);
