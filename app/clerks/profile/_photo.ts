import { getPhoto, VekApiUI } from 'core';
import { covered, keepOpen, request, text } from 'kit';
import { showPhoto } from '../_person';

/** Manages a person's photo on a form: the server's photo, or a new one that isn't saved yet. */
export function createPhoto(words: { uploading: string; failed: string }) {
  let stored = '';
  let sex = '';
  let picked = '';
  /** The server paths of uploaded photos, so that a second try doesn't upload them again. */
  const uploaded = new Map<string, string>();

  return {
    /** Shows the server's photo, and drops a new one. */
    showStored(path: string, ofSex = sex): void {
      [stored, sex, picked] = [path, ofSex, ''];
      showPhoto(stored, sex);
    },

    /** Answers false when the user has chosen no photo. */
    choose: async (): Promise<boolean> => {
      const photo = await getPhoto({ quality: 50, width: 320, height: 320 });
      if (!photo) return false;
      picked = photo.path;
      showPhoto(picked, sex);
      return true;
    },

    isNew: (): boolean => picked !== '',

    /** The path of the server's photo, which may be empty. */
    stored: (): string => stored,

    /**
     * Uploads a new photo, and answers the path to save, which may be empty. Undefined after a failure, which the user has
     * had time to read.
     */
    async upload(): Promise<string | undefined> {
      const file = picked;
      if (!file) return stored;
      if (uploaded.has(file)) return uploaded.get(file);
      VekApiUI.loader.show(words.uploading);
      const send = () => request('UploadFile', { apiAjax: 1, type: 10, files: { file } });
      const { success, msg, data } = await keepOpen(send, { mustEnd: true });
      const path = success && text(data, 'obj');
      if (!path) {
        await covered(VekApiUI.showToast(msg || words.failed, 1000));
        return undefined;
      }
      uploaded.set(file, path);
      return path;
    },
  };
}

export const ownPhotoWords = { uploading: '正在上传用户头像...', failed: '上传用户头像失败' };
