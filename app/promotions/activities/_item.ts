import { type ServerRecord, VekApi } from 'core';
import { record } from 'kit';

/** Names the promotion's item in every request about its settings. */
export const itemKey = () => ({
  depot_id: VekApi.getLoginUser().DEPARTID,
  P0742_ID: device.page.params.item_id,
  PROMOTIONS_ID: device.page.params.promotions_id,
});

/** How the old codes want a page of 20. */
export const pageKeys = ({ page: pageIndex, size: pageSize, start, end }: Record<'page' | 'size' | 'start' | 'end', number>) => ({
  pageIndex,
  pageSize,
  start,
  end,
});

/** Shows the item's settings by the page's template "record". */
export const showSettings = (fields: (settings: ServerRecord) => ServerRecord, loaded: (settings: ServerRecord) => void): void =>
  void record({ service: 'B8Z2', query: itemKey(), fields, loaded });
