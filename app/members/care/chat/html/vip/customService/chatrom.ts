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
import { keepOpen, oneAtATime, queue, request, rowsOf, save, text } from 'kit';
import { createTimeline } from '../../../_timeline';

const { from_id, to_id, vip_info } = device.page.params;
const services = 'MiraBrelService.clerk_assistant';
const pauseMilliseconds = 1000;
/** The page asks for new messages again and again, and nobody waits for the answer. */
const askNews = (params: ServerRecord) => VekApi.invoke(`${services}.QueryChatMessageService`, params, null, false);

const timeline = createTimeline();
/** True when the page should scroll to the end: the clerk wants to see what she has just sent. */
let isToBottom = true;
/** True while the newest message is in sight. It then stays in sight when the keyboard or the choices take room. */
let isAtEnd = true;
/** Sends one message at a time: each waits for the answer to the one before. */
const sendings = queue();
/** Text that could not be sent. It is back in the input, before anything else. */
let unsent = '';

const now = () => Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss');
const area = () => $('.messages')[0]!;

function onScroll(): void {
  const { scrollTop, clientHeight, scrollHeight } = area();
  isAtEnd = scrollTop + clientHeight >= scrollHeight - 20;
}

const isOwn = (message: ServerRecord) => text(message, 'send_id') === String(from_id);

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

  /** Undefined when the messages could not be read. */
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

  /** Asks for new messages again only after the last answer has come. */
  async poll() {
    await page.getNewMsgs();
    setTimeout(page.poll, pauseMilliseconds);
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
    // A picture has no height until it has loaded, so the page must scroll again then.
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

  /** Draws the new messages above or below the others. */
  setMsgHtml(messages: ServerRecord[], isAbove: boolean): HTMLElement[] {
    const added = timeline.add(messages);
    const rows = added.flatMap(draw);
    if (isAbove) $('.messages').prepend(rows);
    else {
      // The server's messages take the place of the pale ones, even while the answers to sending those are still on the way.
      $('.under-way').slice(0, added.filter(isOwn).length).remove();
      $('.messages').append(rows, $('.under-way'));
    }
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
   * Shows a message at once, pale until the server has it, and sends it after the earlier ones. Answers whether it was sent; if
   * it wasn't, `words` tell the clerk.
   */
  async sendMessage(
    msg_content: string,
    type: '0' | '1',
    words: Pick<Parameters<typeof save>[0], 'failed' | 'retry'>,
  ): Promise<boolean> {
    const bubble = $(draw({ send_id: from_id, msg_content, type, msg_type: 0 })).addClass('under-way');
    $('.messages').append(bubble);
    loadImageUrl(bubble.toArray());
    if (isAtEnd) page.doScrollBottom();
    const params = { from_user: from_id, to_user: to_id, msg_content, msg_type: 0, type };
    const send = () => save({ service: `${services}.SaveMessageService`, params, quiet: true, ...words });
    const sent = await keepOpen(() => sendings.run(send));
    void page.getNewMsgs();
    if (!sent) bubble.remove();
    return sent !== undefined;
  },

  /**
   * A text that could not be sent comes back into the input: after earlier ones, and before what the clerk has typed meanwhile.
   */
  async onSend() {
    const input = $<HTMLInputElement>('#text');
    const written = String(input.val());
    if (!written.trim()) return;
    input.val('');
    if (await page.sendMessage(written, '0', { failed: () => '消息没有发送，请重试' })) return;
    const typed = String(input.val());
    const earlier = typed.startsWith(unsent) ? unsent : '';
    unsent = [earlier, written].filter(Boolean).join(' ');
    input.val([unsent, typed.slice(earlier.length).trimStart()].filter(Boolean).join(' '));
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
    const [photo] = await keepOpen(() => VekUploader.uploadStyle(taken.path, tell), { mustEnd: true });
    if (!photo) return;
    isToBottom = true;
    await page.sendMessage(photo.imgUrl!, '1', {
      retry: ({ unanswered }) => ({
        msg: unanswered ? '没有收到答复，照片可能已经发送，是否重试？' : '照片没有发送，是否重试？',
        sureText: '重试',
      }),
    });
  },
});
