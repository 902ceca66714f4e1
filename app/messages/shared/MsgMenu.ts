import { checkStoreManager, type RequestResult, type ServerRecord, VekApi } from 'core';
import { request, rowsOf, text } from 'kit';
import { type MsgMenuItem, typesOf } from './types';

export type { MsgMenuItem };

export interface MsgGroup {
  group_code: string;
  group_name: string;
  items: MsgMenuItem[];
}

const known = typesOf(VekApi.appConfig().channel);

/** What stands in none of them belongs to the last. */
const groups: [code: string, name: string, ids: string[]][] = [
  ['1001', '会员', ['1003', '1006', '1007', '1009', '1010', '1011', '1017', '1021', '1022']],
  ['1002', '成长', ['1012', '1018', '1020']],
  ['1003', '巡店', ['1013', '1014', '1015', '1016']],
  ['1004', '其他', []],
];

const groupOf = ({ msg_type_id }: MsgMenuItem) => groups.find(([, , ids]) => ids.includes(msg_type_id)) ?? groups.at(-1);

/** The types that this kind of user has no business with. */
function hiddenFrom(userType: string, isManager: boolean): string[] {
  const isOfStore = userType === '2';
  return [
    ...(['0', '1'].includes(userType) ? ['1002', '1003', '1008', '1019'] : []),
    ...(isOfStore ? ['1014'] : ['1006', '1013']),
    ...(isManager ? [] : ['1007', '1009']),
    ...(isOfStore && !isManager ? ['1011'] : []),
  ];
}

/** The server may add to a type and change it, except for its words. */
function usersCopy(type: MsgMenuItem, row: ServerRecord): MsgMenuItem {
  const sent = Object.fromEntries(Object.entries(row).map(([name, value]) => [name.toLowerCase(), value]));
  const { msg_type_id, msg_type_name, msg_type_remark } = type;
  const state = text(row, 'state') === '0' ? '0' : '1';
  return { ...type, ...sent, msg_type_id, msg_type_name, msg_type_remark, state, attr: { ...type.attr, state } };
}

/** The kinds of messages and to-dos of this edition. What it hands out are copies. */
export const MsgMenu = {
  getList: (): MsgMenuItem[] => structuredClone(known),

  getInfo: (id: string | number): MsgMenuItem | undefined =>
    structuredClone(known.find((type) => type.msg_type_id === String(id))),

  /** The user's types in the server's order, switched on or off. None after a failure, which the result tells. */
  getUserAllMsgMenus: async (): Promise<RequestResult<MsgMenuItem[]>> => {
    const user = VekApi.getLoginUser();
    const [result, isManager] = await Promise.all([
      request('MiraBrelService.Common.QueryUserTaskMenuService', { user_id: user.USERID }),
      checkStoreManager(),
    ]);
    const hidden = hiddenFrom(text(user, 'USERTYPE'), isManager);
    const data = (result.success ? rowsOf(result.data) : []).flatMap((row) => {
      const type = MsgMenu.getInfo(text(row, 'msg_type_id'));
      return type && !hidden.includes(type.msg_type_id) ? usersCopy(type, row) : [];
    });
    return { ...result, data };
  },

  /** Only those that are switched on. */
  getUserMsgMenus: async (): Promise<RequestResult<MsgMenuItem[]>> => {
    const result = await MsgMenu.getUserAllMsgMenus();
    return { ...result, data: result.data.filter(({ state }) => state === '1') };
  },

  updateState: ({ msg_type_id = '', state = '' }): Promise<RequestResult> =>
    request('MiraBrelService.Common.InsertOrDeleteUserTaskMenuService', { msg_type_id, state }),

  /** Sorts types into the groups in which they are shown. A group without any is left out. */
  groups(types: MsgMenuItem[]): MsgGroup[] {
    const registered = types.filter(({ msg_type_id }) => MsgMenu.getInfo(msg_type_id));
    return groups
      .map((group) => ({
        group_code: group[0],
        group_name: group[1],
        items: registered.filter((type) => groupOf(type) === group),
      }))
      .filter(({ items }) => items.length);
  },
};
