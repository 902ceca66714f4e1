/*
 * Lists the changes on the user's cards page by page, each with a signed amount and a short time.
 */
import { definePage, VekApiUI } from 'core';
import { list, shortTime, text } from 'kit';
import { me } from '../../../_me';

const signs: Record<string, string> = { '1': '+', '-1': '-' };

/** The deposits on the user's stored-value cards, and the payments from them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.CardList();
  },

  CardList: () =>
    list({
      service: 'MiraBrelService.drp.precard.PageQueryVipICCardLogService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ ...me(), pageIndex, pageSize }),
      // A sum of 500 shows as +500 for type 1 and as -500 for type -1. Another type gets no sign,
      // and only type 1 gets the look of a deposit.
      fields(change) {
        const type = text(change, 'DATA_TYPE');
        return {
          look: type === '1' ? 'in' : '',
          amount: (signs[type] ?? '') + text(change, 'BILL_FSUMS'),
          time: shortTime(text(change, 'create_date')),
        };
      },
    }),
});
