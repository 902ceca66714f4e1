/*
 * Runs the quiz attached to a company notice in three calls that share the attempts in
 * db.noticeAttempts. Starting pushes an attempt without a score and returns its id. The questions
 * are then fetched in pages, and saving needs that id as record_id, checks the answers against the
 * notice's questions and writes the score into the same attempt. A save without an earlier start
 * is refused.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { allowed, isAnswered, scoreOf } from '../questions';
import { keysOf } from '../../whose';

const notices = 'mira-service-mobile/api/mobile/info';

function questionsOf({ db }: Ask, noticeId: string) {
  return db.noticeQuizzes.find((one) => one.noticeId === noticeId)?.questions ?? [];
}

service(`${notices}/app/start/answer`, { form: 'microservice', ...keysOf('new_id') }, (ask) => {
  const { db, user, text } = ask;
  const attempt = { id: db.newId(), userId: user.id, noticeId: text('new_id'), score: null };
  db.noticeAttempts.push(attempt);
  return attempt.id;
});

service(
  `${notices}/back/query/question`,
  { form: 'microservice', ...keysOf('new_id pageIndex pageSize question_multi') },
  (ask) =>
    pageOf(ask, questionsOf(ask, ask.text('new_id')), ({ id, type, text, pictures, options }) => ({
      questionId: id,
      rid: id,
      multi: type,
      content: text,
      imageList: pictures,
      optionList: options.map((option) => ({
        option_id: option.id,
        question_id: id,
        content: option.text,
        imgUrl: option.picture,
      })),
    })),
);

service(
  `${notices}/app/save/answerresult`,
  {
    form: 'microservice',
    ...keysOf(
      'user_id record_id learn_type? new_id group_id? depot_id path_id? question_options_json{ questions_id question_options_id }',
    ),
  },
  (ask) => {
    const attempt = byId(ask.db.noticeAttempts, ask.text('record_id'));
    // An unknown record_id leaves attempt undefined, so its userId differs from the caller's and
    // the same refusal covers missing records, other users' records and attempts at another
    // notice.
    if (attempt?.userId !== ask.user.id || attempt.noticeId !== ask.text('new_id')) throw new Refusal('没有找到答题记录');
    const questions = questionsOf(ask, attempt.noticeId);
    const sent: { questions_id: string; question_options_id: string }[] = ask.json('question_options_json');
    const answers = Object.fromEntries(
      questions.map((question) => {
        // Several choices arrive in one string: "a,b" becomes ['a', 'b']. A question that wasn't
        // sent becomes [''], a list with one empty entry, before allowed() sees it.
        const chosen = sent.find(({ questions_id }) => questions_id === question.id)?.question_options_id ?? '';
        return [question.id, allowed(question, chosen.split(','))];
      }),
    );
    if (!questions.every((question) => isAnswered(question, answers))) throw new Refusal('请完成所有题目后再进行提交');
    const { all, right, wrong } = scoreOf(questions, answers);
    // Each right answer gives ten points.
    attempt.score = right * 10;
    return { score: attempt.score, total_score: all * 10, right_num: right, wrong_num: wrong };
  },
);
