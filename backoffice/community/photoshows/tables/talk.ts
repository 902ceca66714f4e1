import { tables } from '../../../server/database';
import { day, now } from '../../../server/days';
import { random } from '../../../server/random';

/** A post that can be praised and commented on: a photo show, or a store's daily report. Calls name either by its id alone. */
export interface PostTarget {
  targetKind: 'photoShow' | 'storeReport';
  targetId: string;
}

export interface PostComment extends PostTarget {
  id: string;
  /** "0" comment, "1" praise. */
  kind: '0' | '1';
  userId: string;
  createdAt: string;
  text: string;
  /** The comment to which this one replies, or "". */
  replyToId: string;
}

declare module '../../../server/database' {
  interface Database {
    postComments: PostComment[];
  }
}

const remarks = [
  '这套搭配太好看了，已经发给老顾客。',
  '请问杭州还有M码吗？',
  '收藏了，明天照着陈列。',
  '做得好，继续加油！',
  '光线选得好，面料看得很清楚。',
  '顾客一眼就看中了。',
];
const answers = ['有的，可以调货', '谢谢！', '一起加油'];

tables({
  postComments(db) {
    const chance = random('post comments');
    // The demo clerk has praised nothing yet, and so can try it on any post.
    const people = db.users.filter(({ type, enabled, hasLeft, code }) => type === '2' && enabled && !hasLeft && code !== 'clerk');
    const targets: (PostTarget & { from: string })[] = [
      ...db.photoShows.map(({ id, createdAt }) => ({ targetKind: 'photoShow' as const, targetId: id, from: createdAt })),
      ...db.storeReports
        .filter(({ shared }) => shared)
        .map(({ id, createdAt }) => ({ targetKind: 'storeReport' as const, targetId: id, from: createdAt })),
    ];
    let serial = 0;
    return targets.flatMap(({ from, ...target }, at) => {
      // The comments are from the evening of the post's day. For a post of today they are from now, as the evening may not have
      // come.
      const evening = `${from.slice(0, 10)} 21:${10 + (at % 50)}:00`;
      const add = (kind: '0' | '1', userId: string, text = '', replyToId = ''): PostComment => ({
        ...target,
        id: String(860001 + serial++),
        kind,
        userId,
        createdAt: from < day() ? evening : now(),
        text,
        replyToId,
      });
      const first = chance.between(0, people.length - 12);
      const praises = people.slice(first, first + [0, 3, 8, 1, 5, 12][at % 6]!).map(({ id }) => add('1', id));
      const comments = Array.from({ length: [2, 0, 3, 1][at % 4]! }, (_, nth) =>
        add('0', chance.pick(people).id, remarks[(at + nth) % remarks.length]),
      );
      const asked = comments[1];
      return [...praises, ...comments, ...(asked ? [add('0', chance.pick(people).id, chance.pick(answers), asked.id)] : [])];
    });
  },
});
