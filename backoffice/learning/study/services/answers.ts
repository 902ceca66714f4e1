/*
 * Takes a user through a material's questions, from opening it to the gold. The shared state is
 * the study record: opening or saving finds or begins one, saving fills its answers, submitting
 * scores them, and completing checks the pass mark and may pay. Completion refuses a record that
 * isn't submitted, so the submit step has to come first. Services that take a record id look it up
 * through `namedRecord`, which accepts only the caller's own.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { recordsOf, stagesOf } from '../progress';
import { allowed, type Answers, isAnswered, scoreOf } from '../questions';
import { reward } from '../reward';
import { questionRow } from '../rows';
import type { StudyRecord } from '../tables/records';
import { askedMaterial } from './materials';
import { keysOf } from '../../whose';

const materials = 'MiraBrelService.clerk.material';
const learning = 'MiraBrelService.background.learning';

/** The caller's own record that a call names; undefined when the call names none. */
function namedRecord({ db, user, text }: Ask): StudyRecord | undefined {
  const id = text('record_id');
  if (!id) return undefined;
  const record = byId(db.studyRecords, id);
  // A record that doesn't exist yields undefined here, so it gets the same refusal as one that
  // belongs to somebody else.
  if (record?.userId !== user.id) throw new Refusal('没有找到答题记录');
  return record;
}

function askedRecord(ask: Ask): StudyRecord {
  const record = namedRecord(ask);
  if (!record) throw new Refusal('没有找到答题记录');
  return record;
}

/**
 * Relies on the material of a record still being in `db.materials`.
 */
const questionsOf = ({ db }: Ask, { materialId }: StudyRecord) => byId(db.materials, materialId)!.questions;

/** Refuses materials of a stage that is still locked. */
function checkStage({ db, user, text }: Ask): void {
  // Only stages of a growth path can be locked; learning tasks and the learning park pass straight
  // through.
  if (text('learn_type') !== '2') return;
  const path = db.growthPaths.find(({ stages }) => stages.some(({ id }) => id === text('group_id')));
  const stage = path && stagesOf(db, user.id, path).find(({ id }) => id === text('group_id'));
  // A group that is no stage of any path is refused too. State "1" passes, so a finished stage can
  // be studied again.
  if (!stage || stage.state === '2') throw new Refusal('请完成此前全部关卡');
}

/** Continues the last record if it wasn't submitted, otherwise begins a new one. */
function begin(ask: Ask): StudyRecord {
  const { db, user, text } = ask;
  const { id: materialId } = askedMaterial(ask);
  checkStage(ask);
  // The records come in the order of the table, so the last one is the latest. In the learning
  // park it may have been begun under another group.
  const last = recordsOf(db, user.id, materialId, { kind: text('learn_type'), groupId: text('group_id') }).at(-1);
  // Opening a material repeatedly therefore keeps the answers given so far instead of piling up
  // empty records.
  if (last && !last.isSubmitted) return last;
  const record = {
    id: db.newId(),
    userId: user.id,
    materialId,
    kind: text('learn_type'),
    groupId: text('group_id'),
    answers: {},
    isSubmitted: false,
    accuracy: 0,
    isDone: false,
    at: now(),
  };
  db.studyRecords.push(record);
  return record;
}

/** Records that the user has opened a material. A material without questions is finished by that. */
service(
  `${materials}.UpdateClerkMaterialQuestionStateService`,
  { form: 'invoke', ...keysOf('record_id learn_type info_id group_id path_id') },
  (ask) => {
    // A named record is taken up again even if it was submitted; only without a name does `begin`
    // choose the record and check the stage.
    const record = namedRecord(ask) ?? begin(ask);
    // `scoreOf` gives 0 percent when there are no questions, so the full accuracy has to be set by
    // hand.
    if (!questionsOf(ask, record).length) Object.assign(record, { isSubmitted: true, accuracy: 100, isDone: true });
    return record.id;
  },
);

service(
  `${materials}.QueryClerkMaterialQuestionsService`,
  { form: 'invoke', ...keysOf('userId learn_type record_id info_id', 'info_id record_id user_id') },
  (ask) => {
    const record = namedRecord(ask);
    // The page that reviews the answers sends only the record, not the material.
    const { questions } = record ? byId(ask.db.materials, record.materialId)! : askedMaterial(ask);
    // Without a record nothing counts as chosen or submitted, and each question goes out blank.
    return questions.map((question) => questionRow(question, record?.answers ?? {}, Boolean(record?.isSubmitted)));
  },
);

/** The answers that a call sends: for one question, or for many as JSON. */
function sentAnswers({ text, list, json }: Ask): Answers {
  const one = { questions_id: text('questions_id'), question_options_id: list('question_options_id').join(',') };
  const sent: (typeof one)[] = json('question_options_json') ?? [one];
  // "a,b," becomes ["a", "b"], and an empty string becomes an empty list, which clears the answer.
  // If a question is sent twice, its last entry wins.
  return Object.fromEntries(
    sent.map(({ questions_id, question_options_id }) => [questions_id, question_options_id.split(',').filter(Boolean)]),
  );
}

service(
  `${materials}.SaveClerkMaterialQuestionService`,
  {
    form: 'invoke',
    ...keysOf(
      'user_id record_id learn_type info_id group_id depot_id path_id question_options_json{ questions_id question_options_id }',
      'questions_id question_options_id user_id record_id learn_type info_id group_id depot_id',
    ),
  },
  (ask) => {
    const record = namedRecord(ask) ?? begin(ask);
    const questions = questionsOf(ask, record);
    for (const [id, chosen] of Object.entries(sentAnswers(ask))) {
      const question = questions.find((one) => one.id === id);
      if (!question) throw new Refusal('试题已更新，请重新答题');
      // Replaces the answer to this question only; the others stay. `allowed` drops unknown
      // options and cuts anything but a multiple choice down to one.
      record.answers[id] = allowed(question, chosen);
    }
    // Changed answers have to be submitted again before the record can be completed. The best
    // accuracy and `isDone` are left as they were.
    record.isSubmitted = false;
    return record.id;
  },
);

service(`${materials}.UpdateClerkMaterialRecordOptionsService`, { form: 'invoke', ...keysOf('record_id user_id') }, (ask) => {
  const record = askedRecord(ask);
  const { all, answered, wrong, accuracy } = scoreOf(questionsOf(ask, record), record.answers);
  // With 9 of 10 questions answered the caller still gets the figures, but the record stays open.
  // Unanswered questions aren't in the wrong ones, yet they lower the accuracy.
  if (answered === all) {
    record.isSubmitted = true;
    // A weaker retry doesn't lower the stored value: 80 followed by 60 stays 80, while the reply
    // below reports 60.
    record.accuracy = Math.max(record.accuracy, accuracy);
  }
  const { passMark } = byId(ask.db.materials, record.materialId)!;
  return { ACCURACY: accuracy, CONFIG_ACCURACY: passMark, SUBMIT_NUM: answered, NUM: all, WRONG_NUM: wrong };
});

service(
  `${materials}.UpdateClerkMaterialStateService`,
  {
    form: 'invoke',
    ...keysOf(
      'record_id path_id state=1 user_id info_id learn_type group_id is_achieve depot_id',
      'record_id state=1 user_id info_id learn_type group_id is_achieve depot_id',
    ),
  },
  (ask) => {
    const { db, user } = ask;
    const record = askedRecord(ask);
    const { passMark, questions } = byId(db.materials, record.materialId)!;
    const { accuracy } = scoreOf(questions, record.answers);
    // Checks the present answers, not the best accuracy in the record: after 80 and then 60, a
    // pass mark of 70 refuses.
    if (!record.isSubmitted || accuracy < passMark) throw new Refusal('正确率未达标');
    record.isDone = true;
    // Only learning tasks pay gold. `reward` returns 0 if no rule fits or this material was
    // already paid.
    const paid = record.kind === '0' ? reward(db, user, '1003', record.materialId, accuracy) : 0;
    // Keeps the first amount, since a repeated call is paid 0. If the first call paid 5, the
    // second leaves 5 here, and the next line can report it again.
    record.gold ||= paid;
    // After a lost answer the phone asks again with the same `is_achieve`, and has to get the same amount.
    const reward_num = paid || (ask.text('is_achieve') ? record.gold : 0);
    return { remind: reward_num ? `恭喜您获得${reward_num}个金币` : '', reward_num };
  },
);

/** The record with which the user can continue: the latest one of the material or group, in this way of learning. */
service(`${learning}.queryLearningStartAnswerService`, { form: 'invoke', ...keysOf('learn_type learn_id') }, (ask) => {
  const { db, user, text } = ask;
  const [kind, id] = [text('learn_type'), text('learn_id')];
  const own = db.studyRecords.filter((one) => one.userId === user.id && one.kind === kind);
  // `learn_id` may be the id of a material or of a group, so either match counts. The result is ""
  // if the user has no such record.
  return own.filter(({ materialId, groupId }) => [materialId, groupId].includes(id)).at(-1)?.id ?? '';
});

service(
  'MiraBrelService.service.background.learning.QueryLearningReportService',
  { form: 'invoke', ...keysOf('userId record_id') },
  (ask) => {
    const record = askedRecord(ask);
    const questions = questionsOf(ask, record);
    const { right, wrong, answered, accuracy } = scoreOf(questions, record.answers);
    // Takes the submitted records of all users, whatever the way of learning; somebody with two
    // such records counts twice. Their answers are scored afresh, so 100, 80 and 60 percent
    // average to 80.
    const all = ask.db.studyRecords.filter((one) => one.materialId === record.materialId && one.isSubmitted);
    const sum = all.reduce((total, one) => total + scoreOf(questions, one.answers).accuracy, 0);
    return [
      {
        RIGHT_NUM: right,
        WRONG_NUM: wrong,
        ANSWER_NUM: answered,
        RIGHT_RATE: `${accuracy}%`,
        COUNTRY_RIGHT_RATE: all.length ? Math.round(sum / all.length) : 0,
      },
    ];
  },
);

service(`${learning}.queryLearningQuestionOptionsService`, { form: 'invoke', ...keysOf('question_id record_id') }, (ask) => {
  const record = askedRecord(ask);
  const question = questionsOf(ask, record).find(({ id }) => id === ask.text('question_id'));
  if (!question) throw new Refusal('试题已更新');
  const chosen = record.answers[question.id] ?? [];
  // Before the answers are submitted, every option is reported as "0", so the right ones don't
  // show.
  return question.options.map(({ id, text, picture, isRight }) => ({
    QUESTION_OPTIONS_ID: id,
    QUESTIONS_CONTENT: question.text,
    QUESTION_OPTIONS_CONTENT: text,
    OPTIONS_IMG_URL: picture,
    QUESTIONS_SUB_ID: chosen.includes(id) ? `${question.id}-${id}` : '',
    OPTIONS_IS_TRUE: record.isSubmitted && isRight ? '1' : '0',
  }));
});

service(`${learning}.SaveLearningAnswerSubmitService`, { form: 'invoke', ...keysOf('record_id learn_type') }, (ask) => {
  const record = askedRecord(ask);
  const questions = questionsOf(ask, record);
  // Refuses gaps, whereas `UpdateClerkMaterialRecordOptionsService` returns figures for them and
  // leaves the record open.
  if (!questions.every((question) => isAnswered(question, record.answers))) throw new Refusal('请先答完所有试题');
  const { accuracy } = scoreOf(questions, record.answers);
  record.isSubmitted = true;
  record.accuracy = Math.max(record.accuracy, accuracy);
  // Once done, a record stays done, even if a later submission falls below the pass mark. No gold
  // is paid here.
  record.isDone ||= accuracy >= byId(ask.db.materials, record.materialId)!.passMark;
});
