// The comments and praises of a page's content, with buttons to add one's own. Pages import `commentPanel.css`.
import { $, Brel, definePage, type ServerRecord, showGoldAward, VekApiUI } from 'core';
import { latest, list, type List, onDoubt, save, text } from 'kit';
import markup from './commentPanel.html';
import { openProfile } from './profile';
import { aboutComment, changesOf, describeComment, getSummary, praising, type Summary, type Target, told } from './talk';

export interface CommentPanel {
  /** Loads the counts and the lists anew. */
  refresh(): void;
}

/** Adds the panel to the end of the page. `counted` gets the numbers of readers, praises and comments. */
export function commentPanel(target: Target, counted?: (summary: Summary) => void): CommentPanel {
  $(document.body).append(markup);
  /** The id of the comment whose own page was opened last. */
  let openedId = '';
  let lists: List<ServerRecord>[] = [];

  const tabs = $('.talk').createVekTab({
    borderBottom: true,
    tabs: [{ name: '评论' }, { name: '赞' }],
    onTabClick: refresh,
  });
  const choose = (index: number) => void tabs.find('.vektab').eq(index).trigger('click');
  const label = (index: number, name: string, count: number) =>
    void tabs
      .find('.vektabname')
      .eq(index)
      .text(count ? `${name} ${count}` : name);

  const readCounts = latest(() => getSummary(target));

  async function count(): Promise<void> {
    const summary = await readCounts();
    if (!summary) return;
    label(0, '评论', summary.comment_num);
    label(1, '赞', summary.praise_num);
    const isPraised = summary.is_praised === '1';
    $('.talk-bar > .act').attr('class', `act ${isPraised ? 'icon-like-on active' : 'icon-like'}`);
    counted?.(summary);
  }

  function refresh(): void {
    // The strip chooses its first tab before the lists exist.
    if (!lists.length) return;
    void count();
    for (const one of lists) one.reload();
  }

  const listOf = (at: string, row: string, comment_type: string) =>
    list({
      at,
      row,
      service: told(Brel.common.getComments),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ ...target, comment_type, pageIndex, pageSize }),
      fields: describeComment,
    });

  /** Updates a comment's counts, and whether the user praises it. */
  async function update(comment_id: string): Promise<void> {
    const summary = await getSummary({ type: '1', ref_id: comment_id });
    const comment = lists[0]!.records().find((one) => text(one, 'comment_id') === comment_id);
    if (summary && comment) lists[0]!.update(comment, changesOf(summary));
  }

  definePage({
    toAddComment() {
      const params = { title: '评论', rightBtnText: '发表', common_ops: { ...target }, eventName: 'onAddCommonComment' };
      VekApiUI.openWindow('base', 'common_add_comment', { ...params, content: 'html/common/add_comment' });
    },

    async toAddPraise() {
      if (await save(praising(target))) choose(1);
    },

    toAddSubComment(comment: ServerRecord) {
      openedId = text(comment, 'comment_id');
      const params = { title: '评论详情', info: comment, ref_id: openedId, eventName: 'onAddSubCommonComment' };
      VekApiUI.openWindow('base', 'sub_comment_info', { ...params, content: 'html/common/sub_comment_info' });
    },

    async toAddSubPraise(comment: ServerRecord) {
      const about = aboutComment(comment);
      if (!about.ref_id) return;
      if (await save(praising(about))) await update(about.ref_id);
    },

    toCommonUserInfo: (comment: ServerRecord) => openProfile(text(comment, 'comment_user_id')),
  });
  VekApiUI.addEventCallback('onCommentGoldAwardPop', (remind: string) => void showGoldAward(remind));
  VekApiUI.addEventCallback('onAddCommonComment', () => choose(0));
  VekApiUI.addEventCallback('onAddSubCommonComment', () => openedId && void update(openedId));

  lists = [listOf('.talk .comments', 'comment', '0'), listOf('.talk .praises', 'praise', '1')];
  void count();
  // After a failed change only the counts are loaded here: the lists load anew by themselves.
  onDoubt(count);
  return { refresh };
}
