import { definePage, VekApiUI } from 'core';
import { Header } from 'kit';
import { openNewTransfer, showSent } from '../../../_sending';

/** The store's transfers to other stores, those of the past too. */
export const page = definePage({
  ready() {
    const bills = showSent();
    Header.setButton({ rightBtnIcon: 'icon-f311' });
    // A bill may have been made, changed or sent in the window above.
    VekApiUI.onWindowShow(bills.doSearch);
  },

  onRightBtnClick: () => openNewTransfer('新增调拨发货单'),
});
