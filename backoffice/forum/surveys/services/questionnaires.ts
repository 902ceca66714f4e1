/*
 * Lets staff list questionnaires, open their questions, read back their own answers and submit
 * them once. The calls that name a questionnaire go through one lookup, which hides those that
 * have not begun. Whether somebody has taken part is not stored as a flag: it follows from the
 * answer records of that user, which the list, the read-back and the submission all consult.
 * Submitting checks everything first and only then adds records.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import type { Questionnaire, SurveyItem } from '../tables/questionnaires';
import { keysOf } from '../../whose';

const services = 'mira-service-mobile/api/mobile/questionnaire';

const answersOf = ({ db, user }: Ask, { id }: Questionnaire) =>
  db.surveyAnswers.filter(({ questionnaireId, userId }) => questionnaireId === id && userId === user.id);

/**
 * The last day still counts as running: with an end of today the comparison is false, and it turns
 * true tomorrow.
 */
const hasEnded = ({ end }: Questionnaire) => end < day();

/**
 * A questionnaire that has not begun is refused like an unknown one. One that has ended still
 * passes, so that it can be read; saving has to check the end itself.
 */
function questionnaireOf({ db }: Ask, id: string): Questionnaire {
  const found = byId(db.questionnaires, id);
  if (!found || found.begin > day()) throw new Refusal('问卷不存在或已删除');
  return found;
}

service(`${services}/app/query`, { form: 'microservice', keys: 'pageindex pagesize query_search feedback_state' }, (ask) => {
  const wanted = ask.text('feedback_state');
  const found = ask.db.questionnaires.flatMap((one) => {
    const state = answersOf(ask, one).length ? '1' : '2';
    // "0" asks for both states, "1" for answered and "2" for unanswered ones. Any other value
    // finds nothing.
    const isWanted = ['0', state].includes(wanted) && one.begin <= day() && ask.matches(one.title);
    return isWanted ? { one, state } : [];
  });
  const { data, total: TOTAL } = ask.page(found);
  const rows = data.map(({ one, state }) => ({
    QUESTIONNAIRE_ID: one.id,
    QUESTIONNAIRE_NAME: one.title,
    QUESTIONNAIRE_IMG: one.cover,
    BEG_DATE: one.begin,
    END_DATE: one.end,
    FEEDBACK_STATE: Number(state),
    TIME_STATE: hasEnded(one) ? 2 : 1,
  }));
  return { TOTAL, data: rows };
});

const itemRow = ({ id, kind, text, options }: SurveyItem) => ({
  item_id: id,
  item_type: kind,
  item_name: text,
  questItemSub: options.map((option) => ({
    option_id: option.id,
    item_id: id,
    option_name: option.text,
    option_img: option.picture,
    option_value: '',
    is_input: option.takesText ? '1' : '0',
  })),
});

service(`${services}/queryitem`, { form: 'microservice', ...keysOf('questionnaire_id') }, (ask) =>
  questionnaireOf(ask, ask.text('questionnaire_id')).items.map((item) => ({ ...itemRow(item), dataList: [] })),
);

service(`${services}/app/queryanswers`, { form: 'microservice', ...keysOf('questionnaire_id') }, (ask) => {
  const questionnaire = questionnaireOf(ask, ask.text('questionnaire_id'));
  const answers = answersOf(ask, questionnaire);
  return questionnaire.items.map((item) => ({
    ...itemRow(item),
    dataList: answers
      .filter(({ itemId }) => itemId === item.id)
      .map(({ optionId, text }) => ({ option_id: optionId, option_value: text })),
  }));
});

interface SentAnswer {
  questionnaire_id: string;
  item_id: string;
  option_id: string;
  option_value: string;
  user_id: string;
}

/** Whether the sent answers are valid for a question: as many as its kind allows, and each one of the question's options. */
function isAnswered({ id, kind, options }: SurveyItem, sent: SentAnswer[]): boolean {
  const own = sent.filter(({ item_id }) => item_id === id);
  // This is also true when nothing was sent for the question, which is why the length is tested
  // below.
  const isKnown = own.every(({ option_id }) => options.some((option) => option.id === option_id));
  const isFilled = kind !== '2' || Boolean(own[0]?.option_value);
  // Two records pass for kind "1" or "4", but fail for "0", "2" and "3", which take exactly one.
  return isKnown && isFilled && own.length > 0 && (own.length === 1 || ['1', '4'].includes(kind));
}

service(
  `${services}/app/saveanswers`,
  { form: 'microservice', ...keysOf('dataList{ questionnaire_id item_id option_id option_value user_id }') },
  (ask) => {
    const { db, user } = ask;
    const sent: SentAnswer[] = ask.json('dataList') ?? [];
    // The first record decides which questionnaire is meant; the next check refuses the whole call
    // if another record names a different one or another user.
    const questionnaire = questionnaireOf(ask, sent[0]?.questionnaire_id ?? '');
    if (sent.some((one) => one.user_id !== user.id || one.questionnaire_id !== questionnaire.id)) throw new Refusal('没有权限');
    if (hasEnded(questionnaire)) throw new Refusal('问卷已结束');
    if (answersOf(ask, questionnaire).length) throw new Refusal('您已提交过这份问卷');
    // This goes through the questionnaire's items, not the sent records, so a question left out is
    // noticed. It must come before the loop, or a refusal would leave half of the answers stored
    // and block a second try.
    if (!questionnaire.items.every((item) => isAnswered(item, sent))) throw new Refusal('请先填写完问卷！');
    for (const { item_id: itemId, option_id: optionId, option_value: text } of sent)
      db.surveyAnswers.push({ questionnaireId: questionnaire.id, userId: user.id, itemId, optionId, text });
  },
);
