/*
 * Openings of the questionnaire list and of the details page, the latter in four conditions:
 * unanswered, unanswered with an option tapped, answered, and ended without an answer.
 */
import type { Openings } from '../../../tools/tour';

const title = '问卷调研详情';

export const openings: Openings = {
  'html/questionnaire/wjdy': { title: '调研问卷' },
  'html/questionnaire/dy_details': [
    { title, params: { question_id: '7601', state: 2, item_state: 1 } },
    { name: 'pictures', title, params: { question_id: '7602', state: 2, item_state: 1 }, taps: ['.option-text'] },
    { name: 'answered', title, params: { question_id: '7603', state: 1, item_state: 1 } },
    { name: 'over', title, params: { question_id: '7605', state: 2, item_state: 2 } },
  ],
};
