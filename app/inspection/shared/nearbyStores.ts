import { getLocation, type RequestResult, type ServerRecord } from 'core';
import { list, type List, type Loaded, request, text } from 'kit';

/**
 * Adds the phone's position to the requests for a list of stores with their distances. The position is found anew for each first
 * page, because the user may have moved on since the last one.
 */
export function withPosition(service: string): (asked: ServerRecord) => Promise<RequestResult> {
  let position: { loc_x: number; loc_y: number } | undefined;
  return async (asked) => {
    if (text(asked, 'pageIndex') === '1') {
      const place = await getLocation(null, () => {}, true);
      position = place && { loc_x: place.lon, loc_y: place.lat };
    }
    return position ? request(service, { ...asked, ...position }) : { success: false, msg: '获取位置信息失败', data: null };
  };
}

interface NearbyStoresOptions {
  service: string;
  /** The parameters besides the paging, the search and the position. */
  params?: () => ServerRecord;
  /** The name of the parameter for the search text. */
  search?: string;
  at?: string;
  /** More fields for the page's template `row`, besides the store's own, its `contact` and `phone`. */
  fields?: (store: ServerRecord) => ServerRecord;
  loaded?: (loaded: Loaded<ServerRecord>) => void;
}

/** Lists the stores near the phone. */
export function nearbyStores({
  service,
  params,
  search = 'search',
  fields,
  ...options
}: NearbyStoresOptions): List<ServerRecord> {
  return list({
    ...options,
    pageSize: 15,
    service: withPosition(service),
    query: ({ page: pageIndex, size: pageSize, search: wanted }) => ({ ...params?.(), pageIndex, pageSize, [search]: wanted }),
    fields: (store) => ({
      contact: text(store, 'department_contact'),
      phone: text(store, 'department_tel', 'department_mobile'),
      ...fields?.(store),
    }),
  });
}
