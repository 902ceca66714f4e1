// A store's inspection history shows reports, and problems that were found without a plan.
import { maySee } from '../../stores/staff';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import { nameOf, stateNames } from './rows';

/** The state of a problem, by the state that a history asks for. "" and "-2" stand for any state. */
const states: Record<string, string> = { '': 'any', '-2': 'any', 1: '0', 3: '1' };

/** The problems that a history asks for. With `if_all` "1" it asks only for reports. */
export function questionHistory(ask: Ask) {
  const { db, text } = ask;
  const fits = (name: string, value: string) => ['', '-2', value].includes(text(name));
  const state = states[text('state_value')];
  if (text('if_all') === '1' || !fits('plan_id', '')) return [];
  return db.patrolQuestions.flatMap((question) => {
    const { id, itemId, createdBy } = question;
    const { name = '' } = byId(db.patrolItems, itemId) ?? {};
    const isFound =
      fits('department_id', question.storeId) &&
      maySee(ask, question.storeId) &&
      fits('ch_item_id', itemId) &&
      ['any', question.state].includes(state) &&
      ask.during(question.createdAt) &&
      ask.matches(name, question.text, nameOf(db, createdBy));
    return isFound
      ? {
          question_id: id,
          question_type: '0',
          ch_item_id: itemId,
          title: name,
          remark: question.text,
          user_id: createdBy,
          user_name: nameOf(db, createdBy),
          check_date: question.createdAt,
          state: question.state,
          state_value: stateNames[question.state],
          rech_count: question.fixedAt ? 1 : 0,
        }
      : [];
  });
}

/** Only the inspector who reported a problem may delete it, and only until it is mended. */
export function deleteQuestion({ db, user, text }: Ask): void {
  const question = byId(db.patrolQuestions, text('question_id'));
  if (!question) throw new Refusal('问题不存在');
  if (question.createdBy !== user.id) throw new Refusal('只能删除自己反馈的问题');
  if (question.state !== '0') throw new Refusal('问题已整改，不能删除');
  db.patrolQuestions.splice(db.patrolQuestions.indexOf(question), 1);
}
