import { definePage } from 'core';
import { showFigures } from '../../_result';

/** The result of a quiz on a learning material. */
export const page = definePage({
  ready: () => showFigures({ point: '正确率', sum: '总题数', wrong: '答错' }, { point: '%' }),
});
