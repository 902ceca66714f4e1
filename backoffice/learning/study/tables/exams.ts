import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { lessons } from '../lessons';
import { type Answers, type Question, questionOf, rightOptions } from '../questions';

/** An online test that head office sends to staff. */
export interface Exam {
  id: string;
  name: string;
  cover: string;
  /** Days or times. */
  begin: string;
  end: string;
  questions: Question[];
}

/** A test as it was sent to one user, with the user's answers. */
export interface ExamSending {
  id: string;
  examId: string;
  userId: string;
  /** The id of the user's attempt. */
  recordId: string;
  answers: Answers;
  /** "" until the user submits the answers. */
  submittedAt: string;
}

declare module '../../../server/database' {
  interface Database {
    exams: Exam[];
    examSendings: ExamSending[];
  }
}

const sketches = (group: string) => lessons.find((one) => one.group === group)!.questions;

/** Makes a question that asks which of four pictures shows a certain kind of clothes. */
function pictureQuestion(db: Database, id: string, codes: string[]): Question {
  const pictures = codes.map((code) =>
    db.styleColors.find(({ styleId }) => db.styles.find((one) => one.id === styleId)?.classCode === code)!,
  );
  const [wanted] = codes;
  const { name } = db.styleClasses.find(({ code }) => code === wanted)!;
  const options = pictures.map((color, at) => ({
    id: `${id}${at + 1}`,
    text: '',
    picture: `Style/Original/${color.id}.svg`,
    isRight: at === 0,
  }));
  return { id, type: '0', text: `下面哪一件是${name}？`, pictures: [], options: [...options.slice(2), ...options.slice(0, 2)] };
}

/** The name, the first day counted from today, the end, and the topics of each test. */
const plans: [name: string, begin: number, end: string, topics: string[]][] = [
  ['秋冬新品知识测试', -3, `${day(4)} 22:00:00`, ['面料知识', '陈列搭配']],
  ['会员权益随堂测', -1, `${day()} 23:59:59`, ['会员服务']],
  ['收银规范季度考核', -6, `${day(1)} 18:00:00`, ['收银与退换货', '库存与盘点']],
  ['门店安全月测试', 0, day(9), ['门店安全']],
  ['销售技巧进阶测试', -10, day(3), ['销售技巧']],
  ['入职必读测试', -40, day(-25), ['入职必读']],
  ['库存盘点专项测试', -20, `${day(-8)} 20:00:00`, ['库存与盘点']],
  ['换季陈列测试', -32, day(-18), ['陈列搭配', '面料知识']],
];

/** The tests that the demo clerk has finished, as positions in `plans`. */
const finished = [4, 5, 7];

tables({
  exams: (db) =>
    plans.map(([name, begin, end, topics], at) => {
      const id = String(5701 + at);
      const questions = topics.flatMap(sketches).map((sketch, nth) => questionOf(sketch, `${id}${nth + 1}`));
      if (at === 0) {
        questions.push(
          pictureQuestion(db, `${id}9`, ['FY', 'NZ', 'TX', 'LQ']),
          pictureQuestion(db, `${id}10`, ['YR', 'CS', 'BQ', 'ZZ']),
        );
        questions[0]!.pictures = [`Attachment/exam-wool.svg`];
      }
      return { id, name, cover: `Attachment/exam-${id}.svg`, begin: day(begin), end, questions };
    }),

  examSendings: (db) =>
    db.exams.flatMap(({ id: examId, questions, begin }, at) =>
      db.users
        .filter(({ type }) => type === '2' || at < 2)
        .map(({ id: userId }, nth) => {
          const isFinished = userId === '3001' ? finished.includes(at) : (nth + at) % 3 === 0;
          // One answer is wrong, so that the review page has something to show.
          const answers = questions.map(({ options }, one) => (one === 1 ? [options.at(-1)!.id] : rightOptions(questions[one]!)));
          return {
            id: `${examId}${userId}`,
            examId,
            userId,
            recordId: `9${examId}${userId}`,
            answers: isFinished ? Object.fromEntries(questions.map((question, one) => [question.id, answers[one]!])) : {},
            submittedAt: isFinished ? `${begin} 15:30:00` : '',
          };
        }),
    ),
});
