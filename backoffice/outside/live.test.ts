/*
 * Tests the streaming service over real HTTP, with a backoffice and a server of its own for each
 * test. The `live` fixture offers `push` for a publisher and `watch` for a viewer, and exposes the
 * database to check what was stored. One test compares the bytes that a late viewer gets, the
 * other the status codes of refused and accepted calls.
 */
import { expect, test as base } from '@playwright/test';
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createBackoffice } from '..';

const film = readFileSync('backoffice/forum/live/recording.webm');
/**
 * The id that begins each cluster of a WebM file; the expected film is cut at it.
 */
const cluster = Buffer.from('1f43b675', 'hex');

const test = base.extend<{ live: ReturnType<typeof client> }>({
  // oxlint-disable-next-line no-empty-pattern -- the runner reads from the pattern what a fixture needs: nothing
  live: async ({}, use) => {
    const backoffice = createBackoffice();
    const server = createServer((request, response) => void backoffice.handle(request, response));
    // Port 0 lets the system choose a free one, which is known only once the server listens.
    await new Promise<void>((done) => server.listen(0, done));
    await use(client(backoffice, `http://localhost:${(server.address() as AddressInfo).port}/brellive`));
    // The last test leaves a viewer connected, and `close` alone would wait for that connection.
    server.closeAllConnections();
    server.close();
  },
});

function client({ db }: ReturnType<typeof createBackoffice>, root: string) {
  const [plan] = db.lives;
  return {
    db,
    async push(piece: Buffer, step: string, publisher = 'she', id = plan!.id, type = 'video/webm') {
      const headers = { 'Content-Type': type };
      const address = `${root}/${id}?publisher=${publisher}&step=${step}`;
      return (await fetch(address, { method: 'POST', headers, body: new Uint8Array(piece) })).status;
    },
    // Signs as `isSigned` expects. A test can pass another time or key to get an address that must
    // be refused.
    watch(time = Date.now(), key = db.liveSettings.signKey) {
      const digest = createHash('md5').update(`/brellive/${plan!.id}.flv-${time}-0-0-${key}`).digest('hex');
      return fetch(`${root}/${plan!.id}.flv?auth_key=${time}-0-0-${digest}`);
    },
  };
}

// The sizes make the pieces break at different places, also within a cluster's header.
for (const size of [1000, 4099, 70_000]) {
  test(`who comes late joins at the latest key frame of a film in pieces of ${size} bytes`, async ({ live }) => {
    const [first, ...others] = Array.from({ length: Math.ceil(film.length / size) }, (_, at) =>
      film.subarray(at * size, (at + 1) * size),
    );
    // Held back so that the viewer joins while the stream still runs. The film must be longer than
    // one piece, or nothing would be left here.
    const last = others.pop()!;
    expect(await live.push(first!, 'begin')).toBe(204);
    for (const piece of others) await live.push(piece, 'go%20on');

    const sent = film.subarray(0, film.length - last.length);
    const watching = await live.watch();
    await live.push(last, 'go%20on');
    // Ends the viewer's response, without which reading its whole body would wait until the
    // publisher counts as silent.
    await live.push(Buffer.alloc(0), 'end');
    const seen = Buffer.from(await watching.arrayBuffer());
    // The part before the first cluster, then everything from the last cluster begun before the
    // viewer joined, including the piece sent afterwards.
    const expected = [film.subarray(0, film.indexOf(cluster)), film.subarray(sent.lastIndexOf(cluster))];
    expect(seen.equals(Buffer.concat(expected))).toBe(true);
    expect(live.db.liveStreams.get(live.db.lives[0]!.id)!.recording().equals(film)).toBe(true);
  });
}

test('only a live plan takes a film, from one publisher at a time, and only signed addresses play it', async ({ live }) => {
  const waiting = live.db.lives.find(({ state }) => state === '0')!;
  expect(await live.push(film, 'begin', 'she', waiting.id)).toBe(403);
  expect(await live.push(film, 'go%20on')).toBe(410);
  expect(await live.push(Buffer.alloc(50), 'begin')).toBe(400);
  expect(await live.push(film, 'begin', 'she', undefined, 'text/html')).toBe(415);
  // None of the refused pieces may leave a stream behind, not even the 50 zero bytes, which fail
  // only when they are added.
  expect(live.db.liveStreams.size).toBe(0);
  expect((await live.watch()).status).toBe(404);

  expect(await live.push(film, 'begin')).toBe(204);
  expect(await live.push(film, 'begin', 'another')).toBe(409);
  // Ending is answered with 204 even for a stranger, but the stream goes on, as the last line
  // shows.
  expect(await live.push(film, 'end', 'another')).toBe(204);
  expect((await live.watch(Date.now(), 'guessed')).status).toBe(403);
  // An hour is beyond the half hour for which a signature counts.
  expect((await live.watch(Date.now() - 3_600_000)).status).toBe(403);
  expect((await live.watch()).status).toBe(200);
});
