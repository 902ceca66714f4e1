/** The video in one request. Viewers see the stream with at least this delay. */
const pieceMilliseconds = 500;
/** From one key frame to the next. A viewer who comes late can start only at a key frame. */
const keyFrameMilliseconds = 1000;
/** The time that the server has to answer a request. */
const answerMilliseconds = 8000;
const retryMilliseconds = 1000;

/**
 * Gives the recorded video in pieces until the recorder is stopped. On a slow network a piece contains everything that
 * was recorded since the last one.
 */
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
  recorder.start(pieceMilliseconds);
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
 * Sends live video. A browser can't use RTMP, so the video goes to the same address in pieces, one request after
 * another. Each request names the sender, as the server could not separate the videos of two senders.
 */
export function createSender(media: MediaStream, bitRate: number) {
  const publisher = crypto.randomUUID?.() ?? String(Date.now());
  const codecs = [media.getVideoTracks().length && 'vp8', media.getAudioTracks().length && 'opus'].filter(Boolean);
  const mimeType = `video/webm;codecs=${codecs.join()}`;
  const options = { mimeType, videoBitsPerSecond: bitRate * 1000, videoKeyFrameIntervalDuration: keyFrameMilliseconds };
  let recorder: MediaRecorder | undefined;
  let isClosed = false;

  /** Sends a piece, and returns the status of the answer; 0 if there was none. */
  const post = (address: string, step: 'begin' | 'go on' | 'end', body?: Blob) =>
    fetch(`${address}?${new URLSearchParams({ publisher, step })}`, {
      method: 'POST',
      headers: { 'Content-Type': mimeType },
      body,
      signal: AbortSignal.timeout(answerMilliseconds),
    }).then(
      (answer) => answer.status,
      () => 0,
    );

  /** Records and sends until the sender is closed or the server doesn't accept a piece. Returns the last status. */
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
    /**
     * Starts sending; false if the server refuses the video. Once the server has accepted it, a new recording starts
     * after each interruption.
     */
    push: (address: string) =>
      new Promise<boolean>((answer) => {
        let isTaken = false;
        async function keepSending(): Promise<void> {
          while (!isClosed) {
            const status = await send(address, () => answer((isTaken = true)));
            // With 403 the server refuses all further video for this broadcast.
            if (!isTaken || status === 403) break;
            await new Promise((done) => setTimeout(done, retryMilliseconds));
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
