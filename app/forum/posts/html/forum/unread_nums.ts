/*
 * Fills the unread badges of a menu page and opens the list behind an entry. The `val` of an entry
 * ties the steps together: it picks the count field, the title and the `comment_type` handed to
 * the list window. The counts load at the start, on a pull and whenever the view appears, so they
 * are asked for again when the user comes back from a list.
 */
import { $, definePage, userInfo, VekApiUI } from 'core';
import { latest, number, onPull, request } from 'kit';

const titles: Record<string, string> = { 0: '评论', 1: '点赞' };
const counts: Record<string, string> = { 0: 'commentCount', 1: 'praiseCount' };
const highestCount = 99;

const readCounts = latest(() => request('MiraBrelService.forum.QueryUnReadMsgDetailCountService', { user_id: userInfo!.USERID }));

/** The numbers of unread comments and praises for the user. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.on('viewappear', () => void page.getUnReadNums());
    onPull(page.getUnReadNums);
    void page.getUnReadNums();
  },

  async getUnReadNums() {
    VekApiUI.loader.show();
    const result = await readCounts();
    if (!result) return;
    if (!result.success) return void VekApiUI.showToast(result.msg || '查询数据失败');
    for (const [type, name] of Object.entries(counts)) {
      const count = number(result.data, name);
      // A count of 0 leaves the badge empty, 99 shows as 99, and 100 shows as 99+.
      $(`[val="${type}"] .badge`).text(count > highestCount ? `${highestCount}+` : count || '');
    }
  },

  toUnReadComments(_record: unknown, entry: HTMLElement) {
    const comment_type = entry.getAttribute('val')!;
    const params = { title: titles[comment_type], comment_type, rightBtnText: '一键已阅' };
    VekApiUI.openWindow('base', 'forum_unread_comments', { ...params, content: 'html/forum/unread_comments' });
  },
});
