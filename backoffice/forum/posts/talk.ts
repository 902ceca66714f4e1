/*
 * Invents the talk below the sample posts. For each post it picks a run of neighbouring colleagues
 * as readers: all of them praise the post, and the first few also comment. The author answers
 * every other comment, and the commenter then thanks and praises that answer. Times grow with the
 * reader's position, so that an answer doesn't precede its comment.
 */
import type { Comment } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { day, timeText } from '../../server/days';
import { random } from '../../server/random';

const remarks = [
  '学到了，明天就试试',
  '我们店也遇到过',
  '照片拍得真好！',
  '请问是哪一款？',
  '收藏了',
  '能再详细说说吗？',
  '太棒了，向你们学习',
];
const answers = ['谢谢！', '可以来我们店看看', '周末我再补几张照片', '有问题随时问我'];

/**
 * A post from yesterday at 17:20 plus 9 hours would be today at 02:20, so the result is 23:30
 * yesterday. Sorting the two texts puts the earlier time first.
 */
const hoursAfter = (time: string, hours: number) => {
  const later = new Date(new Date(time.replace(' ', 'T')).getTime() + hours * 3_600_000);
  // A comment can't be from the future, so the latest possible time is yesterday evening.
  return [timeText(later), `${day(-1)} 23:30:00`].sort()[0]!;
};

/** Comments and praises of colleagues on the posts. The newest ones are unread. */
export function forumTalk(db: Database): Comment[] {
  const chance = random('forum talk');
  const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft).slice(2, 60);
  let serial = 870000;
  const add = (comment: Pick<Comment, 'targetKind' | 'targetId' | 'userId' | 'createdAt'> & Partial<Comment>): Comment => ({
    id: String(++serial),
    kind: '0',
    text: '',
    files: [],
    replyToId: '',
    read: comment.createdAt < day(-14),
    ...comment,
  });
  return db.posts.flatMap(({ id: targetId, userId, createdAt }, at) => {
    const target = { targetKind: '3', targetId };
    const first = chance.between(0, 40);
    // A run of the list can't hold a colleague twice, so nobody praises a post twice. The author
    // is taken out, which may leave no readers at all.
    const readers = clerks.slice(first, first + chance.between(1, 12)).filter((one) => one.id !== userId);
    const praises = readers.map((one, nth) =>
      add({ ...target, kind: '1', userId: one.id, createdAt: hoursAfter(createdAt, nth) }),
    );
    // Position 6 gives no comments, position 11 up to five.
    const talk = readers.slice(0, at % 6).flatMap((one, nth) => {
      const said = add({ ...target, userId: one.id, createdAt: hoursAfter(createdAt, nth + 1), text: chance.pick(remarks) });
      const about = { targetKind: '1', targetId: said.id };
      // Readers 0, 2 and 4 get an answer. `answered` holds one comment or none, so the two maps
      // below add nothing where there is no answer.
      const answered =
        nth % 2 ? [] : [add({ ...about, userId, createdAt: hoursAfter(createdAt, nth + 2), text: chance.pick(answers) })];
      // The commenter thanks the post's author for the answer. The author finds the thanks among the messages.
      const thanked = answered.map(({ id: replyToId }) =>
        add({ ...about, userId: one.id, createdAt: hoursAfter(createdAt, nth + 3), text: '好的，谢谢！', replyToId }),
      );
      // The praise targets the answer itself, while the thanks target the first comment and name
      // the answer in `replyToId`.
      const liked = answered.map(({ id }) =>
        add({ targetKind: '1', targetId: id, kind: '1', userId: one.id, createdAt: hoursAfter(createdAt, nth + 3) }),
      );
      return [said, ...answered, ...thanked, ...liked];
    });
    return [...praises, ...talk];
  });
}
