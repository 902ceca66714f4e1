/// <reference lib="webworker" />
// Serves the files that the app has written, so that pages of the app's writable copy work like packaged ones.
import { Database } from './storage/database';
import { policy, withBridge } from './page';

const worker = self as unknown as ServiceWorkerGlobalScope;
const types: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript; charset=utf-8',
  css: 'text/css; charset=utf-8',
  json: 'application/json; charset=utf-8',
  svg: 'image/svg+xml',
  png: 'image/png',
  gif: 'image/gif',
  jpg: 'image/jpeg',
  woff: 'font/woff',
  woff2: 'font/woff2',
  mp4: 'video/mp4',
  txt: 'text/plain; charset=utf-8',
};
const databases = new Map<string, Database>();

async function answer(edition: string, path: string): Promise<Response> {
  if (!databases.has(edition)) databases.set(edition, new Database(edition));
  const kept = await databases.get(edition)!.get<{ content: string | Blob }>('files', path);
  if (!kept) return new Response('没有这个文件', { status: 404, headers: { 'Content-Type': types.txt } });
  const type = types[path.split('.').pop()!.toLowerCase()] ?? 'application/octet-stream';
  const headers: Record<string, string> = { 'Content-Type': type, 'Cache-Control': 'no-cache' };
  if (!path.endsWith('.html')) return new Response(kept.content, { headers });
  // A page from a patch may lack the policy, which the build writes into each packaged page.
  headers['Content-Security-Policy'] = policy;
  const html = typeof kept.content === 'string' ? kept.content : await kept.content.text();
  return new Response(withBridge(html), { headers });
}

worker.addEventListener('install', () => void worker.skipWaiting());
worker.addEventListener('fetch', (event) => {
  const url = new URL(event.request.url);
  const parts = /^\/app\/(\w+)\/((?:fs|cache)\/.+)$/.exec(decodeURI(url.pathname));
  if (parts && url.origin === location.origin) event.respondWith(answer(parts[1], parts[2]));
});
