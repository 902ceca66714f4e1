import {
  $,
  createRows,
  Dates,
  definePage,
  doPhotoBrowser,
  getPhoto,
  html,
  loadImageUrl,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
  VekUploader,
} from 'core';
import { keepOpen, oneAtATime, request, rowsOf, text } from 'kit';
import { createTimeline } from '../../../_timeline';

const { from_id, to_id, vip_info } = device.page.params;
const services = 'MiraBrelService.clerk_assistant';
const pause = 1000;
/** What is new is asked for again and again, and nobody waits for the answer. */
const askNews = (params: ServerRecord) => VekApi.invoke(`${services}.QueryChatMessageService`, params, null, false);

const timeline = createTimeline();
/** Who has sent something wants to see it. */
let isToBottom = true;
/** Whoever reads the newest message goes on doing so when the keyboard or the choices take room. */
let isAtEnd = true;
/** What was sent without an answer, and how often the clerk had said it before: it may have arrived all the same. */
let unsure: { content: string; before: number } | undefined;
/** The sending of the last message: the next one waits for its answer. */
let lastSending: Promise<unknown> = Promise.resolve();

const now = () => Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss');
const area = () => $('.messages')[0]!;

function onScroll(): void {
  const { scrollTop, clientHeight, scrollHeight } = area();
  isAtEnd = scrollTop + clientHeight >= scrollHeight - 20;
}

const isOwn = (message: ServerRecord) => text(message, 'send_id') === String(from_id);
const timesSaid = (content: string) => timeline.count((message) => isOwn(message) && text(message, 'msg_content') === content);

function kindOf(message: ServerRecord): string {
  const kind = text(message, 'type');
  if (kind === '0') return 'text';
  return kind === '1' || /.\.(jpe?g|png)/.test(text(message, 'msg_content')) ? 'photo' : '';
}

function describe(message: ServerRecord): ServerRecord {
  const [type, content, time] = [kindOf(message), text(message, 'msg_content'), text(message, 'create_date')];
  const isDated = Boolean(Dates.getDate(time));
  const photo = html`<img isload="0" loadsrc="${content}" img_type="style" type="1" tap="openPhoto" alt="照片">`;
  return {
    type,
    content: type === 'photo' ? photo : html`${content}`,
    showTime: isDated ? text(message, 'showTime') : 'dn',
    msg_time: isDated ? Vek.getFormatDateString(time, '1') : '',
    sendImgType: text(message, 'msg_type') === '0' ? 'user' : 'vip',
  };
}

function draw(message: ServerRecord): HTMLElement[] {
  const side = isOwn(message) ? 'right' : 'left';
  return createRows(VekApiUI.getTemplateByID(`msg-tmpl-${side}`), [message], describe);
}

/** What a clerk and a member write to each other. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.bindInput('#text');
    VekApiUI.onWindowScroll({ onScroll, onTop: page.getPreMessage }, '.messages');
    new ResizeObserver(() => isAtEnd && page.doScrollBottom()).observe(area());
    void page.poll();
  },

  // --------------------------------------------------------------------------------------------------------- Reading

  /** Undefined when the server didn't say. */
  async getMessages(order_type: '0' | '1', begDate: string, endDate: string): Promise<ServerRecord[] | undefined> {
    const { success, data } = await request(order_type === '0' ? askNews : `${services}.QueryChatMessageService`, {
      from_user: from_id,
      to_user: to_id,
      ...(begDate && { begDate }),
      ...(endDate && { endDate }),
      query_size: 20,
      order_type,
    });
    return success ? rowsOf(data) : undefined;
  },

  /** The next question waits for the answer to the last one. */
  async poll() {
    await page.getNewMsgs();
    setTimeout(page.poll, pause);
  },

  async getNewMsgs() {
    const latest = timeline.end();
    const found = latest ? await page.getMessages('0', latest, '') : (await page.getMessages('1', '', now()))?.reverse();
    $('.trouble').toggleClass('dn', found !== undefined);
    if (!found) return;
    const stays = isToBottom || isAtEnd;
    const added = page.setMsgHtml(found, false);
    if (!stays || !added.length) return;
    isToBottom = false;
    page.doScrollBottom();
    // A picture takes its room only once it has come.
    $(added).find('img').one('load', page.doScrollBottom);
  },

  getPreMessage: oneAtATime(async () => {
    if (!timeline.begin()) return;
    const found = await page.getMessages('1', '', timeline.begin());
    if (!found) return void VekApiUI.showToast('查询数据失败');
    const below = area().scrollHeight - area().scrollTop;
    page.setMsgHtml(found.reverse(), true);
    area().scrollTop = area().scrollHeight - below;
  }),

  /** Draws those that are new above or below the others. */
  setMsgHtml(messages: ServerRecord[], isAbove: boolean): HTMLElement[] {
    const rows = timeline.add(messages).flatMap(draw);
    if (isAbove) $('.messages').prepend(rows);
    else $('.messages').append(rows, $('.messages > .under-way'));
    if (rows.length) loadImageUrl(rows);
    return rows;
  },

  doScrollBottom: (): void => VekApiUI.scrollToBottom('.messages'),

  openPhoto(message: ServerRecord) {
    const imageUrls = [VekApi.getImage(text(message, 'msg_content'), 'style')];
    doPhotoBrowser({ imageUrls, activeIndex: 0, showList: false, tapClose: false, showShare: false });
  },

  toVipDetail() {
    const vip_id = text(vip_info, 'vip_id');
    if (!vip_id) return;
    const params = { title: '会员详情', content: 'html/vip/index', vip_id, isShowBtns: false, vip_info };
    VekApiUI.openWindow('base', 'vipDetailWin', params);
  },

  // --------------------------------------------------------------------------------------------------------- Sending

  /**
   * Shows a message at once, pale until the server has it, and sends it after those before. Answers whether the member gets
   * it.
   */
  async sendMessage(msg_content: string, type: '0' | '1'): Promise<boolean> {
    const bubble = $(draw({ send_id: from_id, msg_content, type, msg_type: 0 })).addClass('under-way');
    $('.messages').append(bubble);
    loadImageUrl(bubble.toArray());
    if (isAtEnd) page.doScrollBottom();
    const sending = lastSending.then(() => page.deliver(msg_content, type, () => bubble.remove()));
    lastSending = sending;
    const isSent = await keepOpen(() => sending);
    if (!isSent) bubble.remove();
    return isSent;
  },

  /** Where the server's answer was lost, the conversation tells. `shown` is called once it has been read anew. */
  async deliver(msg_content: string, type: '0' | '1', shown: () => unknown): Promise<boolean> {
    const isRepeated = unsure?.content === msg_content;
    if (isRepeated) await page.getNewMsgs();
    const before = isRepeated ? unsure!.before : timesSaid(msg_content);
    const hasArrived = () => timesSaid(msg_content) > before;
    let isSent = hasArrived();
    if (isSent) shown();
    else {
      const message = { from_user: from_id, to_user: to_id, msg_content, msg_type: 0, type };
      const { success, unanswered } = await request(`${services}.SaveMessageService`, message);
      const reading = page.getNewMsgs().then(shown);
      if (unanswered) await reading;
      isSent = success || hasArrived();
    }
    unsure = isSent ? undefined : { content: msg_content, before };
    return isSent;
  },

  /** What could not be sent comes back, before what has been written meanwhile. */
  async onSend() {
    const input = $<HTMLInputElement>('#text');
    const written = String(input.val());
    if (!written.trim()) return;
    input.val('');
    if (await page.sendMessage(written, '0')) return;
    input.val([written, input.val()].filter(Boolean).join(' '));
    void VekApiUI.showToast('消息没有发送，请重试');
  },

  onEnter() {
    isToBottom = true;
    void page.onSend();
  },

  showFootOps() {
    const isOpen = $('.ops').attr('_dow_') === '1';
    $('.ops')
      .attr('_dow_', isOpen ? '0' : '1')
      [isOpen ? 'slideUp' : 'slideDown'](200);
  },

  async choosePhoto(_record: unknown, choice: HTMLElement) {
    const sourceType = choice.getAttribute('val') === 'photo' ? 'album' : 'camera';
    const taken = await getPhoto({ sourceType, quality: 100, width: 640, height: 640 });
    if (!taken) return;
    page.showFootOps();
    const tell = (isStored: boolean, msg: string) => isStored || VekApiUI.showToast(msg);
    const [photo] = await keepOpen(() => VekUploader.uploadStyle(taken.path, tell));
    if (photo) await page.sendPhoto(photo.imgUrl!);
  },

  async sendPhoto(path: string): Promise<void> {
    isToBottom = true;
    if (await page.sendMessage(path, '1')) return;
    if (await VekApiUI.confirmPop({ msg: '照片没有发送，是否重试？', sureText: '重试' })) await page.sendPhoto(path);
  },
});
