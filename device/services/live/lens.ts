import type { LiveOptions } from '../../contract';
import { h } from '../../screen/dom';
import { paintSample } from '../samples';

/** Short side of the picture. A browser encodes without the help of the phone's chips: more would make it stutter. */
const shortSide = 360;

/** What the phone sees where there is no camera: plainly no real picture, and one that moves. */
function paintSimulation(canvas: HTMLCanvasElement, isFront: boolean): void {
  const time = new Date();
  paintSample(canvas, isFront ? 3 : 1, Math.sin(time.getTime() / 300) * 26);
  const brush = canvas.getContext('2d')!;
  brush.fillStyle = '#1c2430';
  brush.textAlign = 'center';
  brush.font = '600 30px sans-serif';
  brush.fillText(`模拟 ${time.toTimeString().slice(0, 8)}`, canvas.width / 2, canvas.height * 0.82);
}

/** Draws the whole picture of the camera, cropped to the canvas. */
function paintCamera(canvas: HTMLCanvasElement, video: HTMLVideoElement): void {
  const { videoWidth: width, videoHeight: height } = video;
  const scale = Math.max(canvas.width / width, canvas.height / height);
  const [w, h] = [width * scale, height * scale];
  canvas.getContext('2d')!.drawImage(video, (canvas.width - w) / 2, (canvas.height - h) / 2, w, h);
}

const stop = (stream: MediaStream | null) => stream?.getTracks().forEach((track) => track.stop());

export const openMedia = async (wanted: MediaStreamConstraints): Promise<MediaStream | null> =>
  (await navigator.mediaDevices?.getUserMedia(wanted).catch(() => null)) ?? null;

/** The camera's picture on a canvas: a stream that is made of it goes on while the camera is switched. */
export function openLens({ camera, orientation, frameRate }: LiveOptions) {
  const sides = [shortSide, (shortSide * 16) / 9];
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
    // Many phones open one camera only after the other is closed.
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
