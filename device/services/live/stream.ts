/** A viewer who is further behind jumps to the newest picture. */
const longestDelaySeconds = 3;
const marginSeconds = 1;
/** The watched video that stays in memory. Above `most` the video is removed up to `least`. */
const keptSeconds = { least: 10, most: 30 };
/** The server ends a stream without new video, so a connection that is silent for longer has failed. */
const silenceMilliseconds = 8000;

const once = (target: EventTarget, name: string) =>
  new Promise((resolve) => target.addEventListener(name, resolve, { once: true }));

async function keepUp(video: HTMLVideoElement, buffer: SourceBuffer): Promise<void> {
  const { buffered } = buffer;
  if (!buffered.length) return;
  const [start, end] = [buffered.start(0), buffered.end(buffered.length - 1)];
  // For a viewer who came late the video doesn't begin at 0.
  const now = video.currentTime;
  if (now < start || end - now > longestDelaySeconds) video.currentTime = Math.max(start, end - marginSeconds);
  if (now - start < keptSeconds.most) return;
  buffer.remove(start, now - keptSeconds.least);
  await once(buffer, 'updateend');
}

/** Plays a stream in the element. The stream is loaded until it ends, fails or is aborted. */
export async function openStream(
  video: HTMLVideoElement,
  url: string,
  signal: AbortSignal,
  onEnd: (state: 'stopped' | 'failed') => void,
): Promise<void> {
  const line = new AbortController();
  let timer = 0;
  const listenOn = () => {
    clearTimeout(timer);
    timer = window.setTimeout(() => line.abort(), silenceMilliseconds);
  };
  listenOn();
  const { ok, body, headers } = await fetch(url, { signal: AbortSignal.any([signal, line.signal]) });
  const type = headers.get('Content-Type') ?? '';
  if (!ok || !body || !globalThis.MediaSource?.isTypeSupported(type)) throw new Error(`No stream: ${type}`);
  const source = new MediaSource();
  const address = URL.createObjectURL(source);
  video.src = address;
  await once(source, 'sourceopen');
  URL.revokeObjectURL(address);
  const buffer = source.addSourceBuffer(type);

  async function feed(reader: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>): Promise<void> {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      listenOn();
      buffer.appendBuffer(value);
      await once(buffer, 'updateend');
      await keepUp(video, buffer);
    }
  }
  feed(body.getReader()).then(
    () => onEnd('stopped'),
    () => onEnd('failed'),
  );
}
