// Articles are filed by section type, and within a type by sections and by groups. Here are those that the user may see, and
// how much he hasn't read in each.
import { $, type RequestResult } from 'core';
import { request, rowsOf, text, worded } from 'kit';
import { level, ownStoreId, storeId } from './_reader';
import { drawUnread } from './_unread';

const { tab_type, section_id = '', group_id = '' } = device.page.params;
const service = 'mira-service-mobile/api/mobile/fashion/query';

const typeOf = (type: unknown) => (/^[1-7]$/.test(String(type)) ? type : '1');
const property_field = `SETCTION_ID${typeOf(tab_type)}`;

export type PlaceKind = 'fashion_type' | 'fashion_group';

/** What the tabs or tiles of a page stand for. */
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

/** The parameter under which a page is told the id of such a place. */
export const idName = (kind: PlaceKind): string => kinds[kind].id;

export async function askPlaces(kind: PlaceKind): Promise<RequestResult<Place[]>> {
  const { list, query, id, name } = kinds[kind];
  const result = await request(worded(`${service}/${list}`, '加载筛选列表失败'), query);
  return { ...result, data: rowsOf(result.data).map((row) => ({ id: text(row, id), name: text(row, name) })) };
}

/** Shows on the tiles how many articles are unread. */
export async function showUnread(kind: PlaceKind): Promise<void> {
  const { id, unread, unreadQuery, unreadId } = kinds[kind];
  await drawUnread(`${service}/${unread}`, unreadQuery, (count) =>
    $('.vek-grid-item')
      .filter((_, tile) => tile.getAttribute(id) === text(count, unreadId))
      .find('.menu-num'),
  );
}
