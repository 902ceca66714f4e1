import { $, Brel, definePage, onLoginListener, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, latest, number, request, rowsOf, text } from 'kit';

const pauseMilliseconds = 5000;
const service = 'MiraBrelService.clerk_assistant.QueryMessageService';
/** Asks without a loading overlay, because this runs every few seconds. */
const ask = (params: ServerRecord) => VekApi.invoke(service, params, null, false);
/** A login asks anew, so that an answer for the former user is dropped. */
const readChats = latest(() => request(ask, { to_user: VekApi.getLoginUser().USERID }));
/** The messages that were announced already, so that none is announced twice. */
const seen = new Set<string>();
/** The content of the present list. Without changes it isn't drawn anew, as a tap on a replaced row would be lost. */
let shown: string | undefined;

const isPicture = (content: string) => ['.jpg', '.png', '.jpeg'].some((ending) => content.indexOf(ending) > 0);
const wordsOf = (chat: ServerRecord) => (isPicture(text(chat, 'last_content')) ? '[图片]' : text(chat, 'last_content'));

async function announce(chat: ServerRecord): Promise<void> {
  const [id, unread] = [text(chat, 'msg_id'), number(chat, 'msg_num', 0)];
  if (!id || seen.has(id)) return;
  seen.add(id);
  const notice = { title: text(chat, 'vip_name'), content: `[${unread}条]${wordsOf(chat)}`, updateCurrent: true };
  if (unread > 0) await Brel.device.notify(notice);
}

/** Announces the messages one after the other, because each one replaces the one before. */
async function announceAll(chats: ServerRecord[]): Promise<void> {
  for (const chat of chats) await announce(chat);
}

function showTotal(unread: number): void {
  Brel.device.setAppIconBadge(unread);
  void VekApiUI.callFunction(device.page.window, '', 'changeTabNum', [device.page.frame, unread]);
}

/** The members who have written to the user, with the number of unread messages. The page loads them again every few seconds. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    void page.getNewMsgs();
  },

  onUserlog() {
    shown = undefined;
    $('.msg-list').empty().addClass('loading');
    showTotal(0);
    void page.refresh();
  },

  async getNewMsgs() {
    await page.refresh();
    setTimeout(page.getNewMsgs, pauseMilliseconds);
  },

  async refresh() {
    const result = await readChats();
    if (!result) return;
    if (result.success) page.setVipMsgs(rowsOf(result.data));
    // After a failure the loaded messages stay, as the next request follows soon.
    else if (shown === undefined)
      $('.msg-list')
        .removeClass('loading')
        .empty()
        .append(failureBlock('nodata failed', result, page.refresh));
  },

  setVipMsgs(chats: ServerRecord[]) {
    void announceAll(chats);
    const rows = chats.map((chat) => ({
      ...chat,
      words: wordsOf(chat),
      time: Vek.getFormatDateString(text(chat, 'create_date'), '1'),
      unread: number(chat, 'msg_num', 0) || '',
    }));
    if (shown !== JSON.stringify(rows)) {
      shown = JSON.stringify(rows);
      draw('.msg-list', 'vip_msg_tmpl', rows);
      if (!rows.length) $('.msg-list').append('<div class="nodata">暂无数据</div>');
    }
    showTotal(chats.reduce((sum, chat) => sum + number(chat, 'msg_num', 0), 0));
  },

  toChatRoom(chat: ServerRecord) {
    VekApiUI.openWindow('base', 'clerk_vip_chatroom', {
      title: text(chat, 'vip_name'),
      content: 'html/vip/customService/chatrom',
      from_id: VekApi.getLoginUser().USERID,
      to_id: text(chat, 'vip_id'),
      vip_info: chat,
    });
  },
});
