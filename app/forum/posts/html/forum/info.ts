/*
 * Shows one post and, below it, its comments. The reader is counted first, then the record is
 * loaded, and the comment panel follows once there is a post. Changed counts go on to the list, so
 * that its card stays right without a reload.
 */
import { $, Brel, definePage, type ServerRecord, userInfo, VekApiUI } from 'core';
import { onPull, record, richText, text, worded } from 'kit';
import { commentPanel, type CommentPanel } from '../../../../engagement/shared/commentPanel';
import { openProfile } from '../../../../engagement/shared/profile';
import { filesOf, natureOf, whenPosted } from '../../_post';

const { post_id = '', post_type = '' } = device.page.params;
const target = { type: '3', ref_id: post_id };

let panel: CommentPanel | undefined;
let readers: number | undefined;

/** A post with its comments. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    // The number of readers is to include this reader. If there is no post, this call tells the user so.
    if (!(await Brel.common.addRead(target))) return void $('.record').removeClass('loading');
    const post = record({
      service: worded('MiraBrelService.forum.QueryForumPostDetailService', '查询详细内容失败'),
      query: { post_id, post_type, user_id: userInfo!.USERID, user_name: userInfo!.USERNAME },
      empty: '暂无无详细内容',
      fields: (found) => ({
        when: whenPosted(found),
        nature: natureOf(found),
        body: richText(text(found, 'content'), 'uri'),
        files: text(found, 'post_type') === '0' ? filesOf(found, (files) => files.length > 0) : '',
      }),
      loaded() {
        page.showReaders();
        // `loaded` can run again after a pull, so the panel is made only the first time. Later
        // pulls refresh it instead.
        panel ??= commentPanel(target, ({ read_users, ...counts }) => {
          readers = read_users;
          page.showReaders();
          VekApiUI.sendEvent('onPostCounted', { post_id, ...counts });
        });
      },
    });
    // The comments are loaded apart from the post, so both are asked for. The panel is still
    // missing if the post never loaded.
    onPull(() => {
      void post.reload();
      panel?.refresh();
    });
  },

  showReaders() {
    // Compares with undefined because the number arrives later than the post, and 0 is a valid
    // count.
    if (readers !== undefined) $('.reads').removeClass('dn').text(`阅读人数 ${readers}`);
  },

  toCommonUserInfo: (post: ServerRecord) => openProfile(text(post, 'post_user_id')),
});
