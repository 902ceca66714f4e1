import type { LiveOptions } from '../../contract';
import { h } from '../../screen/dom';
import { paintSample } from '../samples';

/** The browser encodes the video without special hardware, so a larger picture would stutter. */
const shortSidePixels = 360;

/** Draws the picture for a phone without a camera. It moves, and can't be mistaken for a real one. */
function paintSimulation(canvas: HTMLCanvasElement, isFront: boolean): void {
  const time = new Date();
  paintSample(canvas, isFront ? 3 : 1, Math.sin(time.getTime() / 300) * 26);
  const brush = canvas.getContext('2d')!;
  brush.fillStyle = '#1c2430';
  brush.textAlign = 'center';
  brush.font = '600 30px sans-serif';
  brush.fillText(`模拟 ${time.toTimeString().slice(0, 8)}`, canvas.width / 2, canvas.height * 0.82);
}

/** Draws the camera's picture so that it fills the canvas; the rest is cropped. */
function paintCamera(canvas: HTMLCanvasElement, video: HTMLVideoElement): void {
  const { videoWidth: width, videoHeight: height } = video;
  const scale = Math.max(canvas.width / width, canvas.height / height);
  const [w, h] = [width * scale, height * scale];
  canvas.getContext('2d')!.drawImage(video, (canvas.width - w) / 2, (canvas.height - h) / 2, w, h);
}

const stop = (stream: MediaStream | null) => stream?.getTracks().forEach((track) => track.stop());

export const openMedia = async (wanted: MediaStreamConstraints): Promise<MediaStream | null> =>
  (await navigator.mediaDevices?.getUserMedia(wanted).catch(() => null)) ?? null;

/** Shows the camera's picture on a canvas. A stream from the canvas is not interrupted when the user switches the camera. */
export function openLens({ camera, orientation, frameRate }: LiveOptions) {
  const sides = [shortSidePixels, (shortSidePixels * 16) / 9];
  const [width, height] = orientation === 'portrait' ? sides : sides.reverse();
  const canvas = h('canvas', { width, height });
  const video = h('video', { muted: true, playsInline: true });
  let isFront = camera === 'front';
  let stream: MediaStream | null = null;
  let latest = 0;
  let isClosed = false;

  async function look(): Promise<void> {
    if (isClosed) return;
    const own = ++latest;
    // Many phones can open a camera only after the other one has been closed.
    stop(stream);
    stream = null;
    const opened = await openMedia({ video: { facingMode: isFront ? 'user' : 'environment' } });
    if (isClosed || own !== latest) return stop(opened);
    stream = opened;
    video.srcObject = opened;
    if (opened) await video.play().catch(() => undefined);
  }

  const timer = setInterval(() => {
    if (!stream) paintSimulation(canvas, isFront);
    else if (video.videoWidth) paintCamera(canvas, video);
  }, 1000 / frameRate);

  return {
    canvas,
    look,
    turn() {
      isFront = !isFront;
      void look();
    },
    close() {
      isClosed = true;
      clearInterval(timer);
      stop(stream);
    },
  };
}
