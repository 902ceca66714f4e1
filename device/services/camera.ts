/** Reads codes with the real camera, where the browser can. */
interface Detector {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string; format: string }[]>;
}

const Detector = (globalThis as { BarcodeDetector?: new () => Detector }).BarcodeDetector;

export const canSeeCodes = !!Detector && !!navigator.mediaDevices;

/** Shows the camera's picture in the element and reports what it reads until stopped. Answers null when it may not. */
export async function watchCamera(video: HTMLVideoElement, read: (code: string) => void): Promise<(() => void) | null> {
  const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } }).catch(() => null);
  if (!stream || !Detector) return null;
  video.srcObject = stream;
  await video.play();
  const detector = new Detector();
  const timer = setInterval(async () => {
    const [found] = await detector.detect(video).catch(() => []);
    if (found) read(found.rawValue);
  }, 200);
  return () => {
    clearInterval(timer);
    for (const track of stream.getTracks()) track.stop();
  };
}
