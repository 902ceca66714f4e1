import { definePage, getPhoto } from 'core';
import { openFollowCode, uploadOwnPhoto } from '../../clerks/shared/ownCard';

/** The functions of the clerk's own card. */
definePage({
  async changePhoto() {
    const photo = await getPhoto({ quality: 100, width: 320, height: 320 });
    if (photo) await uploadOwnPhoto(photo.path);
  },

  openFollowCode,
});
