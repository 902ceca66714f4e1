import { listIn } from 'core';
import { type Media, text } from 'kit';

/** Photos and videos as the services tell them, each in its own spelling. A bare text is the path of a photo. */
export const mediaIn = (files: unknown): Media[] =>
  (listIn(files) ?? []).map((file) =>
    typeof file === 'string'
      ? { path: file }
      : {
          path: text(file, 'url', 'attachUrl', 'attach_url'),
          isVideo: text(file, 'media_type', 'attachType', 'attach_type', 'type') === '1',
        },
  );
