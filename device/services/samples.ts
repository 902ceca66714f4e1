/*
 * Paints simple garment pictures on a canvas, as stills or as a short film. The still and the film
 * share one painting function, which takes a sideways shift; the film calls it repeatedly while a
 * recorder captures the same canvas.
 */
import { h } from '../screen/dom';

/** The colours of sample pictures for a computer without photos. Each shows a garment on a coloured background. */
const grounds = [
  ['#f3d9c9', '#b9563f'],
  ['#d5e3ef', '#38618c'],
  ['#dfe8d5', '#5b7d46'],
  ['#ece0f0', '#77518a'],
  ['#f5e8c4', '#a77a1b'],
  ['#dfe3e6', '#3c464f'],
];

/** Outlines in a square of 100: a shirt, a dress, trousers. */
const outlines = [
  'M34 20 L44 16 Q50 22 56 16 L66 20 L82 36 L73 44 L67 39 L67 84 L33 84 L33 39 L27 44 L18 36 Z',
  'M40 14 L45 14 Q50 24 55 14 L60 14 L62 42 L76 86 L24 86 L38 42 Z',
  'M34 14 L66 14 L72 86 L55 86 L50 36 L45 86 L28 86 Z',
];

export const sampleCount = grounds.length;

/**
 * Both lists are used in rotation, so index 4 gives the fifth colour pair and the second outline.
 * The index must not be negative.
 */
export function paintSample(canvas: HTMLCanvasElement, index: number, shift = 0): void {
  const [ground, colour] = grounds[index % grounds.length];
  const brush = canvas.getContext('2d')!;
  brush.fillStyle = ground;
  brush.fillRect(0, 0, canvas.width, canvas.height);
  const side = Math.min(canvas.width, canvas.height);
  brush.save();
  // Centres the square of 100 units. On 1080 by 1440, the side is 1080, the offset 0 and 180, the
  // scale 10.8. Moving before scaling keeps `shift` in canvas pixels.
  brush.translate((canvas.width - side) / 2 + shift, (canvas.height - side) / 2);
  brush.scale(side / 100, side / 100);
  brush.fillStyle = colour;
  brush.fill(new Path2D(outlines[index % outlines.length]));
  // Without this, the next frame would start from the moved and scaled state.
  brush.restore();
}

export function drawSample(index: number, width = 1080, height = 1440): HTMLCanvasElement {
  const canvas = h('canvas', { width, height });
  paintSample(canvas, index);
  return canvas;
}

/** Two seconds in which the garment sways. Null where the browser can't record. */
export async function filmSample(index: number): Promise<Blob | null> {
  const canvas = drawSample(index, 360, 480);
  if (typeof MediaRecorder === 'undefined' || !canvas.captureStream) return null;
  const type = ['video/mp4', 'video/webm'].find((one) => MediaRecorder.isTypeSupported(one));
  const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: type });
  const parts: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => parts.push(data));
  // The recorder delivers its last data before `stop`, so the parts are complete once this
  // resolves.
  const stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
  recorder.start();
  const start = Date.now();
  // Repaints about 25 times a second, matching the capture rate. One sway of 20 pixels to each
  // side takes about 1.26 seconds.
  const timer = setInterval(() => paintSample(canvas, index, Math.sin((Date.now() - start) / 200) * 20), 40);
  setTimeout(() => recorder.stop(), 2000);
  await stopped;
  clearInterval(timer);
  return new Blob(parts, { type: type ?? 'video/webm' });
}
