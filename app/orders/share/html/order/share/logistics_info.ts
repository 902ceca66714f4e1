import { definePage, Vek, VekApiUI } from 'core';
import { draw, mediaGrid, mediaOf, text } from 'kit';

/** What the store has recorded of its shipment of a deal. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const infos = Vek.getJson(device.page.params.infos);
    // The server may send the paths as a list, which `text` joins by ",".
    const photos = mediaOf(text(infos, 'billLogisticsPhoto'));
    const courier = text(infos, 'billLogisticsName', 'billLogisticsCode');
    draw('.shipment', 'shipment', { ...infos, courier, count: photos.length, photos: mediaGrid(photos) });
  },
});
