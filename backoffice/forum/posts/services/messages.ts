/*
 * Counts, lists and marks as read the comments and praises that a user got on posts. The services
 * share `unread`, so the counts agree with the lists. Listing leaves the `read` flags alone; they
 * change only through the last service, after which those messages vanish from counts and lists
 * alike.
 */
import { ownId } from '../../../engagement/gold';
import type { Database } from '../../../server/database';
import { type Ask, service, type Takes } from '../../../server/service';
import { keysOf } from '../../whose';
import { messageRow, messagesTo } from '../messages';

/** `kind` is "0" for comments and "1" for praises. */
const unread = (db: Database, userId: string, kind: string) =>
  messagesTo(db, userId, '3', db.posts).filter(({ comment }) => !comment.read && comment.kind === kind);

service('MiraBrelService.forum.QueryUnReadMsgCountService', { form: 'invoke', keys: 'user_id' }, (ask) => {
  const userId = ownId(ask, 'user_id');
  return unread(ask.db, userId, '0').length + unread(ask.db, userId, '1').length;
});

service('MiraBrelService.forum.QueryUnReadMsgDetailCountService', { form: 'invoke', keys: 'user_id' }, (ask) => {
  const userId = ownId(ask, 'user_id');
  return { commentCount: unread(ask.db, userId, '0').length, praiseCount: unread(ask.db, userId, '1').length };
});

/**
 * Fixes the kind and returns the handler, so that both list services share one body.
 */
const list = (kind: string) => (ask: Ask) => {
  const { data, total } = ask.page(unread(ask.db, ownId(ask, 'post_user_id'), kind));
  return {
    data: data.map((message) => {
      const { comment, content: post } = message;
      // For a reply, `type` and `ref_id` name the comment that it hangs from, while `post_id` is
      // the post at the top of the thread. `post_imgs` leaves out videos.
      return {
        ...messageRow(ask.db, message),
        type: comment.targetKind,
        ref_id: comment.targetId,
        post_id: post.id,
        post_cover_img: post.cover,
        post_imgs: post.files.flatMap(({ url, media_type }) => (media_type === '0' ? url : [])).join(),
        post_title: post.title,
        post_content: post.text,
      };
    }),
    total,
  };
};

const takes: Takes = { form: 'invoke', ...keysOf('post_user_id pageIndex pageSize') };
service('MiraBrelService.forum.QueryUnReadCommentService', takes, list('0'));
service('MiraBrelService.forum.QueryUnReadPraiseService', takes, list('1'));

service('mira-service-mobile/api/mobile/forum/read', { form: 'microservice', keys: 'commentType' }, ({ db, user, text }) => {
  // These are the database's own comment objects, so setting the flag here is enough to store it.
  for (const { comment } of unread(db, user.id, text('commentType'))) comment.read = true;
});
