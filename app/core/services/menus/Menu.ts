import { answer } from '../../runtime/callbacks';
import { microservice } from '../../runtime/forms';
import { extend } from '../../runtime/records';
import type { ServerRecord } from '../../runtime/types';
import { isArray, isObject, isPlainObject } from '../../runtime/values';
import { loader } from '../../ui/loader';
import { showToast } from '../../ui/toast';

/** A menu: its tile, and the window that the tile opens. */
export interface MenuItem {
  itemText: string;
  /** The server's own label for this user, which takes precedence over `itemText`. */
  itemAliaText?: string;
  itemRemark?: string;
  /** The path of the tile's picture, below the app's root. Without a picture the tile shows its icon. */
  iconImage?: string;
  iconClass?: string;
  iconColor?: string;
  iconBgClass?: string;
  iconBgColor?: string;
  win_name: string;
  /** The parameters of the window: its page is in `content`. Without a `title` the window has the tile's label. */
  win_params: Record<string, any>;
  /** A web address that the tile opens in place of its page. */
  url?: string;
  /** The id of the group in which the server lists the menu. */
  groupId?: string;
  menuId: string;
  STORE_ID: string;
  /** The code of a common menu, in the field where the server's menus have theirs. */
  storeId?: string;
  /** The attributes of the tile. */
  attr: Record<string, string>;
}

/** A menu in short form. */
export type MenuRow = [
  text: string,
  look: Pick<MenuItem, 'iconImage' | 'iconClass' | 'iconColor'>,
  window: string,
  page: string,
  params?: Record<string, unknown>,
];
/** A new menu, changes to a known one, or the code of the menu that is copied. */
type Entry = MenuRow | Partial<MenuItem> | string;

/** The registered tables. Every page has them but few read them, so a menu's record is made only when it is needed. */
const tables: Record<string, Entry>[] = [];
const commonCodes = new Set<string>();

const itemOf = ([itemText, look, win_name, content, params]: MenuRow): Partial<MenuItem> => ({
  itemText,
  ...look,
  iconBgClass: '',
  iconBgColor: '',
  win_name,
  win_params: { content, ...params },
  attr: { tap: 'onMyOpClick' },
});

/**
 * Makes a menu's record from the tables. A copy has its source's state at the time of copying; later changes to the
 * source don't affect it.
 */
function find(code: string, known = tables): MenuItem | undefined {
  let item: MenuItem | undefined;
  known.forEach((table, at) => {
    const entry = Object.hasOwn(table, code) ? table[code] : undefined;
    const change = typeof entry === 'string' ? find(entry, known.slice(0, at + 1)) : Array.isArray(entry) ? itemOf(entry) : entry;
    if (change) item = extend(item ?? ({} as MenuItem), { ...change, menuId: code, STORE_ID: code }, true);
  });
  if (item?.attr) item.attr.menu_id = code;
  return item;
}

const codes = () => [...new Set(tables.flatMap((table) => Object.keys(table)))];
const itemsOf = (wanted: Iterable<string>) => [...wanted].flatMap((code) => getInfo(code) ?? []);

/** A copy of a menu's record; with true, of all records by their codes. */
function getInfo(code: string): MenuItem | undefined;
function getInfo(all: true): Record<string, MenuItem>;
function getInfo(code: string | true): unknown {
  if (code === true)
    return Object.fromEntries(
      codes()
        .flatMap((one) => find(one) ?? [])
        .map((item) => [item.menuId, item]),
    );
  const item = find(code);
  if (item?.attr) item.attr.op ||= item.win_name;
  return item;
}

/** Called with the list, or with false and the reason. Without this callback a failure is shown to the user. */
type OnGrants = ((grants: ServerRecord[] | false, msg?: string) => unknown) | null;

async function askGrants(
  path: string,
  fields: ServerRecord,
  common: object[],
  callback?: OnGrants,
  showloader = true,
): Promise<ServerRecord[] | false> {
  if (showloader) loader.show();
  const searchstr = (typeof fields.searchstr === 'string' && fields.searchstr) || 'C1CC';
  const { success, msg, data } = await microservice(`mira-service-mobile/api/mobile/menugroup/app/query/${path}`, {
    ...fields,
    searchstr,
  });
  if (success) {
    const grants = [...(isArray(data) ? data.filter(isObject) : []), ...common];
    answer(callback, grants);
    return grants;
  }
  const text = msg || '获取用户菜单失败';
  if (callback) answer(callback, false, text);
  else void showToast(text);
  return false;
}

/** The menus that the app knows, by code. */
export const Menu = {
  /** Adds menus, or changes the given fields of known ones. */
  register(table: Record<string, Entry>): void {
    tables.push(table);
  },

  /** Adds or changes one menu, and returns its record. */
  add(code: string, data?: MenuRow | Partial<MenuItem>): MenuItem | undefined {
    if (typeof code !== 'string' || !(isPlainObject(data) || isArray(data))) return undefined;
    Menu.register({ [code]: structuredClone(data) as Entry });
    return find(code);
  },

  /** Like `add`. A new menu is also shown to all users, without a grant from the server. */
  addCommonMenu(code: string, data: MenuRow | Partial<MenuItem>): void {
    const isNew = !find(code);
    if (!Menu.add(code, data) || !isNew) return;
    Menu.add(code, { storeId: code });
    commonCodes.add(code);
  },

  getInfo,
  getList: (): MenuItem[] => itemsOf(codes()),
  getCount: (): number => Menu.getList().length,
  getCommonMenus: (): MenuItem[] => itemsOf(commonCodes),

  clear(callback?: () => unknown): void {
    tables.length = 0;
    commonCodes.clear();
    answer(callback);
  },

  /** The menus that the server grants a user, in groups. The common menus are in the `ITEMS` of a last group. */
  getUserMennus(userId?: string, callback?: OnGrants, searchstr?: string, showloader?: boolean): Promise<ServerRecord[] | false> {
    const ITEMS = Menu.getCommonMenus();
    const common = ITEMS.length ? [{ ID: -9999, GROUP_NAME: '通用菜单', ITEMS }] : [];
    return askGrants('menu', { userId, searchstr, parentId: '-1' }, common, callback, showloader);
  },

  /** The same menus as one flat list, with the common menus at its end. */
  getAllUserMennus: (
    userId?: string,
    callback?: OnGrants,
    searchstr?: string,
    showloader?: boolean,
  ): Promise<ServerRecord[] | false> =>
    askGrants('user/menu', { userId, searchstr }, Menu.getCommonMenus(), callback, showloader),

  /** The menus that the server grants the current user, by code. The page that draws the menus sets them. */
  _allmenus_: {} as Record<string, MenuItem>,
  /** The sum of the badges in each group of menus. */
  _groupNums_: {} as Record<string, number>,
};
