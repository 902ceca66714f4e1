import type { Media } from '../contract';
import { fileAt, writeFile } from '../files/files';
import { pick } from './album';
import { crop } from './crop';
import { playVideo } from './viewer';

/** Adds a picture or video to the phone's photos, where the user can choose it again. */
export const saveToAlbum: Media['saveToAlbum'] = async (path) => {
  const file = /^https?:/.test(path)
    ? await fetch(path).then(
        (answer) => answer.blob(),
        () => null,
      )
    : await fileAt(path);
  if (!file) return { ok: false, error: '没有找到这个文件' };
  const ending = /\.\w+$/.exec(path.split(/[?#]/)[0])?.[0] ?? '.jpg';
  await writeFile(`album://${Date.now()}${ending}`, file);
  return { ok: true };
};

export const media: Media = { pick, saveToAlbum, crop, playVideo };
