/** Reads codes with the real camera. */
interface Detector {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

const browser = globalThis as { BarcodeDetector?: new () => Detector };

/** Most desktop browsers and all iPhones have no detector of their own, so one is loaded. */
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

/**
 * Shows the camera's picture in the element, and reports the codes in it until the returned function is called. Null
 * when the camera may not be used.
 */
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
    // A code that stays in front of the camera counts as one scan.
    if (code && code !== last) read(code);
    last = code;
  }, 200);
  return () => {
    clearInterval(timer);
    for (const track of stream.getTracks()) track.stop();
  };
}
