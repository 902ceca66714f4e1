import { Menu, VekApi, type MenuItem } from 'core';

/** A menu that the server grants, or a folder of menus. */
interface Grant {
  /** The menu's code. */
  storeId: string | number;
  /** -1: a folder. */
  storeType: string | number;
  groupId: string;
  /** A label in place of the menu's own, and a web page in place of its page. */
  menuAlianName?: string;
  menugrpUrl?: string;
  storeName?: string;
  menugrpId?: string;
  item?: Grants;
}

/** The server leaves out an empty list, or writes null. */
type Grants = Grant[] | null;

export interface GrantGroup {
  groupId: string;
  groupName: string;
  item?: Grants;
}

/** Tiles under one title. */
export interface TileGroup {
  groupName: string;
  tiles: MenuItem[];
}

const isFolder = (grant: Grant) => String(grant.storeType) === '-1';
export const isWeb = (address: unknown): address is string => /^https?:\/\//.test(String(address));

/** The user's menus by group, or what one folder holds. */
export const askMenus = (parentId = '-1') =>
  VekApi.microservice('mira-service-mobile/api/mobile/menugroup/app/query/menu', {
    userId: VekApi.getLoginUser().USERID, searchstr: 'C1CC', parentId,
  });

function folderTile({ storeName = '', menugrpId = '', groupId }: Grant): MenuItem {
  return {
    itemText: storeName, iconImage: 'css/images/menu_group.png', groupId, win_name: '', win_params: {},
    menuId: menugrpId, STORE_ID: '', attr: { tap: 'onMyOpClick', menu_id: menugrpId },
  };
}

/** What these grants show: a tile for each menu that this edition has, and for each folder that holds one. */
export function tilesOf(grants?: Grants): MenuItem[] {
  return (grants ?? []).flatMap((grant) => {
    if (isFolder(grant)) return tilesOf(grant.item).length ? folderTile(grant) : [];
    const tile = Menu.getInfo(String(grant.storeId));
    if (!tile) return [];
    if (grant.menuAlianName) tile.itemAliaText = grant.menuAlianName;
    if (isWeb(grant.menugrpUrl)) tile.attr.url = grant.menugrpUrl;
    return tile;
  });
}

/** The menus of a folder, then each folder in it with its menus. */
export function sectionsOf(grants?: Grants): TileGroup[] {
  const menuTiles = (item?: Grants) => tilesOf(item?.filter((grant) => !isFolder(grant)));
  const foldersIn = (item?: Grants): TileGroup[] => (item ?? []).filter(isFolder).flatMap((folder) =>
    [...foldersIn(folder.item), { groupName: folder.storeName ?? '', tiles: menuTiles(folder.item) }]);
  return [{ groupName: '', tiles: menuTiles(grants) }, ...foldersIn(grants)];
}

/** All menus among these grants, by code, also those inside folders. */
export function menusIn(grants?: Grants): Record<string, MenuItem> {
  const found: Record<string, MenuItem> = {};
  for (const grant of grants ?? []) {
    const menu = Menu.getInfo(String(grant.storeId));
    if (isFolder(grant)) Object.assign(found, menusIn(grant.item));
    else if (menu) found[menu.menuId] = { ...menu, groupId: grant.groupId };
  }
  return found;
}
