import { definePage, VekApiUI } from 'core';
import { type Media, mediaGrid, record } from 'kit';
import { askForPhotos } from '../../../_receipt';

/** The photos of a receipt that has been handed in. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record<{ photos: Media[] }>({
      service: askForPhotos,
      fields: ({ photos }) => ({ count: photos.length, grid: mediaGrid(photos) }),
    });
  },
});
