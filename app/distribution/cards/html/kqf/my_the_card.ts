/*
 * Lists the cards bound to the user's member, 15 to a page, with the user's own identification in
 * each query.
 */
import { definePage, VekApiUI } from 'core';
import { list, money, text } from 'kit';
import { me } from '../../../_me';

/** The stored-value cards that the user has as a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.TheCardList();
  },

  TheCardList: () =>
    list({
      service: 'MiraBrelService.drp.precard.PageQueryUserBindCardService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ ...me(), pageIndex, pageSize }),
      // The name 1000元 becomes 1000, and a name without 元 stays whole.
      fields: (card) => ({ name: text(card, 'ICCARD_NAME').split('元')[0], balance: money(text(card, 'ICCARD_AMOUNT')) }),
    }),
});
