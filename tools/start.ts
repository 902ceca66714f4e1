// Builds the app whenever one of its files is saved. A server runs beside it, and is restarted when a service is saved.
import { type ChildProcess, fork } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { buildInto, createBuilder, dist } from './build';
import { bundleServer } from './bundling/server';
import { editions, isForDevelopers } from './files';
import { follow } from './watching';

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

// npm doesn't pass signals on to its programs. So this process must end by itself when the one that started it has gone.
const starter = process.ppid;
setInterval(() => process.ppid === starter || process.exit(), 500).unref();

// The running phone has its own folder, so that builds for tests and pictures don't change its files.
buildInto('.phone');
rmSync(dist, { recursive: true, force: true });
const buildChanges = createBuilder({ development: true, sourceMaps: true });

// All servers use the same secret, so that users stay logged in when a service is saved.
const env = { ...process.env, SESSION_SECRET: randomUUID() };
let server: ChildProcess | undefined;
let isBuilt = false;

/** Reports a build to the server. If the server is just ending, the report may fail. */
const tellServer = () => isBuilt && server?.connected && server.send('built', () => {});

async function serveAnew(): Promise<void> {
  const program = join(dist, 'server.mjs');
  await bundleServer('tools/develop.ts', program);
  // A server that has failed has already ended by itself.
  if (server?.exitCode === null && !server.signalCode) {
    server.kill();
    await once(server, 'exit');
  }
  server = fork(program, [edition, port, host], { env, execArgv: ['--enable-source-maps'] });
  tellServer();
}

async function build(): Promise<void> {
  const start = performance.now();
  await buildChanges();
  console.log(`Built in ${Math.round(performance.now() - start)} ms`);
  isBuilt = true;
  tellServer();
}

/** Whether the server uses a file. The openings of the tour are in the app's folders, but belong to the server. */
const isServed = (file: string) => /^app\/res\/|[/.]tour\.ts$/.test(file) || !(file.startsWith('app/') || isForDevelopers(file));
await follow(['backoffice', 'tools', 'app'], isServed, serveAnew);
await follow(['app', 'device'], (file) => !isForDevelopers(file), build);
await import('./gallery/build').catch((error: Error) => console.error(`No gallery: ${error.message}`));
