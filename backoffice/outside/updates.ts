import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { strToU8, zipSync } from 'fflate';
import type { Database } from '../server/database';
import { now } from '../server/days';
import { readParams, send, sendJson } from '../server/http';

interface Version {
  id: string;
  version: string;
  describe?: string;
}

/** When a download was interrupted, the phone asks only for the rest. It gets the rest if the archive is still the same. */
function sendArchive(request: IncomingMessage, response: ServerResponse, archive: Buffer, md5: string): void {
  const headers = { ETag: `"${md5}"`, 'Content-Type': 'application/zip', 'Cache-Control': 'no-store' };
  const asked = Number(/^bytes=(\d+)-$/.exec(request.headers.range ?? '')?.[1]);
  const from = request.headers['if-range'] === headers.ETag && asked < archive.length ? asked : 0;
  const range = from ? { 'Content-Range': `bytes ${from}-${archive.length - 1}/${archive.length}` } : {};
  response
    .writeHead(from ? 206 : 200, { ...headers, ...range, 'Content-Length': archive.length - from })
    .end(archive.subarray(from));
}

/** Plays the update server, below `/update`. It offers nothing until `offerPatch` or `offerVersion` is called. */
export function createUpdates(db: Database) {
  let patch: { id: string; md5: string; patch: string } | undefined;
  let archive = Buffer.alloc(0);
  let version: Version | undefined;
  /** The patches that phones have reported as installed. */
  const applied: { id: string; md5: string }[] = [];

  return {
    applied,

    /** Offers these files as a patch, by their paths in the app folder. Without files, no patch is offered any more. */
    offerPatch(files?: Record<string, string | Uint8Array>): void {
      if (!files) {
        patch = undefined;
        return;
      }
      const entries = Object.entries(files).map(([path, content]) => [
        path,
        typeof content === 'string' ? strToU8(content) : content,
      ]);
      archive = Buffer.from(zipSync(Object.fromEntries(entries)));
      const md5 = createHash('md5').update(archive).digest('hex');
      patch = { id: db.newId(), md5, patch: `patch/${md5}.zip` };
    },

    /** Offers another version of the whole app. */
    offerVersion(offered?: Version): void {
      version = offered;
    },

    async answer(request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> {
      const path = address.pathname.slice('/update/'.length);
      if (patch && path === patch.patch) return sendArchive(request, response, archive, patch.md5);
      if (path === 'down.php') {
        return send(
          response,
          'text/html; charset=utf-8',
          `<!doctype html><meta name="viewport" content="width=device-width"><title>下载</title><p>新版本 ${version?.version.replace(/[<&]/g, '') ?? ''}`,
        );
      }
      const { params } = await readParams(request, address);
      if (params.act === 'getpatch' && patch) return sendJson(response, { status: 1, data: patch });
      if (params.act === 'version' && version) return sendJson(response, { status: 1, data: { describe: '', ...version } });
      if (params.act === 'update_event') applied.push({ id: params.id, md5: params.md5 });
      if (params.act === 'set_crash') db.crashes.push({ at: now(), text: String(params.log ?? '') });
      const done = params.act === 'update_event' || params.act === 'set_crash';
      sendJson(response, done ? { status: 1 } : { status: 0, data: {} });
    },
  };
}
