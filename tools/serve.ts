import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import type { createBackoffice } from '../backoffice';
import { mapKey } from '../backoffice/outside/map';
import { courierKey } from '../backoffice/outside/courier';
import { policy, withBridge } from '../device/page';
import { dist } from './build';
import { editions } from './files';

type Backoffice = ReturnType<typeof createBackoffice>;

export interface Site {
  origin: string;
  server: Server;
  close(): Promise<void>;
}

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.wasm': 'application/wasm',
  '.map': 'application/json',
};

/** The packaged configuration of an edition, with the addresses of this server. */
function configOf(edition: string, origin: string): string {
  const base = JSON.parse(readFileSync('app/res/config.json', 'utf8'));
  const addresses = {
    api_url: origin,
    update_url: `${origin}/update`,
    weather_url: `${origin}/weather`,
    map_url: `${origin}/map`,
    map_key: mapKey,
    courier_url: `${origin}/courier`,
    courier_key: courierKey,
    privacy_url: `${origin}/shop/privacy`,
  };
  return JSON.stringify({ ...base, ...editions()[edition], ...addresses });
}

function send(request: IncomingMessage, response: ServerResponse, file: string, keep: boolean, isPackaged = false): void {
  if (!existsSync(file) || !statSync(file).isFile()) {
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('没有这个文件');
    return;
  }
  const { mtimeMs, size } = statSync(file);
  const tag = `"${mtimeMs.toString(36)}-${size.toString(36)}"`;
  const headers: Record<string, string> = {
    'Content-Type': types[extname(file)] ?? 'application/octet-stream',
    'Cache-Control': keep ? 'max-age=86400' : 'no-cache',
    ETag: tag,
  };
  if (file.endsWith('worker.js')) headers['Service-Worker-Allowed'] = '/';
  if (request.headers['if-none-match'] === tag) {
    response.writeHead(304, headers).end();
  } else if (file.endsWith('.html')) {
    // The app's pages contain their own content policy. The phone's page must also be allowed to run the decoder for
    // its camera.
    if (!isPackaged) headers['Content-Security-Policy'] = policy.replace('script-src', "$& 'wasm-unsafe-eval'");
    const text = readFileSync(file, 'utf8');
    // A page gets the bridge only when it is opened. When it is read as a file, it must be the same as in the package.
    const opened = isPackaged && request.headers.accept?.includes('text/html');
    response.writeHead(200, { ...headers, Vary: 'Accept' }).end(opened ? withBridge(text) : text);
  } else {
    response.writeHead(200, headers);
    createReadStream(file).pipe(response);
  }
}

interface SiteOptions {
  port?: number;
  /** Lets the browser cache files without asking again, because on a real phone they are local. */
  keep?: boolean;
  /** The name or address by which other devices reach this computer. Without it they can't. */
  host?: string;
  /** The folder of an unpacked archive. The archive runs with its own configuration, in place of the last build. */
  installed?: string;
  /** Answers requests to `/pages`, which the panel beside the phone sends. */
  onPages?: (address: URL) => Promise<object>;
  /** Settles after the first build. Until then requests for the built files wait. */
  built?: Promise<void>;
  /** Takes the phones that wait at `/reload` for the next build. */
  onWaiting?: (response: ServerResponse) => void;
}

const ownNames = ['localhost', '127.0.0.1'];
const nameOf = ({ headers }: IncomingMessage) => (headers.host ?? '').replace(/:\d+$/, '').toLowerCase();
const isPatching = ({ method, url = '' }: IncomingMessage) =>
  method !== 'GET' && new URL(url, 'http://phone').pathname.startsWith('/demo');
const isFromHere = (request: IncomingMessage) =>
  ownNames.includes(nameOf(request)) && /^(::1|(::ffff:)?127\.0\.0\.1)$/.test(request.socket.remoteAddress ?? '');

/** Serves the phone, the app's package for every edition, and the back office at one address. */
export function serve(backoffice: Backoffice, options: SiteOptions = {}): Promise<Site> {
  const names = options.host ? [...ownNames, options.host.toLowerCase()] : ownNames;
  const server = createServer((request, response) => {
    answer(request, response).catch((error) => {
      // The phone may disconnect before its request is complete.
      if (error.code !== 'ECONNRESET') console.error(error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const address = new URL(request.url ?? '/', 'http://phone');
    const path = normalize(decodeURIComponent(address.pathname));
    // Any site can make a name of its own lead to this computer, so the name must be checked. Patches are accepted only
    // from this computer, because they run as part of the app.
    if (!names.includes(nameOf(request)) || (isPatching(request) && !isFromHere(request)))
      return void response.writeHead(403).end();
    const isOfPhone = /^\/(device|gallery)\//.test(path);
    const inPackage = /^\/app\/([^/]+)\/widget\/(.+)$/.exec(path);
    if (path === '/reload' && options.onWaiting) return options.onWaiting(response);
    if (path === '/pages' && options.onPages) {
      response.writeHead(200, { 'Content-Type': types['.json'] }).end(JSON.stringify(await options.onPages(address)));
      return;
    }
    if (path === '/' || inPackage || isOfPhone) await options.built;
    if (path === '/') return send(request, response, join(dist, 'device/index.html'), false);
    if (inPackage && !(inPackage[1] in editions())) return void response.writeHead(404).end();
    if (inPackage?.[2] === 'res/config.json' && !options.installed) {
      response.writeHead(200, { 'Content-Type': types['.json'], 'Cache-Control': 'no-cache' });
      response.end(configOf(inPackage[1], `http://${request.headers.host}`));
      return;
    }
    if (inPackage) {
      const folder = options.installed ?? join(dist, 'widget');
      return send(request, response, join(folder, inPackage[2]), options.keep ?? false, true);
    }
    if (isOfPhone) {
      return send(request, response, join(dist, path.endsWith('/') ? `${path}index.html` : path), options.keep ?? false);
    }
    if (await backoffice.handle(request, response)) return;
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('没有这个地址');
  }

  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, options.host ? undefined : '127.0.0.1', () => {
      resolve({
        origin: `http://localhost:${(server.address() as AddressInfo).port}`,
        server,
        close: () =>
          new Promise((done) => {
            server.closeAllConnections();
            server.close(() => done());
          }),
      });
    });
  });
}
