import { $, Brel, definePage, type MsgMenuItem, onLoginListener, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, latest, onPull } from 'kit';
import { typeLook } from '../shared/typeLook';
import { counters, countOf } from './_counts';

const { MsgMenu } = Brel;
const { window: ownWindow, frame: ownFrame } = device.page;

/** Pages that open in the window "base", although their addresses look like windows of their own. */
const inShell = ['choose_plan_sp', 'gd_plan', 'new_tj'];

/** The last known number of each type. */
const counts = new Map<string, number>();
/** The running requests by type. A second caller gets the same promise instead of a new request. */
const asked = new Map<string, Promise<void>>();

const readTypes = latest(() => MsgMenu.getUserMsgMenus());

/** The types on the page that have a number. */
const counted = (): string[] =>
  $('[msg_type_id]')
    .toArray()
    .map((element) => element.getAttribute('msg_type_id')!)
    .filter((id) => id in counters);

const showOnTab = (sum: number) => void VekApiUI.callFunction(ownWindow, '', 'changeTabNum', [ownFrame, sum]);

function showCount(id: string): void {
  const count = counts.get(id);
  const label = count === undefined ? '-' : count > 99 ? '99+' : count > 0 ? String(count) : '';
  $(`[msg_type_id="${id}"] .msg-num`)
    .text(label)
    .toggleClass('quiet', count === undefined);
}

async function ask(id: string): Promise<void> {
  const user = VekApi.getLoginUser().USERID;
  const count = await countOf(id);
  if (user !== VekApi.getLoginUser().USERID) return;
  if (count !== undefined) counts.set(id, count);
  showCount(id);
}

/** The user's open messages and to-dos by type, each with its number. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    onPull(page.refresh);
    VekApiUI.addEventCallback('onMsgMenuStateChange', page.refresh);
    VekApiUI.onWindowShow(page.getNums);
    device.events.on('resume', page.getNums);
    void page.refresh();
  },

  onUserlog() {
    counts.clear();
    asked.clear();
    $('.menu-groups').empty().addClass('loading');
    void page.refresh();
  },

  async refresh() {
    showOnTab(0);
    const result = await readTypes();
    if (!result) return;
    const place = $('.menu-groups');
    if (!result.success)
      return void place
        .removeClass('loading')
        .empty()
        .append(failureBlock('nodata failed', result, page.refresh));
    const types = result.data.filter(page.onBeforeMsgData);
    const groups = MsgMenu.groups(types);
    draw(
      place,
      'group',
      groups.map(({ group_name }) => ({ group_name })),
    );
    groups.forEach(({ items }, at) => draw(place.find('.items').eq(at), 'tile', items, typeLook));
    // Shows the old numbers until the new ones have come.
    for (const id of counts.keys()) showCount(id);
    if (!groups.length) place.append('<div class="nodata">暂无数据</div>');
    await page.getNums();
  },

  /** Leaves out types that only the settings show. Editions can leave out more. */
  onBeforeMsgData: ({ msg_type_id }: MsgMenuItem): boolean =>
    msg_type_id !== '1017' || !['0', '1'].includes(String(VekApi.getLoginUser().USERTYPE)),

  /** Loads the numbers, and sends their sum to the main window for the tab's badge. */
  async getNums() {
    await Promise.all(counted().map(page.doGetTaskNum));
    // The types are read from the page again, as they may have changed during the requests, even to those of another user.
    showOnTab(counted().reduce((sum, id) => sum + (counts.get(id) ?? 0), 0));
  },

  doGetTaskNum(id: string): Promise<void> {
    const asking = asked.get(id) ?? ask(id).finally(() => asked.delete(id));
    asked.set(id, asking);
    return asking;
  },

  onMsgMenuClick({ msg_type_id }: MsgMenuItem) {
    const type = MsgMenu.getInfo(msg_type_id);
    if (!type?.page_address) return;
    const { page_address: address, msg_type_name: title, attr } = type;
    const file = /([^/]+?)(\.\w+)?$/.exec(address)![1]!;
    const isOwnWindow = address.startsWith('widget://') && !inShell.includes(file);
    const content = isOwnWindow ? '' : address.replace(/^widget:\/\/(.+)\.html$/, '$1');
    VekApiUI.openWindow(isOwnWindow ? address : 'base', `msg_${file}`, { title, content, ...attr });
  },
});
