// One photo show with its comments and praises below it, and a bar to comment, praise and share. Pages import
// `_talkPanel.css`.
import { $, Dates, definePage, html, isStoreUser, type ServerRecord, VekApiUI } from 'core';
import { draw, flag, number, record, recordOf, request, text } from 'kit';
import { addComment, addPraise, commentsOf, isUserPraised, praisesOf } from '../shared/talk';
import { changed, idOf } from './_show';
import { doSharePhotoShow } from './_sharing';
import markup from './_talkPanel.html';

/** Joins the day and the time, which the server sends in two fields, to a text such as "今日 14:05". */
export function momentOf(entry: ServerRecord, dayName: string, timeName: string): string {
  const [day, time] = [text(entry, dayName), text(entry, timeName)];
  return `${day && Dates.getFormatDateString(day)} ${time.split(':').slice(0, 2).join(':')}`.trim();
}

const hasPraised = (show: ServerRecord) => flag(show, 'isPraised') || isUserPraised(praisesOf(show));

function whoSays(comment: ServerRecord) {
  const answered = text(comment, 'type') === '2' && text(comment, 'reUserName');
  return html`${text(comment, 'userName')}${answered && html` 回复 ${answered}`}`;
}

/** Creates the lists and the bar when the first record has come. `act` makes a change and tells all pages about it. */
function createPanel(act: (change: (show: ServerRecord) => Promise<unknown>) => Promise<boolean>) {
  $(document.body).append(markup);
  $('.talk').createVekTab({ borderBottom: true, tabs: [{ name: '评论' }, { name: '赞' }] });
  const input = $('.talk-input');
  const typed = () => String(input.val()).trim();
  const checkText = () => void $('.talk-send').prop('disabled', !typed());

  function setWriting(isWriting: boolean): void {
    $('.talk-hint, .talk-foot > .acts').toggleClass('dn', isWriting);
    $('.talk-input, .talk-send, .talk-mask').toggleClass('dn', !isWriting);
    if (isWriting) VekApiUI.focusInput(input);
    else input.val('').trigger('blur');
    checkText();
  }

  function close(): void {
    setWriting(false);
    $('.talk')[0]!.scrollIntoView();
  }

  const panel = definePage({
    writeComment: () => setWriting(true),
    closeComment: close,
    praiseShow: () =>
      act(async (show) => {
        if (hasPraised(show) || !(await addPraise(idOf(show)))) return false;
        // Marks the praise at once: reading the record anew may take a while, or fail.
        return (show.isPraised = true);
      }),
    shareShow: () => act(doSharePhotoShow),

    async sendComment() {
      if (await act((show) => addComment(idOf(show), typed()))) close();
    },
  });

  input.on('input', checkText).on('keydown', ({ key, originalEvent }) => {
    if (key !== 'Enter' || originalEvent?.isComposing) return;
    input.trigger('blur');
    if (typed()) void panel.sendComment();
    else close();
  });
  // The input is scrolled into view after the keyboard has opened.
  input.on('focus', () => void setTimeout(() => input[0]!.scrollIntoView({ block: 'nearest' }), 500));

  return (show: ServerRecord): void => {
    const [comments, praises] = [commentsOf(show), praisesOf(show)];
    const counts = { comment: comments.length, praise: praises.length, share: number(show, 'shareNum', 0) };
    for (const [name, count] of Object.entries(counts)) $(`[data-act="${name}"]`).text(count || '');
    const isPraised = hasPraised(show);
    $('[data-act="praise"]').toggleClass('icon-like-on active', isPraised).toggleClass('icon-like', !isPraised);
    $('[data-act="share"]').prop('disabled', !isStoreUser());
    const names = [`评论 ${counts.comment || ''}`, `赞 ${counts.praise || ''}`];
    $('.talk .vektabname').each((at, name) => void $(name).text(names[at]!.trim()));

    draw('.comments', 'comment', comments, (comment) => ({
      who: whoSays(comment),
      when: momentOf(comment, 'commentDate', 'commentTime'),
    }));
    // "prasieTime" is the server's own spelling.
    draw('.praises', 'praise', praises, (praise) => ({ when: momentOf(praise, 'praiseDate', 'prasieTime') }));
    $('.talk .list:empty').append(html`<div class="nodata">暂无数据</div>`);
  };
}

async function getDetail(query: ServerRecord) {
  const result = await request('com.kelo.app.service.photoshow.QueryPhotoShowDetailService', query);
  if (result.success && idOf(recordOf(result.data) ?? {})) return result;
  return { ...result, success: false, msg: '获取美照详情失败，点击重试' };
}

type Shown = Pick<Parameters<typeof record>[0], 'fields' | 'loaded'>;

/** Shows a photo show in the page's `.show` by its template "show", with its comments and praises. */
export function showWithTalk(photoshow_id: string, { fields, loaded }: Shown = {}) {
  let current: ServerRecord = {};
  let showTalk: ReturnType<typeof createPanel> | undefined;

  const shown = record({
    service: getDetail,
    query: { photoshow_id },
    at: '.show',
    row: 'show',
    keepsEntries: true,
    fields,
    loaded(show, result) {
      current = show;
      showTalk ??= createPanel(act);
      showTalk(show);
      loaded?.(show, result);
    },
  });

  async function act(change: (show: ServerRecord) => Promise<unknown>): Promise<boolean> {
    if (!(await change(current))) return false;
    VekApiUI.sendEvent(changed, photoshow_id);
    void shown.reload();
    return true;
  }

  return shown;
}
