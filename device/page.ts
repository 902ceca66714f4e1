/** The content policy: only the app's own scripts may run, while pictures and requests may use the servers in the settings. */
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
 * Adds the bridge to a page as its first script, so that `device` exists before any other script runs. The server does
 * this for packaged pages, the service worker for pages of the writable copy.
 */
export function withBridge(html: string): string {
  const script = '<script src="/device/bridge.js"></script>';
  const head = /<head[^>]*>/i.exec(html);
  if (head) return html.slice(0, head.index + head[0].length) + script + html.slice(head.index + head[0].length);
  const doctype = /^\s*<!doctype[^>]*>/i.exec(html);
  const start = doctype ? doctype[0].length : 0;
  return html.slice(0, start) + script + html.slice(start);
}
