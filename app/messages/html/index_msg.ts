import { $, Brel, definePage, onLoginListener, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, number, request, rowsOf, text } from 'kit';

const pause = 5000;
const service = 'MiraBrelService.clerk_assistant.QueryMessageService';
/** It is asked again and again, and nobody waits for the answer. */
const ask = (params: ServerRecord) => VekApi.invoke(service, params, null, false);
/** Each message is announced once. */
const seen = new Set<string>();
/** What is drawn. A row that is drawn anew under a finger would miss its tap. */
let shown: string | undefined;
/** A login asks at once, and the answer to an earlier question then comes too late. */
let latest = 0;

const isPicture = (content: string) => ['.jpg', '.png', '.jpeg'].some((ending) => content.indexOf(ending) > 0);
const wordsOf = (chat: ServerRecord) => (isPicture(text(chat, 'last_content')) ? '[图片]' : text(chat, 'last_content'));

async function announce(chat: ServerRecord): Promise<void> {
  const [id, unread] = [text(chat, 'msg_id'), number(chat, 'msg_num', 0)];
  if (!id || seen.has(id)) return;
  seen.add(id);
  const notice = { title: text(chat, 'vip_name'), content: `[${unread}条]${wordsOf(chat)}`, updateCurrent: true };
  if (unread > 0) await Brel.device.notify(notice);
}

/** One after the other, as each takes the former's place. */
async function announceAll(chats: ServerRecord[]): Promise<void> {
  for (const chat of chats) await announce(chat);
}

function showTotal(unread: number): void {
  Brel.device.setAppIconBadge(unread);
  void VekApiUI.callFunction(device.page.window, '', 'changeTabNum', [device.page.frame, unread]);
}

/** The members who have written to the user, with what is unread. It asks again every few seconds. */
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
    setTimeout(page.getNewMsgs, pause);
  },

  async refresh() {
    const own = ++latest;
    const to_user = VekApi.getLoginUser().USERID;
    const result = await request(ask, { to_user });
    if (own !== latest) return;
    if (result.success) page.setVipMsgs(rowsOf(result.data));
    // What was loaded before stays: the next answer is near.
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
