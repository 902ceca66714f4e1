import { definePage } from 'core';
import { closeWithoutSamples, viewPhotos } from '../../_carousels';

export const page = definePage({
  ready() {
    if (!viewPhotos(device.page.params.display)) closeWithoutSamples();
  },
});
