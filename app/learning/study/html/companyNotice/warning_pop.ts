import { definePage } from 'core';
import { showFigures } from '../../_result';

/** The result of a quiz on a notice. */
export const page = definePage({
  ready: () => showFigures({ total_score: '总分', score: '得分', sum: '答题数', wrong: '答错' }),
});
