/*
 * Serves the forum's posts: lists, details, deletion and new posts with their gold. Reading
 * services turn a `Post` into the app's fields with `postRow`, which needs the comments and
 * praises that `talkOf` has grouped. Saving checks the input before it touches `db.posts`, then
 * asks `rewardPost` whether the day's limit still leaves room for gold.
 */
import { changeGold, ownId, ruleOf } from '../../../engagement/gold';
import type { Database } from '../../../server/database';
import { day, now } from '../../../server/days';
import { byId, groupBy } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { typedAsHtml } from '../../typed';
import type { Post } from '../tables/posts';
import { keysOf } from '../../whose';

const mostFiles = 9;
/** Posts from before this day list only the paths of their pictures, as `IMGS`. */
const filesSince = day(-60);

/**
 * Groups the comments once and returns a lookup, so a list need not scan all comments again for
 * each post. Only what stands directly on a post counts: a remark with an answer and a thank-you
 * below it adds 1, not 3.
 */
function talkOf(db: Database) {
  const found = groupBy(
    db.comments.filter(({ targetKind }) => targetKind === '3'),
    ({ targetId }) => targetId,
  );
  return ({ id }: Post) => {
    // A post without any talk has no group, hence the empty array.
    const of = (kind: string) => (found.get(id) ?? []).filter((one) => one.kind === kind);
    return { remarks: of('0'), praises: of('1') };
  };
}

function postRow({ db, user }: Ask, post: Post, { remarks, praises }: ReturnType<ReturnType<typeof talkOf>>) {
  const author = byId(db.users, post.userId);
  // Videos are left out, so a post old enough to get `IMGS` shows its pictures only.
  const pictures = post.files.filter(({ media_type }) => media_type === '0').map(({ url }) => url);
  return {
    post_id: post.id,
    post_user_id: post.userId,
    post_user_name: author?.name ?? '',
    post_user_img: author?.photo ?? '',
    post_user_sex: author?.sex ?? '0',
    post_date: post.createdAt,
    title: post.title,
    content: post.text,
    POST_TYPE: post.layout,
    forum_type: post.typeId,
    nature_type: post.official ? '1' : '0',
    nature_name: post.official ? '官方' : '',
    ...(post.createdAt < filesSince ? { IMGS: pictures.join() } : { ATTACHLIST: post.files }),
    COVER_IMG: post.cover,
    IS_SET_TOP: post.pinned ? 1 : 0,
    deltable: post.userId === user.id ? 1 : 0,
    comment_num: remarks.length,
    praise_num: praises.length,
    is_praised: praises.some(({ userId }) => userId === user.id) ? '1' : '0',
  };
}

function askedPost({ db, text }: Ask): Post {
  const post = byId(db.posts, text('post_id'));
  if (!post) throw new Refusal('帖子不存在或已删除');
  return post;
}

service('MiraBrelService.forum.QueryFilterVqForumTypeService', { form: 'invoke', keys: '' }, ({ db }) =>
  db.postTypes.map(({ id, name }) => ({ id, TYPE_NAME: name })),
);

service(
  'MiraBrelService.forum.QueryForumPostService',
  { form: 'invoke', keys: 'pageIndex pageSize forum_type nature_type user_id' },
  (ask) => {
    const { db, text } = ask;
    const userId = ownId(ask, 'user_id');
    const [typeId, nature] = [text('forum_type'), text('nature_type')];
    const talk = talkOf(db);
    const heat = (post: Post) => talk(post).remarks.length + talk(post).praises.length;
    // An empty type means all types, but "0" is a non-empty string and selects the posts without a
    // type. Nature "0" keeps the user's own posts and "1" the official ones; other values keep
    // all.
    const found = db.posts.filter(
      (post) =>
        (!typeId || post.typeId === typeId) && (nature !== '0' || post.userId === userId) && (nature !== '1' || post.official),
    );
    // This order must come first: the next sort is stable, so posts that tie there stay newest
    // first.
    const newest = found.sort((a, b) => b.createdAt.localeCompare(a.createdAt));
    // Sorting by heat ignores pins. Posts with heat 5, 3 and 5, newest first, become 5, 5, 3, with
    // the newer 5 in front.
    if (nature === '2') newest.sort((a, b) => heat(b) - heat(a));
    else newest.sort((a, b) => Number(b.pinned) - Number(a.pinned));
    const { data, total } = ask.page(newest);
    return { data: data.map((post) => postRow(ask, post, talk(post))), total };
  },
);

service(
  'MiraBrelService.forum.QueryForumPostDetailService',
  { form: 'invoke', ...keysOf('post_id post_type user_id user_name') },
  (ask) => {
    const post = askedPost(ask);
    // An article already is HTML, while typed text must be converted. The result is
    // percent-encoded and replaces the plain `content` of `postRow`, so only this service's caller
    // has to decode it.
    const markup = post.article || typedAsHtml(post.text);
    return { ...postRow(ask, post, talkOf(ask.db)(post)), content: encodeURIComponent(markup) };
  },
);

service('MiraBrelService.forum.DeleteForumPostService', { form: 'invoke', ...keysOf('post_id') }, (ask) => {
  const post = askedPost(ask);
  if (post.userId !== ask.user.id) throw new Refusal('没有权限');
  // The comments on the post stay in the database; the message lists skip them because their post
  // can't be found any more.
  ask.db.posts = ask.db.posts.filter((one) => one !== post);
});

/** Gives gold for the first posts of a day. Returns the text that tells the user, or "" for further posts. */
function rewardPost(db: Database, userId: string, refId: string): string {
  // The rule must exist. Its `from` is used as the number of posts a day that earn gold.
  const { reason, subReason, gold: change, from: posts } = ruleOf(db, '10020001')!;
  // Gold entries are counted, not posts, so deleting a post doesn't free a place. With a limit of
  // 2, the third post of the day finds two entries and earns nothing.
  const rewarded = db.gold.filter((one) => one.userId === userId && one.subReason === subReason && one.at.startsWith(day()));
  if (rewarded.length >= posts) return '';
  changeGold(db, { userId, reason, subReason, refId, change });
  return `恭喜获得${change}金币`;
}

service(
  'MiraBrelService.forum.SaveForumPostService',
  {
    form: 'invoke',
    ...keysOf('content post_type forum_type post_user_id attachList{ url media_type order_index } nature_type=0'),
  },
  (ask) => {
    const { db, text } = ask;
    const userId = ownId(ask, 'post_user_id');
    const files: Post['files'] = ask.json('attachList') ?? [];
    // Pictures without text are enough for a post.
    if (!text('content') && !files.length) throw new Refusal('帖子内容不能为空');
    if (files.length > mostFiles) throw new Refusal(`图片和视频总数不能超过${mostFiles}`);
    // A missing type becomes "0", which has no row in `postTypes` and therefore skips the check.
    const typeId = text('forum_type') || '0';
    if (typeId !== '0' && !byId(db.postTypes, typeId)) throw new Refusal('帖子类型不存在');
    // `media_type` is turned into a string because the rows above compare it strictly with "0"; a
    // number would drop the picture from their lists.
    const post: Post = {
      id: db.newId(),
      userId,
      createdAt: now(),
      title: '',
      text: text('content'),
      article: '',
      layout: text('post_type'),
      official: false,
      typeId,
      files: files.map((file) => ({ ...file, media_type: String(file.media_type) })),
      cover: '',
      pinned: false,
    };
    // Added at the front, because the table is kept with the newest post first.
    db.posts.unshift(post);
    const remind = rewardPost(db, userId, post.id);
    // `flag` is 1 only if this post earned gold, and `remind` then holds the text to show.
    return { post_id: post.id, flag: remind ? 1 : 0, remind };
  },
);
