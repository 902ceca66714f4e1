import { Menu, type MenuItem, type ServerRecord } from 'core';
import { rowsOf, text } from 'kit';
import { isWeb } from './_web';

/**
 * A menu that the server grants, with its code in `storeId`, or a folder with its own grants in `item`. Instead of an empty
 * list the server sends null or nothing.
 */
type Grants = ServerRecord[] | null | undefined;

/** A group of tiles with a title. */
export interface TileGroup {
  groupName: string;
  item: MenuItem[];
}

/** The panels with figures on one edition's home tab. They are granted like menus, but aren't shown as tiles. */
const panels = ['C1CC0077', 'C1CC0078', 'C1CC0079', 'C1CC2052', 'C1CC2053', 'C1CC2054', 'C1CC4017', 'C1CC4018', 'C1CC4019'];
export const isTile = ({ menuId }: MenuItem): boolean => !panels.includes(menuId);

const isFolder = (grant: ServerRecord) => text(grant, 'storeType') === '-1';

const folderTile = ({ storeName = '', menugrpId = '', groupId }: ServerRecord): MenuItem => ({
  itemText: storeName,
  iconImage: 'css/images/menu_group.png',
  iconClass: 'icon-f312',
  iconColor: '#FEBF00',
  groupId,
  win_name: '',
  win_params: {},
  menuId: menugrpId,
  STORE_ID: '',
  attr: { tap: 'onMyOpClick', menu_id: menugrpId },
});

/** The tile of a granted menu. The server can replace the menu's label, and its page by a web page. */
function menuTile(grant: ServerRecord): MenuItem | undefined {
  const tile = Menu.getInfo(text(grant, 'storeId'));
  const [label, url] = [text(grant, 'menuAlianName'), text(grant, 'menugrpUrl')];
  if (tile && label) tile.itemAliaText = label;
  if (tile && isWeb(url)) tile.attr.url = url;
  return tile;
}

/** The tiles for these grants: one for each folder, and one for each menu that this edition has. */
export const tilesOf = (grants: Grants): MenuItem[] =>
  rowsOf(grants).flatMap((grant) => (isFolder(grant) ? folderTile(grant) : (menuTile(grant) ?? [])));

/** The menus of a folder, and after them each folder inside it with its menus. */
export function sectionsOf(grants: Grants): TileGroup[] {
  const menuTiles = (item: Grants) => tilesOf(rowsOf(item).filter((grant) => !isFolder(grant)));
  const foldersIn = (item: Grants): TileGroup[] =>
    rowsOf(item)
      .filter(isFolder)
      .flatMap((folder) => [...foldersIn(folder.item), { groupName: folder.storeName ?? '', item: menuTiles(folder.item) }]);
  return [{ groupName: '', item: menuTiles(grants) }, ...foldersIn(grants)];
}

/** All menus in these grants by their codes, including those inside folders. */
export function menusIn(grants: Grants): Record<string, MenuItem> {
  const found: Record<string, MenuItem> = {};
  for (const grant of rowsOf(grants)) {
    const menu = menuTile(grant);
    if (isFolder(grant)) Object.assign(found, menusIn(grant.item));
    else if (menu) found[menu.menuId] = { ...menu, groupId: grant.groupId };
  }
  return found;
}
