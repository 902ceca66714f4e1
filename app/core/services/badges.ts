/*
 * Fetches unread counts from four services at once and writes them onto the menu tiles. The
 * answers come as pairs of name and count, which are translated into menu codes and gathered in
 * one map. After an answer the whole map is drawn again, and the sums of the groups are left in
 * `Menu._groupNums_`. Groups get a sum only if `Menu._allmenus_` has been filled before.
 * Separately, it loads the list of menus for a type of users.
 */
import $ from 'jquery';
import { Menu } from '../runtime/Menu';
import type { RequestResult, ServerRecord } from '../runtime/types';
import { VekApi } from '../runtime/VekApi';
import { VekApiUI } from '../ui/VekApiUI';

type Counts = [name: string, count: unknown][];

/** What each badge counts: the menu whose tile shows it. */
const menus: Record<string, string | ((userType: string) => string)> = {
  setction_id1: 'C1CC0002',
  setction_id2: 'C1CC0001',
  setction_id3: 'C1CC0055',
  setction_id4: 'C1CC0017',
  setction_id6: 'C1CC0057',
  setction_id7: 'C1CC0099',
  study_mission: 'C1CC0062',
  forum_list: 'C1CC0068',
  // Display tasks to complete, to mend, to audit and to approve.
  display_count_1: 'C1CC0097',
  display_count_2: 'C1CC0098',
  // The tile depends on the user's type: '2' gives C1CC0103, while '0' has no entry and falls back
  // to C1CC2066.
  display_count_3: (userType) => ({ 1: 'C1CC4028', 2: 'C1CC0103' })[userType] ?? 'C1CC2066',
  display_count_4: 'C1CC2067',
};

/**
 * Data that isn't a list yields no rows, so the badges concerned keep the number they had.
 */
const rowsOf = ({ data }: RequestResult): ServerRecord[] => {
  const rows = VekApi.getJson(data);
  return Array.isArray(rows) ? rows : [];
};
const read = (record: unknown, field: string) => VekApi.getVal(record, field, '1');

function ask(): Promise<Counts>[] {
  const { DEPARTID, USERID, USERTYPE } = VekApi.getLoginUser();
  const store = { depotId: DEPARTID, userId: USERID };
  const { invoke, microservice } = VekApi;
  const material = 'mira-service-mobile/api/mobile/store/query/material/num';
  const display = 'mira-service-mobile/api/mobile/displaytask/app/display/count';
  return [
    invoke('keloBrelService.service.fashion.QueryFashionUnreadNumService', { depot_id: DEPARTID, isBoss: String(USERTYPE) === '2' ? '0' : '1' })
      .then((result) => rowsOf(result).map((row) => [read(row, 'property_field'), read(row, 'unreadnum')])),
    microservice(material, store).then(({ data }) => [['study_mission', read(VekApi.getJson(data), 'count')]]),
    microservice(display, store).then((result) => rowsOf(result).map((row) => [`display_count_${read(row, 'TYPE')}`, read(row, 'NUM')])),
    invoke('MiraBrelService.forum.QueryUnReadMsgCountService', { user_id: USERID }).then(({ data }) => [['forum_list', data]]),
  ];
}

/** An empty badge doesn't show. */
const show = (tile: string, count: number) =>
  void $(`.menu-group .menu-group-items ${tile}`).find('.menu-num').text(count || '');

/**
 * Runs again after each answer, so the sums start from nothing; adding to the old ones would count
 * a menu twice. Two menus of one group with 2 and 3 give that group 5.
 */
function draw(counts: Map<string, number>): void {
  Menu._groupNums_ = {};
  for (const [code, count] of counts) {
    show(`[menu_id="${code}"]`, count);
    const groupId = Menu._allmenus_[code]?.groupId;
    if (groupId) Menu._groupNums_[groupId] = (Menu._groupNums_[groupId] ?? 0) + count;
  }
  for (const [groupId, sum] of Object.entries(Menu._groupNums_)) show(`[groupId="${CSS.escape(groupId)}"]`, sum);
}

/**
 * Number of the newest load; an older one compares its own number with it before drawing.
 */
let latest = 0;

/** Loads the unread counts and writes them onto the tiles of the menus and of their groups, as each answer comes. */
export async function getUserUnReadCount(): Promise<void> {
  const load = ++latest;
  const userType = String(VekApi.getLoginUser().USERTYPE);
  const codeOf = (name: string) => {
    const menu = menus[name.toLowerCase()];
    return typeof menu === 'function' ? menu(userType) : menu;
  };
  // Starting from 0 clears the badge of a menu that no answer mentions, instead of leaving an old
  // number there.
  const counts = new Map(Object.keys(menus).map((name) => [codeOf(name)!, 0]));
  await Promise.all(ask().map(async (asked) => {
    for (const [name, count] of await asked) {
      const code = codeOf(String(name));
      if (code) counts.set(code, VekApi.getFloatValue(count));
    }
    // A newer load writes its own counts.
    if (load === latest) draw(counts);
  }));
}

type OnMenus = (menus: ServerRecord[] | false, message?: string) => unknown;

/** All menus for a type of users: 0 head office, 1 branch, 2 store, 3 factory. Without a callback a failure is shown. */
export async function getUserMenus(call?: OnMenus | null, user_type?: number | string, showloader?: boolean): Promise<ServerRecord[] | false> {
  // A type outside 0 to 3, or none at all, becomes 2: both 7 and undefined ask for a store's
  // menus.
  const type = VekApi.isNumber(user_type) && [0, 1, 2, 3].includes(Number(user_type)) ? Number(user_type) : 2;
  if (showloader !== false) VekApiUI.loader.show();
  const { status, msg, obj } = await VekApi.invokeOld('BB5Q', { searchstr: 'C1CC', end: 1000, user_type: type });
  const isFound = String(status) === '1';
  const message = msg || '获取用户菜单失败';
  if (isFound) call?.(obj);
  else if (call) call(false, message);
  else void VekApiUI.showToast(message);
  return isFound && obj;
}
