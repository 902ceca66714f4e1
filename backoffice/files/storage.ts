import type { ServerResponse } from 'node:http';
import type { Database } from '../server/database';
import { send } from '../server/http';
import { draw } from './pictures';
import type { Upload } from '../server/service';

const folders: Record<string, string> = { '0': 'Style/Original', '10': 'User', '12': 'VIP', '14': 'Attachment' };

/** Each size of a picture has a folder, beside the folder of the original or below it. */
const sizes = /\/(48x48|48x60|120x160|200x130|450x600)\//;

/** The types of files that a browser may show. All others are downloaded. */
const shownTypes = /^((image|video|audio)\/[\w.+-]+|application\/pdf|text\/plain)(;[^,]*)?$/;

/** Stores an uploaded file, and returns the path for the records. `kind` is the upload type of the call. */
export function keepFile(db: Database, file: Upload, kind: string): string {
  const ending = /\.[a-z0-9]{1,5}$/i.exec(file.name)?.[0].toLowerCase() ?? '';
  const path = `${folders[kind] ?? folders['14']}/u${db.newId()}${ending}`;
  db.files.set(path, { type: file.type || 'application/octet-stream', content: file.content });
  return path;
}

/** Answers as the file server, below `/UploadFiles`. It holds uploaded files, and draws the pictures of the demo records. */
export function answerFile(db: Database, response: ServerResponse, address: URL): void {
  const path = decodeURIComponent(address.pathname).slice('/UploadFiles/'.length);
  const stored = /^(Style|DepotDisplay)\//.test(path) ? path.replace(sizes, '/Original/') : path.replace(sizes, '/');
  const upload = db.files.get(stored);
  const picture = upload ? undefined : draw(db, stored, sizes.exec(path)?.[1]);
  if (!upload && !picture) {
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('没有这个文件');
    return;
  }
  const type = upload?.type ?? 'image/svg+xml';
  const isShown = shownTypes.test(type);
  send(response, isShown ? type : 'application/octet-stream', upload?.content ?? picture!, {
    'Cache-Control': 'max-age=86400',
    'X-Content-Type-Options': 'nosniff',
    // Nothing that came from a phone may run as a page or a script of this server.
    ...((!isShown || type.includes('xml')) && {
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
    }),
    ...(!isShown && { 'Content-Disposition': 'attachment' }),
  });
}

/** Answers `/Download`, where an attachment is named only by its code. */
export function answerDownload(db: Database, response: ServerResponse, address: URL): void {
  const code = encodeURIComponent(address.searchParams.get('code') ?? '');
  answerFile(db, response, new URL(`/UploadFiles/Attachment/${code}`, address));
}

/** The real server takes a frame from the video. Here every video has the same picture. */
export const answerPoster = (response: ServerResponse): void =>
  send(
    response,
    'image/svg+xml',
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 160"><path fill="#39424e" d="M0 0h160v160H0z"/><path fill="#566273" d="m0 160 56-70 34 40 24-26 46 56z"/></svg>',
  );
