import { answer } from '../../runtime/callbacks';
import { filledLate } from '../../runtime/filledLate';
import { rowsOf } from '../../runtime/reading';
import { extend, getVal } from '../../runtime/records';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { isObject } from '../../runtime/values';
import { VekApi } from '../../runtime/VekApi';
import { mayManage } from '../session/roles';

/** A type of message or to-do. The copy for a user also has the server's fields, with their names in small letters. */
export interface MsgMenuItem extends ServerRecord {
  msg_type_id: string;
  msg_type_name: string;
  msg_type_remark: string;
  /** The page of the type: "html/…" opens in the standard window, "widget://…" is a whole window, "https://…" a web page. */
  page_address: string;
  icon: string;
  bg_color: string;
  /** The parameters of that page. In the registry a parameter that depends on the date is a function. */
  attr: ServerRecord;
  /** In a user's copy: "1" switched on, "0" switched off. */
  state?: string;
}

export interface MsgGroup {
  group_code: string;
  group_name: string;
  items: MsgMenuItem[];
}

/** A type in short form. */
type Row = [name: string, remark: string, page: string, icon: string, params?: ServerRecord, color?: string];

/** The groups and the ids of their types. A type without a group belongs to the last one. */
const groups: [code: string, name: string, ids: string[]][] = [
  ['1001', '会员', ['1003', '1006', '1007', '1009', '1010', '1011', '1017', '1021', '1022']],
  ['1002', '成长', ['1012', '1018', '1020']],
  ['1003', '巡店', ['1013', '1014', '1015', '1016']],
  ['1004', '其他', []],
];

const { enter, known: types } = filledLate(new Map<string, MsgMenuItem>());
const common = new Set<string>();

/** The ids of the types that a user with this role doesn't see. */
function hiddenFrom(userType: string, isManager: boolean): string[] {
  const isOfStore = userType === '2';
  return [
    ...(['0', '1'].includes(userType) ? ['1002', '1003', '1008', '1019'] : []),
    ...(isOfStore ? ['1014'] : ['1006', '1013']),
    ...(isManager ? [] : ['1007', '1009']),
    ...(isOfStore && !isManager ? ['1011'] : []),
  ];
}

function copyOf(type: MsgMenuItem): MsgMenuItem {
  const attr = Object.entries(type.attr).map(([name, value]) => [name, typeof value === 'function' ? value() : value]);
  return structuredClone({ ...type, attr: Object.fromEntries(attr) });
}

/** The copy of a type for a user. The server may add fields and change them, except for the type's id, name and remark. */
function usersCopy(type: MsgMenuItem, row: ServerRecord): MsgMenuItem {
  const sent = Object.fromEntries(Object.entries(row).map(([name, value]) => [name.toLowerCase(), value]));
  const { msg_type_id, msg_type_name, msg_type_remark } = type;
  const state = String(sent.state) === '0' ? '0' : '1';
  return { ...type, ...sent, msg_type_id, msg_type_name, msg_type_remark, state, attr: { ...type.attr, state } };
}

type OnTypes = ((types: MsgMenuItem[], result: RequestResult) => unknown) | null;

/** One type; with true all of them by id. */
function getInfo(id: string | number): MsgMenuItem | undefined;
function getInfo(all: true): Record<string, MsgMenuItem>;
function getInfo(id: string | number | true) {
  if (id === true) return Object.fromEntries([...types()].map(([one, type]) => [one, copyOf(type)]));
  const type = types().get(String(id));
  return type && copyOf(type);
}

/** All types of messages and to-dos that the app knows. All types that are returned are copies. */
export const MsgMenu = {
  register(table: Record<string, Row>): void {
    enter(() => {
      for (const [id, row] of Object.entries(table)) {
        const [msg_type_name, msg_type_remark, page_address, icon, attr = {}, bg_color = '#ff9822'] = row;
        MsgMenu.add(id, { msg_type_name, msg_type_remark, page_address, icon, bg_color, attr });
      }
    });
  },

  /** Adds a type, or changes the given fields of a known one, which keeps its position. */
  add(id: string, data: Partial<MsgMenuItem>): MsgMenuItem | undefined {
    if (typeof id !== 'string' || !isObject(data)) return undefined;
    const type = extend(types().get(id) ?? { attr: { state: '1' } as ServerRecord }, data, true) as MsgMenuItem;
    type.msg_type_id = type.attr.msg_type_id = id;
    types().set(id, type);
    return type;
  },

  getList: (): MsgMenuItem[] => [...types().values()].map(copyOf),
  getCount: (): number => types().size,
  getInfo,
  indexOf: (id: string | number): number => [...types().keys()].indexOf(String(id)),
  remove: (...ids: (string | number)[]): void => ids.forEach((id) => types().delete(String(id))),

  clear(callback?: () => unknown): void {
    types().clear();
    common.clear();
    answer(callback);
  },

  /** Like `add`. A new type also becomes a common one. */
  addCommonMenu(id: string, data: Partial<MsgMenuItem>): void {
    const isNew = !types().has(id);
    if (MsgMenu.add(id, data) && isNew) common.add(id);
  },
  getCommonMenus: (): MsgMenuItem[] => [...common].flatMap((id) => getInfo(id) ?? []),

  /** The user's types in the server's order, both switched on and off; empty after a failure, which the result tells. */
  async getUserAllMsgMenus(_userId?: string, callback?: OnTypes): Promise<RequestResult<MsgMenuItem[]>> {
    const user = VekApi.getLoginUser();
    const result = await VekApi.invoke('MiraBrelService.Common.QueryUserTaskMenuService', { user_id: user.USERID });
    // Without any types there is nothing to hide, so the user's role isn't needed.
    const isManager = result.success && Boolean(await mayManage());
    const hidden = hiddenFrom(String(user.USERTYPE), isManager);
    const data = (result.success ? rowsOf(result.data) : []).flatMap((row) => {
      const type = getInfo(String(getVal(row, 'msg_type_id', '1')));
      return type && !hidden.includes(type.msg_type_id) ? usersCopy(type, row) : [];
    });
    answer(callback, data, result);
    return { ...result, data };
  },

  /** Only the types that the user has switched on. */
  async getUserMsgMenus(userId?: string, callback?: OnTypes): Promise<RequestResult<MsgMenuItem[]>> {
    const result = await MsgMenu.getUserAllMsgMenus(userId);
    const data = result.data.filter(({ state }) => state === '1');
    answer(callback, data, result);
    return { ...result, data };
  },

  async updateState({ msg_type_id = '', state = '' }, callback?: ((result: RequestResult) => unknown) | null) {
    const result = await VekApi.invoke('MiraBrelService.Common.InsertOrDeleteUserTaskMenuService', { msg_type_id, state });
    answer(callback, result);
    return result;
  },

  /** Sorts types into their groups. Groups without a type are left out. */
  groups(list: MsgMenuItem[], callback?: ((groups: MsgGroup[]) => unknown) | null): MsgGroup[] {
    const groupOf = ({ msg_type_id }: MsgMenuItem) => groups.find(([, , ids]) => ids.includes(msg_type_id)) ?? groups.at(-1);
    const known = list.filter(({ msg_type_id }) => types().has(msg_type_id));
    const found = groups
      .map((group) => ({ group_code: group[0], group_name: group[1], items: known.filter((type) => groupOf(type) === group) }))
      .filter(({ items }) => items.length);
    answer(callback, found);
    return found;
  },
};
