/** What a menu's tile shows, and the window that it opens. */
export interface MenuItem {
  itemText: string;
  /** The server's own label for this user; it goes before `itemText`. */
  itemAliaText?: string;
  /** Picture of the tile, below the app's root. Without one the tile shows its glyph. */
  iconImage?: string;
  iconClass?: string;
  iconColor?: string;
  win_name: string;
  /** What the window is opened with: its page in `content`; without a `title` it takes the tile's label. */
  win_params: Record<string, any>;
  /** The group that the server lists the menu in. */
  groupId?: string;
  menuId: string;
  STORE_ID: string;
  /** Attributes of the tile. */
  attr: Record<string, string>;
}

/** A menu in one line. The icon is a picture in `css/home/images`, or the class of a glyph. */
export type MenuRow = [text: string, icon: string, window: string, page: string, params?: Record<string, unknown>];
/** A new menu, what an edition changes in one, or the code of the menu that this one is the same as. */
type Entry = MenuRow | Partial<MenuItem> | string;

const tables: Record<string, Entry>[] = [];

function itemOf([itemText, icon, win_name, content, params]: MenuRow): Partial<MenuItem> {
  const look = icon.startsWith('icon-')
    ? { iconImage: '', iconClass: icon, iconColor: '#8a5510' }
    : { iconImage: icon.includes('/') ? icon : `css/home/images/${icon}.png` };
  return { itemText, ...look, win_name, win_params: { content, ...params } };
}

function find(code: string): Partial<MenuItem> | undefined {
  let item: Partial<MenuItem> | undefined;
  for (const table of tables) {
    const entry = Object.hasOwn(table, code) ? table[code] : undefined;
    const change = typeof entry === 'string' ? find(entry) : Array.isArray(entry) ? itemOf(entry) : entry;
    if (change) item = { ...item, ...change, win_params: { ...item?.win_params, ...change.win_params } };
  }
  return item;
}

const codes = () => [...new Set(tables.flatMap((table) => Object.keys(table)))];

/** The menus that the app knows, by code. Every page has them, so a menu is put together when it is asked for. */
export const Menu = {
  /** Enters menus; of one that is known, only what is given changes. */
  register(table: Record<string, Entry>): void {
    tables.push(table);
  },

  add(code: string, entry: Entry): void {
    Menu.register({ [code]: entry });
  },

  /** A copy of the menu's record. */
  getInfo(code: string): MenuItem | undefined {
    const item = find(code);
    if (!item) return undefined;
    const attr = { tap: 'onMyOpClick', op: item.win_name ?? '', menu_id: code };
    return structuredClone({ ...item, menuId: code, STORE_ID: code, attr }) as MenuItem;
  },

  getList: (prefix = ''): MenuItem[] =>
    codes().filter((code) => code.startsWith(prefix)).flatMap((code) => Menu.getInfo(code) ?? []),

  /** The menus that everybody has, whatever the server grants. */
  getCommonMenus: (): MenuItem[] => Menu.getList('COMM'),

  /** What the server grants the user, by code: filled by the page that draws the menus. */
  _allmenus_: {} as Record<string, MenuItem>,
  /** Sums of the badges of each menu group. */
  _groupNums_: {} as Record<string, number>,
};
