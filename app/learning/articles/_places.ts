// Articles belong to a section type, and within the type to a section and a group. This file loads the sections and groups
// that the user may see, with the numbers of unread articles.
import { $, type RequestResult } from 'core';
import { request, rowsOf, text, worded } from 'kit';
import { level, ownStoreId, storeId } from './_reader';
import { drawUnread } from './_unread';

const { tab_type, section_id = '', group_id = '' } = device.page.params;
const service = 'mira-service-mobile/api/mobile/fashion/query';

const typeOf = (type: unknown) => (/^[1-7]$/.test(String(type)) ? type : '1');
const property_field = `SETCTION_ID${typeOf(tab_type)}`;

export type PlaceKind = 'fashion_type' | 'fashion_group';

/** A section or a group, which a page shows as a tab or a tile. */
export interface Place {
  id: string;
  name: string;
}

const kinds = {
  fashion_type: {
    list: 'fashionTypeByUser',
    query: { property_field, group_id },
    id: 'section_id',
    name: 'section_name',
    unread: 'userFashionUnreadnum',
    unreadQuery: { depot_id: storeId, isBoss: level, property_field, group_id },
    unreadId: 'property_field',
  },
  fashion_group: {
    list: 'fashionGroupByUser',
    query: { property_field, depot_id: ownStoreId, type_id: section_id },
    id: 'group_id',
    name: 'group_name',
    unread: 'userFashionGroupUnreadnum',
    unreadQuery: { depot_id: ownStoreId, isBoss: level, property_field, type_id: section_id },
    unreadId: 'group_id',
  },
};

/** The page parameter that holds the id of a section or group. */
export const idName = (kind: PlaceKind): string => kinds[kind].id;

export async function askPlaces(kind: PlaceKind): Promise<RequestResult<Place[]>> {
  const { list, query, id, name } = kinds[kind];
  const result = await request(worded(`${service}/${list}`, '加载筛选列表失败'), query);
  return { ...result, data: rowsOf(result.data).map((row) => ({ id: text(row, id), name: text(row, name) })) };
}

/** Shows the numbers of unread articles on the tiles. */
export async function showUnread(kind: PlaceKind): Promise<void> {
  const { id, unread, unreadQuery, unreadId } = kinds[kind];
  await drawUnread(`${service}/${unread}`, unreadQuery, (count) =>
    $('.vek-grid-item')
      .filter((_, tile) => tile.getAttribute(id) === text(count, unreadId))
      .find('.menu-num'),
  );
}
