/** Reads codes with the real camera. */
interface Detector {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

const browser = globalThis as { BarcodeDetector?: new () => Detector };

/** Most desktops and every iPhone have no detector of their own. */
async function createDetector(): Promise<Detector | undefined> {
  if (!browser.BarcodeDetector)
    await new Promise((done) =>
      document.head.append(
        Object.assign(document.createElement('script'), { src: '/device/decoder.js', onload: done, onerror: done }),
      ),
    );
  return browser.BarcodeDetector && new browser.BarcodeDetector();
}

export const canSeeCodes = !!navigator.mediaDevices;

/** Shows the camera's picture in the element and reports what it reads until stopped. Answers null when it may not. */
export async function watchCamera(video: HTMLVideoElement, read: (code: string) => void): Promise<(() => void) | null> {
  const detector = await createDetector();
  const stream =
    detector && (await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } }).catch(() => null));
  if (!stream) return null;
  video.srcObject = stream;
  await video.play().catch(() => undefined);
  let last = '';
  const timer = setInterval(async () => {
    const [found] = await detector.detect(video).catch(() => []);
    const code = found?.rawValue ?? '';
    // A code that stays before the lens is one scan, not five a second.
    if (code && code !== last) read(code);
    last = code;
  }, 200);
  return () => {
    clearInterval(timer);
    for (const track of stream.getTracks()) track.stop();
  };
}
