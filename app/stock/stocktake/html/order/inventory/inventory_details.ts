import { definePage } from 'core';
import { showStocktake } from '../../../_detail';

/** A stock-take of the past, with every size that was counted, also where there was none. */
export const page = definePage({
  ready: () => showStocktake({ service: 'keloBrelService.service.QueryStockCheckHistoryService' }),
});
