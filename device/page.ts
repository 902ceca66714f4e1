/** No script but the app's own files; pictures and requests may go to the servers that the settings name. */
export const policy = [
  "default-src 'self'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  'img-src * data: blob:',
  'media-src * data: blob:',
  'connect-src *',
  'frame-src *',
  "worker-src 'self'",
  "object-src 'none'",
  "base-uri 'self'",
].join('; ');

/**
 * A served page gets the bridge as its first script, so that `device` is there before any other script runs. The
 * server does this for packaged pages, the service worker for pages of the writable copy.
 */
export function withBridge(html: string): string {
  const script = '<script src="/device/bridge.js"></script>';
  const head = /<head[^>]*>/i.exec(html);
  if (head) return html.slice(0, head.index + head[0].length) + script + html.slice(head.index + head[0].length);
  const doctype = /^\s*<!doctype[^>]*>/i.exec(html);
  const start = doctype ? doctype[0].length : 0;
  return html.slice(0, start) + script + html.slice(start);
}
