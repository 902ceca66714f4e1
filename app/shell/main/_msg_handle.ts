import type { JsonRecord } from '../../../device/contract';
import { Brel, definePage, VekApi, VekApiUI } from 'core';
import { rowsOf } from 'kit';
import { sections } from '../../messages/shared/matters';
import { type Reference, targets } from './_pushTargets';

/** Something that the server wants the user to see at once. */
interface HomeNotice extends JsonRecord {
  msg_id?: string;
  /** The type and subtype, as in the message centre. */
  push_type_code?: number | string;
  push_sub_type?: number | string;
  msg_title?: string;
  type_name?: string;
  msg_remark?: string;
  ref_id?: number | string;
}

/** The messages that the user hasn't dealt with yet, in the order of their arrival. */
const notices = new Map<string, HomeNotice>();
/** The ids of all messages since the login. The server may send a message again that the user has just read. */
const known = new Set<string>();
let owner: string | undefined;
/** The frame that shows the messages one by one. */
const pager = 'homeNotifyMsg';
let isListening = false;

function listen(): void {
  if (isListening) return;
  isListening = true;
  device.events.on('appintent', notify.jumpPage);
  VekApiUI.addEventCallback('onHomeNoticeRead', ({ msg_id }) => notices.delete(String(msg_id)));
  device.push.onMessage(({ title, text, extra }) => notify.doPushMsg({ title, content: text, extra }));
}

/** Push messages and home messages. They belong to the main window, because it stays open as long as the app runs. */
export const notify = definePage({
  /** Listens for the messages of the current user. Without a connection the app works without push messages. */
  initMsgListener() {
    notify.setBadgeNum(0);
    listen();
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    if (USERID) void device.push.register({ alias: String(USERID), tags: [String(DEPARTID)] });
  },

  setBadgeNum: (num: number | string) => Brel.device.setAppIconBadge(num),

  /** While the app is in front, the phone doesn't show push messages by itself, so the app posts them. */
  doPushMsg({ title, content, extra }: { title?: string; content?: string; extra?: unknown }) {
    void Brel.device.notify({ title, content, extra: VekApi.getJson(extra) });
  },

  /** Opens the page that belongs to a push message, after the user has tapped the message. */
  jumpPage(opened?: { params?: { push?: { extra?: unknown } } }) {
    const push = opened?.params?.push;
    if (!push) return;
    notify.setBadgeNum(0);
    const about: Reference = VekApi.getJson(push.extra);
    const target = targets[Number(about.ref_type)]?.(about);
    if (!target) return;
    const [window, content, title, params] = target;
    VekApiUI.openWindow('base', window, { title, content, ...params });
  },

  /**
   * Loads the messages for the user's home screen. New ones appear over the main window, and once as a notification of
   * the phone.
   */
  async getHomeMsg() {
    const { USERID } = VekApi.getLoginUser();
    if (!USERID) return;
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/query/index');
    if (USERID !== VekApi.getLoginUser().USERID) return;
    if (USERID !== owner) {
      owner = USERID;
      notices.clear();
      known.clear();
      if (device.windows.frameNames().includes(pager)) device.windows.closeFrame(pager);
    }
    const fresh: HomeNotice[] = [];
    for (const notice of rowsOf(data) as HomeNotice[]) {
      const { msg_id, push_type_code, push_sub_type } = notice;
      if (!msg_id || known.has(String(msg_id))) continue;
      const section = String(push_type_code) === '10012' && sections[Number(push_sub_type)];
      known.add(String(msg_id));
      fresh.push(section ? { ...notice, msg_title: section } : notice);
    }
    if (!fresh.length) return;
    for (const notice of fresh) notices.set(String(notice.msg_id), notice);
    const msgs = [...notices.values()];
    if (device.windows.frameNames().includes(pager)) void VekApiUI.callFunction(device.page.window, pager, 'reShowMsgs', [msgs]);
    VekApiUI.openPopover('html/browsers/homeNotifyMsg', pager, { msgs }, 0, 0, 'auto', 'auto');
    for (const notice of fresh) notify.postNotice(notice);
  },

  postNotice({ msg_id, msg_title, msg_remark, type_name, push_type_code, push_sub_type, ref_id }: HomeNotice) {
    const title = msg_title || type_name || '';
    const content = msg_remark || `新发布了${type_name ?? ''}，快来看看吧`;
    const about = { msg_id, title, content, push_type_code, ref_id, push_sub_type };
    void Brel.device.notify({ title, content, extra: { id: msg_id, title, content, extra: about } });
  },
});
