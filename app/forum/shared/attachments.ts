import { listIn } from 'core';
import { type Media, text } from 'kit';

/** The photos and videos in a record. Each service has its own field names; a bare text is the path of a photo. */
export const mediaIn = (files: unknown): Media[] =>
  (listIn(files) ?? []).map((file) =>
    typeof file === 'string'
      ? { path: file }
      : {
          path: text(file, 'url', 'attachUrl', 'attach_url'),
          isVideo: text(file, 'media_type', 'attachType', 'attach_type', 'type') === '1',
        },
  );
