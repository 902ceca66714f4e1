import { definePage } from 'core';
import { viewPhotos } from '../../_carousels';

export const page = definePage({
  ready: () => void viewPhotos(device.page.params.display),
});
