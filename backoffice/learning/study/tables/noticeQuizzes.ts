import { tables } from '../../../server/database';
import { lessons } from '../lessons';
import { type Question, questionOf } from '../questions';

/** Questions that head office asks the readers of a company notice. */
interface NoticeQuiz {
  noticeId: string;
  questions: Question[];
}

declare module '../../../server/database' {
  interface Database {
    noticeQuizzes: NoticeQuiz[];
    /** The attempts at these quizzes. `score` is null until the user has finished. */
    noticeAttempts: { id: string; userId: string; noticeId: string; score: number | null }[];
  }
}

const quizzes: [noticeId: string, group: string][] = [
  ['6202', '会员服务'],
  ['6203', '收银与退换货'],
  ['6208', '收银与退换货'],
];

tables({
  noticeQuizzes: () =>
    quizzes.map(([noticeId, group]) => ({
      noticeId,
      questions: lessons
        .find((one) => one.group === group)!
        .questions.map((sketch, at) => questionOf(sketch, `${noticeId}${at + 1}`)),
    })),

  noticeAttempts: () => [],
});
