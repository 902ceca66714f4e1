import { definePage } from 'core';
import { showFigures } from '../../_result';

/** What a quiz on a notice came to. */
export const page = definePage({
  ready: () => showFigures({ total_score: '总分', score: '得分', sum: '答题数', wrong: '答错' }),
});
