// A phone with a small package of a test's own, in place of the app.
import { build } from 'esbuild';
import { readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { withBridge } from './page';

/**
 * Looked up by what follows the last dot of the request path; any other ending goes out as
 * text/plain.
 */
const types: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript',
  css: 'text/css',
  json: 'application/json',
  svg: 'image/svg+xml',
};

export interface Site {
  origin: string;
  close(): void;
}

/** Serves the package. `answer` can handle other requests, and returns true for each that it has handled. */
export async function servePhone(
  files: Record<string, string>,
  answer: (request: IncomingMessage, response: ServerResponse) => boolean = () => false,
): Promise<Site> {
  // Nothing is written to disk. The bundles come back with paths under `/device`, so that
  // `device/main.ts` is served at `/device/main.js` by its output path alone.
  const { outputFiles } = await build({
    entryPoints: ['device/main.ts', 'device/bridge.ts', 'device/worker.ts'],
    bundle: true,
    write: false,
    outdir: '/device',
    format: 'iife',
    logLevel: 'error',
  });
  const phone = new Map(outputFiles.map(({ path, text }) => [path, text]));
  phone.set('/', readFileSync('device/index.html', 'utf8'));
  // The list that `loadPackage` asks for is made from the keys of `files`. Only an HTML file that
  // is opened as a page gets the bridge.
  const page = (path: string, opened?: boolean) => {
    const name = /^\/app\/\w+\/widget\/(.*)$/.exec(path)?.[1];
    if (name === 'files.json') return JSON.stringify(Object.keys(files));
    const text = files[name ?? ''];
    return text !== undefined && opened && name?.endsWith('.html') ? withBridge(text) : text;
  };
  const server = createServer((request, response) => {
    // Asked first, so a test can also replace a file of the package. Whoever returns true must
    // finish the response.
    if (answer(request, response)) return;
    const path = new URL(request.url!, 'http://phone').pathname;
    // Browsers name text/html in `Accept` when they navigate, but not for a plain fetch or
    // XMLHttpRequest, so `readPackaged` gets the file unchanged.
    const text = phone.get(path) ?? page(path, request.headers.accept?.includes('text/html'));
    // `Service-Worker-Allowed` is needed because the worker's script lies in `/device/` but asks
    // for a scope under `/app/`.
    response.writeHead(text === undefined ? 404 : 200, {
      'Content-Type': types[path === '/' ? 'html' : path.split('.').pop()!] ?? 'text/plain',
      'Content-Security-Policy':
        "default-src 'self'; script-src 'self'; style-src 'self' 'unsafe-inline'; img-src * data: blob:; media-src * data: blob:; connect-src *; frame-src *; worker-src 'self'; object-src 'none'",
      'Service-Worker-Allowed': '/',
    });
    response.end(text ?? '没有这个文件');
  });
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  return {
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () => {
      server.closeAllConnections();
      server.close();
    },
  };
}
