// Ratings of the posts of both circles, and the score that follows from the ratings.
import { personRow } from '../../stores/staff';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Rating } from './tables/ratings';

export interface Post {
  id: string;
  userId: string;
  storeId: string;
  text: string;
  createdAt: string;
}

const ratingsOf = (db: Database, postId: string): Rating[] => db.ratings.filter((one) => one.postId === postId);

/** The average of the ratings with stars; 0 without any. */
export function scoreOf(db: Database, { id }: Post): number {
  const given = ratingsOf(db, id).flatMap(({ score }) => (score ? Number(score) : []));
  return given.length ? Math.round((given.reduce((sum, one) => sum + one, 0) / given.length) * 100) / 100 : 0;
}

const authorRow = (db: Database, userId: string) => {
  const user = byId(db.users, userId)!;
  return { ...personRow(user), user_sex: user.sex };
};

const ratingRow = (db: Database, { id, userId, text, score, praise, createdAt }: Rating) => ({
  ...authorRow(db, userId),
  id,
  content: text,
  score,
  praise,
  cardate: createdAt,
});

/** The fields that the posts of both circles have in common. */
export const postRow = (db: Database, post: Post) => ({
  ...authorRow(db, post.userId),
  id: post.id,
  depot_name: byId(db.stores, post.storeId)?.name ?? '',
  content: post.text,
  cardate: post.createdAt,
  score: scoreOf(db, post),
  commlist: ratingsOf(db, post.id)
    .map((rating) => ratingRow(db, rating))
    .reverse(),
});

/** The posts for a tab of the feed: "0" all, "1" the best first, "2" the caller's own. Without "1" the newest come first. */
export function postsFor<T extends Post>({ text, user }: Ask, posts: T[], worthOf: (post: T) => number): T[] {
  const found = posts
    .filter(({ userId }) => text('type') !== '2' || userId === user.id)
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt) || Number(b.id) - Number(a.id));
  if (text('type') !== '1') return found;
  const worth = new Map(found.map((post) => [post, worthOf(post)]));
  return found.sort((a, b) => worth.get(b)! - worth.get(a)!);
}

export const commentCount = (db: Database, { id }: Post): number => ratingsOf(db, id).length;

/** Stores the caller's rating of a post. */
export function rate({ db, user, text }: Ask, post: Post | undefined): void {
  if (!post) throw new Refusal('内容不存在或已删除');
  if (!text('content').trim()) throw new Refusal('评论内容不能为空');
  if (!/^[1-5]?$/.test(text('score'))) throw new Refusal('评分不正确');
  const [score, praise] = [text('score'), text('praise')];
  db.ratings.push({ id: db.newId(), postId: post.id, userId: user.id, text: text('content'), score, praise, createdAt: now() });
}
