import { doDownloadFile } from 'core';

const folder = 'fs://downloads/image';
/** How often a picture is made smaller at most. */
const passes = 5;

/** What a picture is called: the end of its address. */
export const fileName = (address: string): string => address.split(/[?#]/)[0].split('/').pop() || `${Date.now()}.jpg`;

type Loaded = { path: string } | { error: string };

/** Makes a picture a local file; one from the web is loaded first. A failure says why. */
export async function toFile(address: string, name: string, onProgress?: (percent: number) => void): Promise<Loaded> {
  if (!/^https?:/.test(address)) return { path: address };
  let error = '';
  const file = await doDownloadFile(address, `${folder}/${name}`, (_, msg = '') => (error = msg), onProgress);
  return file ? { path: file.savePath } : { error };
}

/** Puts a picture among the phone's photos. False when the phone could not, or may not. */
export async function saveToAlbum(address: string): Promise<boolean> {
  const file = await toFile(address, fileName(address));
  return 'path' in file && (await device.media.saveToAlbum(file.path)).ok;
}

/** Makes a picture smaller until it has at most `limit` bytes. A file that can't be drawn stays as it is. */
export async function shrink(path: string, limit: number): Promise<string> {
  const file = await device.files.size(path);
  if (!file.ok || file.bytes <= limit) return path;
  try {
    const picture = new Image();
    picture.src = device.files.address(path);
    await picture.decode();
    const smaller = await draw(picture, file.bytes, limit);
    const target = `${folder}/${Date.now()}.jpg`;
    return (await device.files.write(target, smaller)).ok ? target : path;
  } catch {
    return path;
  }
}

async function draw(picture: HTMLImageElement, bytes: number, limit: number, scale = 1, pass = 1): Promise<Blob> {
  const next = scale * Math.min(0.8, Math.sqrt(limit / bytes));
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: Math.ceil(picture.width * next), height: Math.ceil(picture.height * next) });
  const context = canvas.getContext('2d')!;
  // Transparent parts become white, not black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const smaller = await new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!), 'image/jpeg', 0.8));
  return smaller.size > limit && pass < passes ? draw(picture, smaller.size, limit, next, pass + 1) : smaller;
}
