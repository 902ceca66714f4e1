import { definePage } from 'core';
import { showStocktake } from '../../../_detail';

/** A stock-take of the past. Every size that was counted is shown, even with a count of 0. */
export const page = definePage({
  ready: () => showStocktake({ service: 'keloBrelService.service.QueryStockCheckHistoryService' }),
});
