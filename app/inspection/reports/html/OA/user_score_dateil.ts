/*
 * Loads one evaluated item by its `item_id` and `log_id` and puts its pictures and videos into one
 * grid. The name isn't read from the answer but comes along in the page's parameters.
 */
import { definePage, VekApiUI } from 'core';
import { mediaGrid, mediaOf, record, text } from 'kit';
import { pathsIn } from '../../../shared/paths';

const { params } = device.page;

/** What an inspector wrote about one item, with all photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: 'keloBrelService.service.VqCheckDepotHistoryDetailQueryService',
      query: { item_id: text(params, 'item_id'), log_id: text(params, 'log_id') },
      fields: (found) => ({
        name: text(params, 'name'),
        media: mediaGrid(mediaOf(pathsIn(found, 'picturePath'), pathsIn(found, 'videoPath')), { limit: Infinity }),
      }),
    });
  },
});
