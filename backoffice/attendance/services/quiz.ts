/*
 * Hands out the questions about clocking and checks the answers to them. Both services send
 * questions through questionRow, so a wrongly answered question comes back in the form in which it
 * was first read. The result of a check is returned but not stored.
 */
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import type { ClockQuestion } from '../tables/quiz';
import { readKind } from '../work';

const app = 'com.kelo.appservice.impl';

/**
 * Serves both to tell whether a question has several right options and to check an answer.
 */
const rightIds = ({ options }: ClockQuestion) => options.filter(({ isRight }) => isRight).map(({ id }) => id);

const questionRow = (question: ClockQuestion) => ({
  id: question.id,
  content: question.text,
  multi: rightIds(question).length > 1 ? '多选' : '单选',
  optionList: question.options.map(({ id, text, isRight }) => ({ id, content: text, is_true: isRight ? '1' : '0' })),
});

// Without a type, the questions for both kinds of clock are returned.
service(`${app}.VQQueryQuestionsService`, { form: 'invoke', keys: 'user_id type?' }, (ask) =>
  ask.db.clockQuestions.filter(({ before }) => !ask.text('type') || before === readKind(ask.text('type'))).map(questionRow),
);

service(
  `${app}.VQQueryQuestionIsTrueService`,
  {
    form: 'invoke',
    keys: ['user_id questionArray', 'user_id qid optionsArray'],
    whose: { qid: 'anybody: all answer the same questions' },
  },
  (ask) => {
    // A call sends either a list of pairs of question and chosen options, or a single pair in two
    // fields. The second form becomes a list of one, so the check below handles both.
    const answers: [string, string][] = ask.json('questionArray') ?? [[ask.text('qid'), ask.text('optionsArray')]];
    const wrong = answers.flatMap(([id, chosen]) => {
      // Ids in the sent JSON may be numbers, while the table holds texts.
      const question = byId(ask.db.clockQuestions, String(id));
      if (!question) throw new Refusal('试题不存在');
      // Sorting both sides makes the order of choice irrelevant: "734,731,732" matches the right
      // options 731, 732 and 734. A missing or an extra option makes the whole answer wrong.
      return chosen.split(',').sort().join() === rightIds(question).sort().join() ? [] : question;
    });
    return { error_list: wrong.map(questionRow) };
  },
);
