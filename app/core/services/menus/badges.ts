import $ from 'jquery';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { Menu } from './Menu';
import { rowsOf } from '../../runtime/reading';

/**
 * The menus that show counts, by the names of these counts, the request for them, and a function that finds them in the
 * answer.
 */
type Counted = [menus: Record<string, string>, asked: Promise<RequestResult>, counts: (answer: RequestResult) => ServerRecord];

const read = (record: unknown, field: string) => VekApi.getVal(record, field, '1');

/** Turns rows with a name and a count each into one record. */
const countsIn =
  (name: string, count: string) =>
  ({ data }: RequestResult): ServerRecord =>
    Object.fromEntries(rowsOf(data).map((row) => [String(read(row, name)).toUpperCase(), read(row, count)]));

function ask(): Counted[] {
  const { DEPARTID, USERID, USERTYPE } = VekApi.getLoginUser();
  const store = { depotId: DEPARTID, userId: USERID };
  const { invoke, microservice } = VekApi;
  const sections = {
    SETCTION_ID1: 'C1CC0002',
    SETCTION_ID2: 'C1CC0001',
    SETCTION_ID3: 'C1CC0055',
    SETCTION_ID4: 'C1CC0017',
    SETCTION_ID6: 'C1CC0057',
    SETCTION_ID7: 'C1CC0099',
  };
  // The menus for display tasks that wait to be completed, corrected, checked or approved.
  const audit = { 1: 'C1CC4028', 2: 'C1CC0103' }[String(USERTYPE)] ?? 'C1CC2066';
  const display = { 1: 'C1CC0097', 2: 'C1CC0098', 3: audit, 4: 'C1CC2067' };
  return [
    [
      sections,
      invoke('keloBrelService.service.fashion.QueryFashionUnreadNumService', {
        depot_id: DEPARTID,
        isBoss: String(USERTYPE) === '2' ? '0' : '1',
      }),
      countsIn('property_field', 'unreadnum'),
    ],
    [
      { count: 'C1CC0062' },
      microservice('mira-service-mobile/api/mobile/store/query/material/num', store),
      ({ data }) => VekApi.getJson(data),
    ],
    [display, microservice('mira-service-mobile/api/mobile/displaytask/app/display/count', store), countsIn('TYPE', 'NUM')],
    [
      { count: 'C1CC0068' },
      invoke('MiraBrelService.forum.QueryUnReadMsgCountService', { user_id: USERID }),
      ({ data: count }) => ({ count }),
    ],
  ];
}

/** Shows a count on a tile. The badge of a zero stays empty, and then isn't visible. */
const show = (tile: string, count: number) =>
  void $(`.menu-group .menu-group-items ${tile}`)
    .find('.menu-num')
    .text(count || '');

/** The unread counts of each request, by menu. They stay until the next answer, so that no badge disappears for a moment. */
let unread: [menu: string, count: number][][] = [];
/** The user and store to which the counts belong. */
let owner = '';

function draw(): void {
  Menu._groupNums_ = {};
  for (const [code, count] of unread.flat()) {
    show(`[menu_id="${code}"]`, count);
    const groupId = Menu._allmenus_[code]?.groupId;
    if (groupId) Menu._groupNums_[groupId] = (Menu._groupNums_[groupId] ?? 0) + count;
  }
  for (const [groupId, sum] of Object.entries(Menu._groupNums_)) show(`[groupId="${CSS.escape(groupId)}"]`, sum);
}

let latest = 0;

/** Loads the unread counts. As each answer comes, its counts appear on the tiles of the menus and their groups. */
export async function getUserUnReadCount(): Promise<void> {
  const load = ++latest;
  const { USERID, DEPARTID } = VekApi.getLoginUser();
  if (owner !== `${USERID} ${DEPARTID}`) {
    owner = `${USERID} ${DEPARTID}`;
    unread = unread.map((counts) => counts.map(([code]) => [code, 0]));
  }
  // The page may have drawn the tiles anew.
  draw();
  await Promise.all(
    ask().map(async ([menus, asked, countsOf], request) => {
      const answer = await asked;
      // A newer load shows its own counts. After a failure the old counts stay, as the user must not lose sight of
      // waiting work.
      if (load !== latest || !answer.success) return;
      const counts = countsOf(answer);
      unread[request] = Object.entries(menus).map(([name, code]) => [code, VekApi.getFloatValue(read(counts, name))]);
      draw();
    }),
  );
}

type OnMenus = (menus: ServerRecord[] | false, message?: string) => unknown;

/** All menus for a type of users: 0 head office, 1 branch, 2 store, 3 factory. Without a callback a failure is shown. */
export async function getUserMenus(
  call?: OnMenus | null,
  user_type?: number | string,
  showloader?: boolean,
): Promise<ServerRecord[] | false> {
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
