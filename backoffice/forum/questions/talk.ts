/*
 * Builds demo comments below the answers to questions: for each answer up to two replies and a run
 * of praises, all dated on the answer's own day. It reads users and answers from the database, so
 * both must be filled before, and it returns the comments without storing them.
 */
import type { Comment } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { random } from '../../server/random';
import { replies } from './sketches';

/** Replies to the answers, and praises. */
export function talkOfAnswers(db: Database): Comment[] {
  const chance = random('talk of answers');
  const clerks = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
  return db.qaAnswers.flatMap((answer, at) => {
    const about = { targetKind: '6', targetId: answer.id, files: [], text: '', replyToId: '' };
    // Each answer has 20 ids to itself: replies take offsets 0 and 1, praises start at 5. The
    // answer at place 1 begins at 874021.
    const of = (nth: number) => String(874001 + at * 20 + nth);
    const said: Comment[] = Array.from({ length: at % 3 ? chance.between(0, 2) : 2 }, (_, nth) => ({
      ...about,
      id: of(nth),
      kind: '0',
      // The second reply is by the colleague who gave the answer.
      userId: nth ? answer.userId : chance.pick(clerks).id,
      createdAt: `${answer.createdAt.slice(0, 10)} 22:${10 + nth}:00`,
      text: nth ? '不客气，有问题随时问我' : chance.pick(replies),
      replyToId: nth ? of(0) : '',
      read: answer.read,
    }));
    const first = chance.between(2, clerks.length - 10);
    const praises = clerks.slice(first, first + chance.between(0, 8)).map(({ id: userId }, nth) => ({
      ...about,
      id: of(5 + nth),
      kind: '1',
      userId,
      createdAt: `${answer.createdAt.slice(0, 10)} 22:${30 + nth}:00`,
      read: true,
    }));
    return [...said, ...praises];
  });
}
