import type { JsonRecord } from '../../device/contract';
import { Brel, definePage, VekApi, VekApiUI } from 'core';

/** What a push message is about. The server adds what its page needs. */
interface Reference extends JsonRecord {
  ref_type?: number | string;
  ref_id?: number | string;
}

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

type Target = [window: string, content: string, title: string, params?: JsonRecord];

const hasEnded = (time: unknown) => {
  const end = VekApi.getDate(time as string);
  return !!end && Date.now() >= end.getTime();
};

/** The page behind each kind of push message. */
const targets: Record<number, (about: Reference) => Target> = {
  1: ({ ref_id }) => ['new_detail', 'html/article/index', '', { new_id: ref_id }],
  2: ({ ref_id, record_id, group_id, group_name, is_set_top }) => ['task_info_details', 'html/study/task_info_details', '知识详情', {
    info_id: ref_id, record_id, state: 0, learn_type: 1, group_id, group_name, is_set_top: is_set_top || 0,
  }],
  3: () => ['study_mission', 'html/study/task_list', '学习任务'],
  4: ({ ref_id }) => ['growth_path_info', 'html/growth_path/info', '成长路径', { my_path: 0, path_id: ref_id }],
  5: ({ ref_id, send_id }) => ['study_online_answer', 'html/study/online_answer', '线上答题', {
    schemeId: ref_id, recordState: '1', sendId: send_id,
  }],
  6: ({ ref_id, beg_date, end_date }) => ['task_card_detail', 'html/task/task_card_detail', '任务详情', {
    task_id: ref_id, state_code: 1, p_state: '', date: `${beg_date ?? ''}~${end_date ?? ''}`,
  }],
  7: ({ ref_id }) => ['forum_post_info', 'html/forum/info', '帖子详情', { post_type: '0', post_id: ref_id }],
  8: ({ ref_id }) => ['taskInfo', 'html/task/info', '任务详情', {
    task_id: ref_id, footer_file: 'html/templates/foot_commit_btn',
  }],
  9: ({ ref_id, end_date }) => ['activity_pk_info', 'html/questionnaire/dy_details', '问卷调研详情', {
    question_id: ref_id, state: 2, item_state: hasEnded(end_date) ? 2 : 1,
  }],
  101: () => ['forum_post_unread_nums', 'html/forum/unread_nums', '论坛消息'],
  102: () => ['massage_list', 'html/question_answer/massage_list', '我的消息'],
  103: () => ['massage_list', 'html/green_channel/massage_list', '我的消息'],
  104: ({ ref_id }) => ['check_depot_recheck_detail', 'html/check_depot/recheck_detail', '整改任务详情', {
    report_id: ref_id, query_type: 0, check_type: 0,
  }],
  105: ({ ref_id }) => ['check_depot_index', 'html/check_depot/recheck_detail', '计划巡店整改审核', {
    report_id: ref_id, query_type: 2, check_type: 1,
  }],
  106: ({ ref_id }) => ['inspect_question_info', 'html/check_depot/inspect_question_info', '问题详情', {
    query_type: 0, question_type: 0, question_id: ref_id,
  }],
  107: ({ ref_id, question_type }) => ['inspect_question_info', 'html/check_depot/inspect_question_info', '问题详情', {
    query_type: 1, question_type: question_type || 0, question_id: ref_id,
  }],
};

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
    Brel.device.setAppIconBadge(0);
    listen();
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    if (USERID) void device.push.register({ alias: String(USERID), tags: [String(DEPARTID)] });
  },

  /** While the app is in front the phone shows no push message by itself. */
  doPushMsg({ title, content, extra }: { title?: string; content?: string; extra?: unknown }) {
    void Brel.device.notify({ title, content, extra: VekApi.getJson(extra) });
  },

  /** Opens what a tapped notification is about. */
  jumpPage(extra?: JsonRecord) {
    Brel.device.setAppIconBadge(0);
    const about: Reference = VekApi.getJson(extra);
    if (about.push_type_code) return notify.openNotice(about);
    const target = targets[Number(about.ref_type)]?.(about);
    if (!target) return;
    const [window, content, title, params] = target;
    VekApiUI.openWindow('base', window, { title, content, ...params });
  },

  /** The message centre knows the pages of its own notices. */
  openNotice(notice: HomeNotice) {
    Brel.loadScript(['html/user/medal/script/notifymsg.js'], () => {
      VekApi.callFunction(VekApi.eval('prcNotifyClick'), notice);
    });
  },

  /** Asks for the notices of the user's home screen. New ones are shown over the main window, and once by the phone. */
  async getHomeMsg() {
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/query/index');
    const rows = VekApi.getJson(data);
    const known = notices.size;
    for (const notice of (Array.isArray(rows) ? rows : []) as HomeNotice[]) {
      const { msg_id, push_type_code, push_sub_type } = notice;
      if (!msg_id || notices.has(msg_id)) continue;
      const section = String(push_type_code) === '10012' && sections[Number(push_sub_type)];
      notices.set(msg_id, section ? { ...notice, msg_title: section } : notice);
    }
    const msgs = [...notices.values()];
    if (msgs.length === known) return;
    if (device.windows.frameNames().includes(pager)) void VekApiUI.callFunction(device.page.window, pager, 'reShowMsgs', [msgs]);
    VekApiUI.openPopover('html/browsers/homeNotifyMsg', pager, { msgs }, 0, 0, 'auto', 'auto');
    for (const notice of msgs.slice(known)) notify.postNotice(notice);
  },

  postNotice({ msg_title, type_name = '', msg_remark, ...notice }: HomeNotice) {
    const title = msg_title || type_name;
    const content = msg_remark || `新发布了${type_name}，快来看看吧`;
    void Brel.device.notify({ title, content, extra: { ...notice, msg_title: title } });
  },
});
