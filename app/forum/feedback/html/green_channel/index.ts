import {
  $,
  definePage,
  getTemplateHtml,
  html,
  type Markup,
  type RequestResult,
  type ServerRecord,
  userInfo,
  Vek,
  VekApiUI,
} from 'core';
import {
  because,
  failureBlock,
  Header,
  latest,
  list,
  type List,
  mediaGrid,
  number,
  onPull,
  request,
  rowsOf,
  save,
  text,
} from 'kit';
import { mediaIn } from '../../../shared/attachments';
import { replyLine } from '../../../shared/reply';
import { askIsAdmin, decode, encode, hidden, openReply } from '../../_feedback';

const everyLabel = '-2';
const buttons = {
  waitAnswer: { val: 'waitAnswer', icon: 'icon-ff12' },
  message: { val: 'message', icon: 'icon-eb50' },
  insert: { val: 'insert', icon: 'icon-f311' },
};

let admin: boolean | undefined;
let feedback: List<ServerRecord> | undefined;
let reply: ReturnType<typeof replyLine>;

/** The conversations below a feedback: each has its first comment and the replies to it. */
const conversationsOf = (record: ServerRecord): ServerRecord[][] =>
  rowsOf(Vek.getVal(record, 'COMMENT_LIST', '1')).map(({ replayList, ...first }) => [first, ...rowsOf(replayList)]);

/** The author of a comment. The first comment of a conversation has other field names than the replies. */
const authorOf = ({
  commentUserId,
  commentUserName,
  fromUserId = commentUserId,
  fromUserName = commentUserName,
}: ServerRecord) => ({
  id: String(fromUserId ?? ''),
  name: String(fromUserName ?? ''),
});

const readUnread = latest(() => request('mira-service-mobile/api/mobile/feedback/app/unread/count'));
const readPending = latest(() =>
  request('mira-service-mobile/api/mobile/feedback/app/query/admin/feedback', {
    user_id: userInfo!.USERID,
    pageIndex: 1,
    pageSize: 15,
  }),
);

const isUser = (id: unknown) => String(id) === String(userInfo!.USERID);
/** Store staff stay anonymous in this channel, so users don't see their own names either. */
const nameFor = (id: unknown, name: string) => (!admin && isUser(id) ? hidden : name);

const talkOf = (record: ServerRecord): Markup =>
  html`${conversationsOf(record).map((items, conversation) =>
    getTemplateHtml(
      VekApiUI.getTemplateByID('said'),
      items.map((item, at) => {
        const { id, name } = authorOf(item);
        return {
          place: item.refId ? '' : 'first',
          conversation,
          at,
          from: nameFor(id, name),
          to: item.toUserName && nameFor(item.toUserId, item.toUserName),
          words: decode(text(item, 'content')),
          media: mediaGrid(mediaIn(item.attachList)),
        };
      }),
    ),
  )}`;

/** The feedback of store staff to head office, with the replies. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reply = replyLine(page.refresh, encode);
    for (const event of ['onAddAnswer', 'onAddFeedback']) VekApiUI.addEventCallback(event, page.refresh);
    onPull(page.refresh);
    // The user may have read messages in another window, so the numbers in the header are loaded again.
    device.events.on('viewappear', page.count);
    void page.start();
  },

  /** Loads the labels and the user's role, on which the buttons and the list depend. */
  async start() {
    // Both requests run at once, which saves time on a slow line.
    const labels = request('mira-service-mobile/api/mobile/feedback/app/query/label');
    admin = await askIsAdmin();
    const { waitAnswer, message, insert } = buttons;
    Header.setButton({ rightBtnIcon: admin ? [waitAnswer, message] : [message, insert] });
    if (admin !== undefined) return page.showFeedback(await labels);
    $('.list')
      .empty()
      .append(failureBlock('nodata failed', { msg: '获取身份失败' }, page.start));
    page.count();
  },

  showFeedback(labels: RequestResult) {
    if (!labels.success) void VekApiUI.showToast('加载标签分类失败');
    const tabs = rowsOf(labels.data).map((label) => ({
      name: text(label, 'LABEL_NAME'),
      attr: { val: text(label, 'LABEL_ID') },
    }));
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [{ name: '全部', attr: { val: everyLabel } }, ...tabs],
      // A tap on the open tab loads it anew.
      onTabClick() {
        if (!feedback) return;
        feedback.reload();
        page.count();
      },
    });
    feedback = list({
      service: 'mira-service-mobile/api/mobile/feedback/app/page',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        labelId: $('.tabs .vektab.active').attr('val'),
        isAdmin: admin,
        keyword: search.trim(),
        pageIndex,
        pageSize,
        userId: userInfo!.USERID,
      }),
      fields: (record) => ({
        author: admin ? text(record, 'USER_NAME') : hidden,
        when: Vek.getFormatDateString(text(record, 'FEEDBACK_DATE'), '0'),
        words: decode(text(record, 'FEEDBACK_CONTENT')),
        media: mediaGrid(mediaIn(Vek.getVal(record, 'ATTACHLIST', '1'))),
        talk: talkOf(record),
        isAdmin: admin,
        isOwn: !admin,
      }),
    });
    page.count();
  },

  refresh() {
    feedback?.refresh();
    page.count();
  },

  /** Shows the number of unread messages. Administrators also see how much feedback has no reply yet. */
  count() {
    const show = async (button: string, reading: Promise<RequestResult | undefined>, field: string) => {
      const result = await reading;
      if (result?.success) Header.setCount(button, number(result.data, field));
    };
    void show('message', readUnread(), 'commentCount');
    if (admin) void show('waitAnswer', readPending(), 'TOTAL');
  },

  onRightBtnClick({ val }: { val?: string }) {
    const open = (name: string, title: string, content: string, params = {}) =>
      VekApiUI.openWindow('base', name, { title, content: `html/green_channel/${content}`, ...params });
    if (val === 'insert') {
      open('add', '添加反馈', 'add', { rightBtnText: '提交', common_ops: {}, eventName: 'onAddFeedback' });
    }
    if (val === 'message') open('massage_list', '我的消息', 'massage_list', { admin });
    if (val === 'waitAnswer') open('wait_answer_list', '待回复的反馈', 'wait_answer_list');
  },

  /** Answers a comment within its conversation. The user's own comments can't be answered. */
  answer(record: ServerRecord, said: HTMLElement) {
    const items = conversationsOf(record)[Number(said.getAttribute('conversation'))]!;
    const item = items[Number(said.getAttribute('at'))]!;
    const { id, name } = authorOf(item);
    if (isUser(id)) return;
    reply(name, { type: '1', ref_id: items[0]!.commentId, reply_comment_id: item.commentId || item.replayId });
  },

  /** Answers the feedback itself, which begins a new conversation. */
  toReply(record: ServerRecord) {
    const subject = { type: 8, ref_id: text(record, 'FEEDBACK_ID'), reply_comment_id: '' };
    openReply(subject, { admin, feedback_username: text(record, 'USER_NAME') });
  },

  async toDelete(record: ServerRecord) {
    const deleted = await save({
      service: 'mira-service-mobile/api/mobile/feedback/app/delete',
      params: { feedbackId: text(record, 'FEEDBACK_ID') },
      confirm: { msg: '确定要删除吗?', cancelText: '取消', sureText: '确定' },
      done: '删除成功',
      failed: because('删除失败'),
      repeatable: true,
    });
    if (deleted) page.refresh();
  },
});
