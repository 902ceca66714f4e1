import type { JsonRecord } from '../../../device/contract';
import { Brel, definePage, VekApi, VekApiUI } from 'core';
import { rowsOf } from 'kit';
import { targets, type Reference } from './_pushTargets';

/** Something that the server wants the user to see at once. */
interface HomeNotice extends JsonRecord {
  msg_id?: string;
  /** Kind and sub-kind, as the message centre counts them. */
  push_type_code?: number | string;
  push_sub_type?: number | string;
  msg_title?: string;
  type_name?: string;
  msg_remark?: string;
  ref_id?: number | string;
}

/** Titles of articles and notices by their section. */
const sections = ['', '时尚资讯', '学习园地', '陈列指导', '公司公告', 'Ipad资讯', '货品学习'];

/** Every notice since the main window was opened, in the order in which they came. */
const notices = new Map<string, HomeNotice>();
/** The frame that shows them one by one. */
const pager = 'homeNotifyMsg';
let isListening = false;

function listen(): void {
  if (isListening) return;
  isListening = true;
  device.events.on('noticeclicked', (about) => notify.jumpPage(about));
  device.events.on('appintent', (opened) => notify.jumpPage(opened?.params));
  device.push.onMessage(({ title, text, extra }) => notify.doPushMsg({ title, content: text, extra }));
}

/** Push messages and notices, as part of the main window: it lives as long as the app runs. */
export const notify = definePage({
  /** Listens for what concerns the user who is signed in now. Without a connection the app goes on without push. */
  initMsgListener() {
    notify.setBadgeNum(0);
    listen();
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    if (USERID) void device.push.register({ alias: String(USERID), tags: [String(DEPARTID)] });
  },

  setBadgeNum: (num: number | string) => Brel.device.setAppIconBadge(num),

  /** While the app is in front the phone shows no push message by itself. */
  doPushMsg({ title, content, extra }: { title?: string; content?: string; extra?: unknown }) {
    void Brel.device.notify({ title, content, extra: VekApi.getJson(extra) });
  },

  /** Opens what a tapped notification is about. */
  jumpPage(extra?: JsonRecord) {
    notify.setBadgeNum(0);
    const about: Reference = VekApi.getJson(extra);
    if (about.extra?.push_type_code) return notify.openNotice({ ...about.extra, msg_title: about.title });
    const target = targets[Number(about.ref_type)]?.(about);
    if (!target) return;
    const [window, content, title, params] = target;
    VekApiUI.openWindow('base', window, { title, content, ...params });
  },

  /** The message centre knows the pages of its own notices. */
  openNotice(notice: HomeNotice) {
    void Brel.loadScript(['html/user/medal/script/notifymsg.js'], () => {
      const route = VekApi.eval('prcNotifyClick');
      if (typeof route === 'function') route(notice);
      else VekApiUI.openWindow('base', 'error', { title: notice.msg_title, content: 'error/error' });
    });
  },

  /** Asks for the notices of the user's home screen. New ones are shown over the main window, and once by the phone. */
  async getHomeMsg() {
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/query/index');
    const known = notices.size;
    for (const notice of rowsOf(data) as HomeNotice[]) {
      const { msg_id, push_type_code, push_sub_type } = notice;
      if (!msg_id || notices.has(String(msg_id))) continue;
      const section = String(push_type_code) === '10012' && sections[Number(push_sub_type)];
      notices.set(String(msg_id), section ? { ...notice, msg_title: section } : notice);
    }
    const msgs = [...notices.values()];
    if (msgs.length === known) return;
    if (device.windows.frameNames().includes(pager)) void VekApiUI.callFunction(device.page.window, pager, 'reShowMsgs', [msgs]);
    VekApiUI.openPopover('html/browsers/homeNotifyMsg', pager, { msgs }, 0, 0, 'auto', 'auto');
    for (const notice of msgs.slice(known)) notify.postNotice(notice);
  },

  postNotice({ msg_id, msg_title, msg_remark, type_name, push_type_code, push_sub_type, ref_id }: HomeNotice) {
    const title = msg_title || type_name || '';
    const content = msg_remark || `新发布了${type_name ?? ''}，快来看看吧`;
    const about = { msg_id, title, content, push_type_code, ref_id, push_sub_type };
    void Brel.device.notify({ title, content, extra: { id: msg_id, title, content, extra: about } });
  },
});
