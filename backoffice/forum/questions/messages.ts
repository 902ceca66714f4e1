import type { Comment } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import type { QaAnswer, QaQuestion } from './tables/questions';

/** An answer to the user's question, or a reply to an answer or a reply that the user had written. */
interface QaMessage {
  question: QaQuestion;
  answer: QaAnswer;
  reply?: Comment;
  /** The user's own reply that `reply` is about; undefined when `reply` is about her answer. */
  answered?: Comment;
}

export const entryOf = ({ answer, reply }: QaMessage): QaAnswer | Comment => reply ?? answer;

/** What others have written to the user, the newest first. */
export function messagesOf(db: Database, userId: string): QaMessage[] {
  const replies = groupBy(
    db.comments.filter(({ targetKind, kind }) => targetKind === '6' && kind === '0'),
    ({ targetId }) => targetId,
  );
  const messages = db.qaAnswers.flatMap((answer): QaMessage[] => {
    const question = byId(db.qaQuestions, answer.questionId);
    if (!question) return [];
    const toHer = (replies.get(answer.id) ?? []).flatMap((reply): QaMessage[] => {
      const answered = byId(db.comments, reply.replyToId);
      // When a reply was deleted, nobody gets the messages that answer it.
      const addressee = reply.replyToId ? answered?.userId : answer.userId;
      const isForHer = addressee === userId && reply.userId !== userId;
      return isForHer ? [{ question, answer, reply, answered }] : [];
    });
    const isHers = question.userId === userId && answer.userId !== userId;
    return isHers ? [{ question, answer }, ...toHer] : toHer;
  });
  const order = (message: QaMessage) => entryOf(message).createdAt + entryOf(message).id.padStart(12, '0');
  return messages.sort((a, b) => order(b).localeCompare(order(a)));
}

/** The questions on the user's boards that no moderator has answered, the newest first. */
export function waitingFor(db: Database, userId: string): QaQuestion[] {
  const boards = new Map(db.qaBoards.map((board) => [board.id, board.moderatorIds]));
  const isAnswered = ({ id, boardId }: QaQuestion) =>
    db.qaAnswers.some((answer) => answer.questionId === id && boards.get(boardId)!.includes(answer.userId));
  return db.qaQuestions
    .filter((question) => boards.get(question.boardId)!.includes(userId) && question.userId !== userId && !isAnswered(question))
    .reverse();
}
