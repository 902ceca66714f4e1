import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Database } from '../server/database';
import { readBody } from '../server/http';
import { byId } from '../server/lookup';
import { WebmTail } from './webm';

const megabyte = 2 ** 20;
const largestPieceBytes = 16 * megabyte;
/** At this size a recording ends, after about half an hour. */
const largestRecordingBytes = 200 * megabyte;
/** With more unsent video a slow viewer is disconnected. The phone then joins again at the newest picture. */
const mostUnsentBytes = 8 * megabyte;
/** A publisher who is silent for longer counts as gone. */
const silenceMilliseconds = 5000;
const signatureMilliseconds = 1_800_000;

/** The stream of one publisher, until the publisher ends it or falls silent. */
export class LiveStream {
  readonly begunAt = new Date().toISOString();
  isOn = true;
  private readonly tail = new WebmTail();
  private readonly viewers = new Set<ServerResponse>();
  private readonly pieces: Buffer[] = [];
  private recorded = 0;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    readonly publisher: string,
    readonly type: string,
  ) {}

  add(piece: Buffer): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.end(), silenceMilliseconds).unref();
    this.tail.add(piece);
    if ((this.recorded += piece.length) <= largestRecordingBytes) this.pieces.push(piece);
    for (const viewer of this.viewers) {
      viewer.write(piece);
      if (viewer.writableLength > mostUnsentBytes) viewer.destroy();
    }
  }

  show(viewer: ServerResponse): void {
    viewer.writeHead(200, { 'Content-Type': this.type, 'Cache-Control': 'no-store' }).write(this.tail.joined());
    this.viewers.add(viewer);
    viewer.on('close', () => this.viewers.delete(viewer));
  }

  end(): void {
    clearTimeout(this.timer);
    this.isOn = false;
    for (const viewer of this.viewers) viewer.end();
  }

  recording = (): Buffer => Buffer.concat(this.pieces);
}

/** Whether the address of a stream was signed with the service's key, and not too long ago. */
function isSigned({ pathname, searchParams }: URL, key: string): boolean {
  const [, time, digest] = /^(\d+)-0-0-([0-9a-f]{32})$/.exec(searchParams.get('auth_key') ?? '') ?? [];
  const expected = createHash('md5').update(`${pathname}-${time}-0-0-${key}`).digest('hex');
  return digest === expected && Math.abs(Date.now() - Number(time)) < signatureMilliseconds;
}

/** Takes the next piece of a stream, and returns the status code for the answer. */
async function take(db: Database, id: string, request: IncomingMessage, { searchParams }: URL): Promise<number> {
  if (!(Number(request.headers['content-length']) <= largestPieceBytes)) return 413;
  const piece = await readBody(request);
  const [publisher, step] = ['publisher', 'step'].map((name) => searchParams.get(name) ?? '');
  const running = db.liveStreams.get(id);
  const isRunning = running?.isOn && running.publisher === publisher;
  if (step === 'end') {
    if (isRunning) running.end();
    return 204;
  }
  if (byId(db.lives, id)?.state !== '1') return 403;
  if (running?.isOn && !isRunning) return 409;
  let stream = running;
  if (step === 'begin') {
    // Viewers get the stream with this content type.
    const type = request.headers['content-type'] ?? '';
    if (!type.startsWith('video/webm')) return 415;
    running?.end();
    stream = new LiveStream(publisher, type);
  }
  if (!stream?.isOn) return 410;
  try {
    stream.add(piece);
  } catch {
    stream.end();
    return 400;
  }
  // Only a valid stream may replace the last recording, so it is stored after its first piece was accepted.
  db.liveStreams.set(id, stream);
  return 204;
}

/**
 * Plays the streaming service, below `/brellive/`. Phones push a plan's stream to the plan's id, piece by piece, and play it from
 * the id with ".flv", by a signed address. The stream is always WebM, since browsers can neither push nor play the formats of
 * phones.
 */
export async function answerLive(db: Database, request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> {
  const [, id = '', isPlayed] = /^\/brellive\/(\w+)(\.flv)?$/.exec(address.pathname) ?? [];
  if (request.method === 'POST' && !isPlayed) return void response.writeHead(await take(db, id, request, address)).end();
  if (!isPlayed) return void response.writeHead(404).end();
  if (!isSigned(address, db.liveSettings.signKey)) return void response.writeHead(403).end();
  const stream = db.liveStreams.get(id);
  if (stream?.isOn) stream.show(response);
  else response.writeHead(404).end();
}
