import { definePage } from 'core';
import { text } from 'kit';
import { showStocktake } from '../../../_detail';

/** A stock-take that is still open. Only sizes that were found are shown. */
export const page = definePage({
  ready() {
    showStocktake({
      service: 'keloBrelService.service.QueryStockCheckService',
      isShown: (size) => !('nUM' in size) || Number(text(size, 'nUM')) !== 0,
    });
  },
});
