/** How much film one request carries. A viewer is behind by at least as much. */
const pieceTime = 500;
/** Who comes late can join at the next key frame. */
const keyFrameTime = 1000;
/** For a piece that the server doesn't answer. */
const patience = 8000;
const retryAfter = 1000;

/** What the recorder films, until it is stopped. On a slow network the next piece holds all that came meanwhile. */
async function* film(recorder: MediaRecorder): AsyncGenerator<Blob> {
  const parts: Blob[] = [];
  let hasEnded = false;
  let wake = () => undefined as void;
  recorder.addEventListener('dataavailable', ({ data }) => {
    parts.push(data);
    wake();
  });
  recorder.addEventListener('stop', () => {
    hasEnded = true;
    wake();
  });
  recorder.start(pieceTime);
  try {
    while (parts.length || !hasEnded) {
      if (!parts.length) await new Promise<void>((resolve) => (wake = resolve));
      const piece = new Blob(parts.splice(0));
      if (piece.size) yield piece;
    }
  } finally {
    if (recorder.state !== 'inactive') recorder.stop();
  }
}

/**
 * Sends a live film. A browser speaks no RTMP, so the film goes to the same address in pieces, one request after the
 * other. Each says who sends it: two films in one stream could not be told apart.
 */
export function createSender(media: MediaStream, bitRate: number) {
  const publisher = crypto.randomUUID?.() ?? String(Date.now());
  const codecs = [media.getVideoTracks().length && 'vp8', media.getAudioTracks().length && 'opus'].filter(Boolean);
  const mimeType = `video/webm;codecs=${codecs.join()}`;
  const options = { mimeType, videoBitsPerSecond: bitRate * 1000, videoKeyFrameIntervalDuration: keyFrameTime };
  let recorder: MediaRecorder | undefined;
  let isClosed = false;

  /** Answers the status, 0 when there was no answer. */
  const post = (address: string, step: 'begin' | 'go on' | 'end', body?: Blob) =>
    fetch(`${address}?${new URLSearchParams({ publisher, step })}`, {
      method: 'POST',
      headers: { 'Content-Type': mimeType },
      body,
      signal: AbortSignal.timeout(patience),
    }).then(
      (answer) => answer.status,
      () => 0,
    );

  /** Films until it is closed, or until a piece was not taken. Answers the last status. */
  async function send(address: string, onTaken: () => void): Promise<number> {
    recorder = new MediaRecorder(media, options);
    let step: 'begin' | 'go on' = 'begin';
    for await (const piece of film(recorder)) {
      const status = await post(address, step, piece);
      if (status !== 204) return status;
      step = 'go on';
      onTaken();
    }
    return post(address, 'end');
  }

  return {
    /** Answers whether the server takes the film. If it does, the film begins anew after each break. */
    push: (address: string) =>
      new Promise<boolean>((answer) => {
        let isTaken = false;
        async function keepSending(): Promise<void> {
          while (!isClosed) {
            const status = await send(address, () => answer((isTaken = true)));
            // The server wants no film of this broadcast any more.
            if (!isTaken || status === 403) break;
            await new Promise((done) => setTimeout(done, retryAfter));
          }
          answer(false);
        }
        void keepSending();
      }),
    close() {
      isClosed = true;
      if (recorder?.state === 'recording') recorder.stop();
    },
  };
}
