/*
 * Lists the tests sent to a user, stores the chosen options one at a time, and closes a test with
 * a score and possibly gold. The answers and the time of submission live in the user's sending.
 * Saving, deleting and submitting all go through `openAttempt`, so a sending can't change after it
 * was submitted or the test has ended. Setting `submittedAt` also makes the detail query show the
 * score and the right options.
 */
import { round } from '../../../reports/figures';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service, type Takes } from '../../../server/service';
import { allowed, type Answers, isAnswered, isRight, type Question, rightOptions, scoreOf } from '../questions';
import { reward } from '../reward';
import type { Exam, ExamSending } from '../tables/exams';
import { keysOf } from '../../whose';

const exams = 'mira-service-mobile/api/mobile/examscheme/app';

/** An end without a time means the beginning of that day. */
const hasEnded = ({ end }: Exam) => end <= now();

/** The state of a test for a user: 0 finished, 1 to do, 2 missed. */
const stateOf = (exam: Exam, { submittedAt }: ExamSending) => (submittedAt ? 0 : hasEnded(exam) ? 2 : 1);

/**
 * The latest beginning comes first. Each sending needs its test in `db.exams`, as the sorting
 * reads it.
 */
const ofUser = ({ db, user }: Ask) =>
  db.examSendings
    .filter(({ userId }) => userId === user.id)
    .map((sending) => ({ sending, exam: byId(db.exams, sending.examId)! }))
    .sort((a, b) => b.exam.begin.localeCompare(a.exam.begin));

service(`${exams}/query`, { form: 'microservice', keys: 'pageIndex pageSize userId type' }, (ask) => {
  const type = ask.text('type');
  // Type "-2" lists tests in every state; other values are compared with the state as text, so "2"
  // lists the missed ones.
  const found = ofUser(ask).filter(({ exam, sending }) => type === '-2' || String(stateOf(exam, sending)) === type);
  return pageOf(ask, found, ({ exam, sending }) => ({
    SCHEME_ID: exam.id,
    SCHEME_NAME: exam.name,
    SCHEME_BEGDATE: exam.begin,
    SCHEME_ENDDATE: exam.end,
    COVER_IMG: exam.cover,
    QUESTION_NUM: exam.questions.length,
    RECORD_STATE: stateOf(exam, sending),
    SEND_ID: sending.id,
  }));
});

service(`${exams}/query/count`, { form: 'microservice', keys: 'userId type' }, (ask) => ({
  count: ofUser(ask).filter(({ exam, sending }) => String(stateOf(exam, sending)) === ask.text('type')).length,
}));

/** All questions of a test give the same number of points, together 100. */
const pointsOf = ({ questions }: Exam) => round(100 / questions.length);
/**
 * Because the questions weigh the same, the percentage of right answers is the score: 3 of 4 right
 * give 75.
 */
const scoreIn = (exam: Exam, answers: Answers) => scoreOf(exam.questions, answers).accuracy;

/**
 * Until the test is submitted, the right options stay empty and `isTrueQuest` stays false, even
 * for a right answer.
 */
function questionRow(exam: Exam, question: Question, { answers, submittedAt }: ExamSending) {
  return {
    questionId: question.id,
    content: question.text,
    multi: question.type,
    questionScore: pointsOf(exam),
    imgList: question.pictures.map((imgUrl) => ({ imgUrl })),
    trueAnswers: submittedAt ? rightOptions(question) : [],
    isTrueQuest: Boolean(submittedAt) && isRight(question, answers),
    opsList: question.options.map(({ id, text, picture }) => ({
      optionId: id,
      questionId: question.id,
      content: text,
      imgUrl: picture,
      isAnswer: Number(Boolean(answers[question.id]?.includes(id))),
    })),
  };
}

service(`${exams}/querysub`, { form: 'microservice', ...keysOf('schemeId userId type') }, (ask) => {
  const sent = ofUser(ask).find(({ exam }) => exam.id === ask.text('schemeId'));
  if (!sent) throw new Refusal('没有找到该测试');
  const { exam, sending } = sent;
  const { answered, right, wrong } = scoreOf(exam.questions, sending.answers);
  // Groups the questions as single choice, multiple choice, then true or false. Within a type
  // their order is kept, and types without questions are left out below.
  const groups = ['0', '1', '2'].map((type) => ({ type, questions: exam.questions.filter((one) => one.type === type) }));
  return {
    recordId: sending.recordId,
    schemeRec: {
      score: sending.submittedAt ? scoreIn(exam, sending.answers) : '',
      answerNum: answered,
      rightNum: right,
      wrongNum: wrong,
    },
    questList: groups
      .filter(({ questions }) => questions.length)
      .map(({ type, questions }) => ({
        type,
        questNum: questions.length,
        questList: questions.map((question) => questionRow(exam, question, sending)),
      })),
  };
});

/** The user's attempt at a test, if the user may still change it. */
function openAttempt({ db, user, text }: Ask) {
  const sending = db.examSendings.find(({ recordId }) => recordId === text('recordId'));
  if (sending?.userId !== user.id) throw new Refusal('没有找到答题记录');
  const exam = byId(db.exams, sending.examId)!;
  // Comes before the check of the end, so a submitted test is reported as submitted even when its
  // time is over.
  if (sending.submittedAt) throw new Refusal('测试已提交，不能再作答');
  if (hasEnded(exam)) throw new Refusal('答题时间已结束！');
  return { exam, sending };
}

function askedOption(ask: Ask) {
  const { exam, sending } = openAttempt(ask);
  const [questionId, optionId] = [ask.text('questionId'), ask.text('optionId')];
  const question = exam.questions.find(({ id }) => id === questionId);
  // The option must belong to this very question; an unknown question fails the same check.
  if (!question?.options.some(({ id }) => id === optionId)) throw new Refusal('没有找到该选项');
  return { question, optionId, sending, chosen: sending.answers[questionId] ?? [] };
}

const option: Takes = { form: 'microservice', ...keysOf('optionId questionId recordId') };

service(`${exams}/save/answer`, option, (ask) => {
  const { question, optionId, sending, chosen } = askedOption(ask);
  // A second option doesn't replace the first, which has to be deleted beforehand. Choosing the
  // same option again is accepted and changes nothing.
  if (question.type !== '1' && chosen.some((id) => id !== optionId)) throw new Refusal('单选题只能选择一项');
  // `allowed` goes through the question's own options, which removes duplicates and puts the
  // choice in display order.
  sending.answers[question.id] = allowed(question, [...chosen, optionId]);
});

service(`${exams}/delete/answer`, option, (ask) => {
  const { question, optionId, sending, chosen } = askedOption(ask);
  // Removing the last option leaves an empty list, which `isAnswered` treats as unanswered, so
  // submitting is refused again.
  sending.answers[question.id] = chosen.filter((id) => id !== optionId);
});

/**
 * Has to run from high to low, since the first entry that fits is used: 60 gets the second remark,
 * 59 the third. The entry for 0 makes sure that one is found.
 */
const remarks: [least: number, remark: string][] = [
  [100, '太棒了，全部答对！'],
  [60, '成绩不错，继续加油！'],
  [0, '别灰心，复习后再接再厉！'],
];

service(`${exams}/submit/answer`, { form: 'microservice', ...keysOf('recordId sendId') }, (ask) => {
  const { db, user } = ask;
  const { exam, sending } = openAttempt(ask);
  if (!exam.questions.every((question) => isAnswered(question, sending.answers))) throw new Refusal('请做完所有的题目');
  sending.submittedAt = now();
  const score = scoreIn(exam, sending.answers);
  // The test's id is the reference, so gold for the same test is paid to a user only once, even if
  // it was sent twice.
  const rewardGold = reward(db, user, '1005', exam.id, score);
  return { score, rewardGold, content: remarks.find(([least]) => score >= least)![1], imgUrl: '' };
});
