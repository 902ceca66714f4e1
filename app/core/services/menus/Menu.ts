import { answer } from '../../runtime/callbacks';
import { microservice } from '../../runtime/forms';
import { extend } from '../../runtime/records';
import type { ServerRecord } from '../../runtime/types';
import { isArray, isObject, isPlainObject } from '../../runtime/values';
import { loader } from '../../ui/loader';
import { showToast } from '../../ui/toast';

/** What a menu's tile shows, and the window that it opens. */
export interface MenuItem {
  itemText: string;
  /** The server's own label for this user; it goes before `itemText`. */
  itemAliaText?: string;
  itemRemark?: string;
  /** Picture of the tile, below the app's root. Without one the tile shows its glyph. */
  iconImage?: string;
  iconClass?: string;
  iconColor?: string;
  iconBgClass?: string;
  iconBgColor?: string;
  win_name: string;
  /** What the window is opened with: its page in `content`; without a `title` it takes the tile's label. */
  win_params: Record<string, any>;
  /** An address that the tile opens in place of its page. */
  url?: string;
  /** The group that the server lists the menu in. */
  groupId?: string;
  menuId: string;
  STORE_ID: string;
  /** Of a common menu its code, where a grant has it. */
  storeId?: string;
  /** Attributes of the tile. */
  attr: Record<string, string>;
}

/** A menu in one line. */
export type MenuRow = [
  text: string,
  look: Pick<MenuItem, 'iconImage' | 'iconClass' | 'iconColor'>,
  window: string,
  page: string,
  params?: Record<string, unknown>,
];
/** A new menu, what changes in one, or the code of the menu that this one is a copy of. */
type Entry = MenuRow | Partial<MenuItem> | string;

/** Every page has the tables and few read them, so a menu is put together when it is asked for. */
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

/** A menu as these tables leave it. A copy is of its source as it was then: later changes don't reach it. */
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

/** A copy of the menu's record; with true, of all records by their codes. */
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

/** Gets the list, or false and why there is none. Without it a failure is shown. */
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
  /** Enters menus; of one that is known, only what is given changes. */
  register(table: Record<string, Entry>): void {
    tables.push(table);
  },

  /** Enters or changes one menu, and answers its record. */
  add(code: string, data?: MenuRow | Partial<MenuItem>): MenuItem | undefined {
    if (typeof code !== 'string' || !(isPlainObject(data) || isArray(data))) return undefined;
    Menu.register({ [code]: structuredClone(data) as Entry });
    return find(code);
  },

  /** As `add`. A menu that is new becomes one that everybody has, whatever the server grants. */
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

  /** What the server grants a user, in groups. The common menus follow in `ITEMS` of a group of their own. */
  getUserMennus(userId?: string, callback?: OnGrants, searchstr?: string, showloader?: boolean): Promise<ServerRecord[] | false> {
    const ITEMS = Menu.getCommonMenus();
    const common = ITEMS.length ? [{ ID: -9999, GROUP_NAME: '通用菜单', ITEMS }] : [];
    return askGrants('menu', { userId, searchstr, parentId: '-1' }, common, callback, showloader);
  },

  /** The same as one flat list, with the common menus at its end. */
  getAllUserMennus: (
    userId?: string,
    callback?: OnGrants,
    searchstr?: string,
    showloader?: boolean,
  ): Promise<ServerRecord[] | false> =>
    askGrants('user/menu', { userId, searchstr }, Menu.getCommonMenus(), callback, showloader),

  /** What the server grants the user, by code: filled by the page that draws the menus. */
  _allmenus_: {} as Record<string, MenuItem>,
  /** Sums of the badges of each menu group. */
  _groupNums_: {} as Record<string, number>,
};
