import { tables } from '../../../server/database';
import { random } from '../../../server/random';

/** A comment on a post of the display or the collocation circle. */
export interface Rating {
  id: string;
  postId: string;
  userId: string;
  text: string;
  /** "1" to "5" stars; empty when the colleague gave none. */
  score: string;
  /** "1" praised, "0" not praised. The display circle doesn't ask for it. */
  praise: string;
  createdAt: string;
}

declare module '../../../server/database' {
  interface Database {
    ratings: Rating[];
  }
}

const remarks = [
  '色彩层次很舒服，学习了',
  '和示意图几乎一样，执行到位',
  '灯光再亮一点就更好了',
  '这个搭配我们店也试试',
  '道具摆放很整齐',
  '主推款很突出，点赞',
  '叠装高度可以再统一一些',
];

tables({
  ratings(db) {
    const chance = random('ratings');
    const staff = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    const posts = [
      ...db.displayPosts.map((post) => ({ post, asksPraise: false })),
      ...db.collocationPosts.map((post) => ({ post, asksPraise: true })),
    ];
    return posts.flatMap(({ post, asksPraise }, at) =>
      Array.from({ length: at % 5 === 4 ? 0 : chance.between(1, 6) }, (_, nth) => ({
        id: String(880001 + at * 10 + nth),
        postId: post.id,
        userId: chance.pick(staff).id,
        text: chance.pick(remarks),
        score: nth === 3 ? '' : String(chance.between(3, 5)),
        praise: asksPraise ? (chance.chance(0.8) ? '1' : '0') : '',
        createdAt: `${post.createdAt.slice(0, 10)} 21:${10 + nth * 7}:00`,
      })),
    );
  },
});
